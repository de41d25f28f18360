// What is open in the person's browser.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type OpenTab, readTabs } from '../../../../shared/browser/tabs.ts';
import { browserCommand } from './commands.ts';

const TABS_MS = 5 * SECOND_MS;

/** Null when the browser does not say. */
export async function openTabs(): Promise<OpenTab[] | null> {
  const { ok, result } = await browserCommand('tabs.list', {}, TABS_MS);
  return ok ? readTabs(result) : null;
}
