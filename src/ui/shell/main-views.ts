// The loaded code of the main window's pages, layers and settings blocks.
import { ViewCache } from '../kit/layout/deferred.tsx';
import type { PageProps } from './page-props.ts';
import { PAGE_VIEWS } from '../app/pages.ts';
import { SETTINGS_BLOCKS } from '../app/settings-blocks.ts';

export const mainViews = new ViewCache<PageProps>();

/** Loads every page while the window is idle, so that no later switch waits for code. */
export async function preloadPages(): Promise<void> {
  for (const loader of [...Object.values(PAGE_VIEWS), ...Object.values(SETTINGS_BLOCKS)]) {
    await new Promise((resolve) => requestIdleCallback(resolve));
    // A page that cannot be loaded says so when it is opened.
    await mainViews.load(loader).catch(() => undefined);
  }
}
