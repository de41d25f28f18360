// What a run knows of the person's browser when it begins.
import { within } from '../../../../shared/basics/time.ts';
import { readTabs } from '../../../../shared/browser/tabs.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';
import { pageLink } from '../links.ts';
import type { RunSession } from '../session.ts';

const TABS_BUDGET_MS = 400;

export function browserIsConnected(): boolean {
  return browserLink.current?.isBrowserConnected() ?? false;
}

/** Not waited for long: what comes later may still be in time for the opening turn. */
export async function findOpenTabs(run: RunSession): Promise<void> {
  const pages = pageLink.current;
  if (!pages || !browserIsConnected()) return;
  const asked = pages.browserCommand('tabs.list').then(({ result }) => {
    run.openTabs = readTabs(result).filter(({ url }) => /^https?:/.test(url));
  });
  await within(TABS_BUDGET_MS, asked, undefined);
}
