// The loaded code of the main window's pages, layers and settings blocks.
import { ViewCache } from '../kit/layout/deferred.tsx';
import type { PageProps } from './page-props.ts';
import { shellViews } from './views.ts';

export const mainViews = new ViewCache<PageProps>();

/** Loads every page while the window is idle, so that no later switch waits for code. */
export async function preloadPages(): Promise<void> {
  const { pages, settingsBlocks } = shellViews();
  for (const loader of [...Object.values(pages), ...Object.values(settingsBlocks)]) {
    await new Promise((resolve) => requestIdleCallback(resolve));
    // A page that cannot be loaded says so when it is opened.
    await mainViews.load(loader).catch(() => undefined);
  }
}
