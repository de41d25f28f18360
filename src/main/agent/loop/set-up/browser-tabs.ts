// What a run knows of the person's browser when it begins.
import { within } from '../../../../shared/basics/time.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';
import { pageLink } from '../links.ts';
import { readTabs } from '../prompt/open-tabs.ts';
import type { RunSession } from '../session.ts';

const TABS_BUDGET_MS = 400;

export function browserIsConnected(): boolean {
  return browserLink.current?.isBrowserConnected() ?? false;
}

/** The run begins without them where the browser is slow to tell. */
export async function findOpenTabs(run: RunSession): Promise<void> {
  const pages = pageLink.current;
  if (!pages || !browserIsConnected()) return;
  const answer = await within(TABS_BUDGET_MS, pages.browserCommand('tabs.list'), null);
  run.openTabs = readTabs(answer?.result);
}
