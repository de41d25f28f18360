// Presses play on the first result of a player's page, in the tab that has just opened with it and in no other.
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { lookFor } from './player-state.ts';

const TAB_OPENS_MS = 6000;
const TAB_POLL_MS = 300;
const RESULTS_MS = 6000;
const RESULTS_LIMIT_MS = 8000;
const PRESS_MS = 6000;

/** Call it before the page is opened. Null without the browser helper. */
export async function tabsBefore(): Promise<ReadonlySet<number> | null> {
  const tabs = isBrowserConnected() ? await openTabs() : null;
  return tabs && new Set(tabs.map(({ tabId }) => tabId));
}

async function clickIn(tabId: number, title: string): Promise<boolean> {
  await browserCommand('page.waitFor', { tabId, text: 'Songs', timeoutMs: RESULTS_MS }, RESULTS_LIMIT_MS);
  for (const text of [`Play ${title}`, title]) {
    const button = { tabId, text, role: 'button' };
    const found = await browserCommand('page.locate', button, PRESS_MS);
    if (found.ok && (await browserCommand('page.click', button, PRESS_MS)).ok) return true;
  }
  return false;
}

export async function clickFirstResult(
  title: string,
  address: string,
  before: ReadonlySet<number>,
  signal?: AbortSignal,
): Promise<boolean> {
  if (!title.trim()) return false;
  const origin = URL.parse(address)?.origin;
  const tab = await lookFor(
    TAB_OPENS_MS,
    TAB_POLL_MS,
    async () =>
      (await openTabs())?.find(({ tabId, url }) => !before.has(tabId) && URL.parse(url)?.origin === origin) ??
      null,
    signal,
  );
  return tab !== null && !signal?.aborted && clickIn(tab.tabId, title);
}
