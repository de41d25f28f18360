// Starts a run's page action coordinator on the page that the person is looking at.
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';
import { pageLink } from '../links.ts';
import { readTabs } from '../prompt/open-tabs.ts';
import type { RunSession } from '../session.ts';

const log = logger('agent');

const TABS_BUDGET_MS = 400;
const BLANK_PAGE = 'about:blank';

export interface TaskCoreOptions {
  connected(): boolean;
  tabs(): Promise<{ ok: boolean; result?: unknown }>;
  initialise(url: string): unknown;
  signal: AbortSignal;
  budgetMs?: number;
}

async function activeAddress({
  connected,
  tabs,
  budgetMs = TABS_BUDGET_MS,
}: TaskCoreOptions): Promise<string> {
  if (!connected()) return BLANK_PAGE;
  const answer = await within(
    budgetMs,
    Promise.try(tabs).catch(() => null),
    null,
  );
  const listed = answer?.ok ? asList(answer.result).map(asRecord) : [];
  return asString(
    listed.find(({ active, url }) => active === true && typeof url === 'string')?.url,
    BLANK_PAGE,
  );
}

export async function prepareTaskCore(options: TaskCoreOptions): Promise<void> {
  if (options.signal.aborted) return;
  const url = await activeAddress(options);
  if (!options.signal.aborted) await options.initialise(url);
}

export function browserIsConnected(): boolean {
  return browserLink.current?.isBrowserConnected() ?? false;
}

/** Never rejects: a run can do without its coordinator. */
export async function startPageCore(run: RunSession): Promise<void> {
  const pages = pageLink.current;
  if (!pages) return;
  const { task } = run;
  await prepareTaskCore({
    connected: browserIsConnected,
    async tabs() {
      const answer = await pages.browserCommand('tabs.list');
      run.openTabs = readTabs(answer.result);
      return answer;
    },
    initialise: (url) => pages.startCore({ taskId: task.id, url, pageState: 'starting' }),
    signal: task.signal,
  }).catch((error: unknown) => log.warn('DorvaneCore init failed:', error));
}
