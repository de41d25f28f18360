// A word-for-word Google search in a tab of the person's own browser. When Google wants something of the person, the
// tab is left to them.
import { asList, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { sleep, unlessAborted } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { backgroundWork } from '../../../agent/tools/sharing/background-work.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { closeBackgroundTab, openBackgroundTab } from '../../browser/bridge/background-tab.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { buildExactSearch } from './exact-query.ts';
import {
  type ExactResult,
  type GoogleBlock,
  googleFoundNothing,
  googlePageBlocked,
  googleResultsFrom,
  renderExactResults,
} from './exact-results.ts';

const EXACT_BUDGET_MS = 15_000;
const EXACT_POLL_MS = 700;
const OPEN_MS = 25_000;
const READ_MS = 8000;
const LINKS_MS = 6000;
const SHOW_MS = 5000;
const PAGE_CHARS = 30_000;
const MAX_LINKS = 200;

const LEFT_TO_PERSON: Record<GoogleBlock['kind'], string> = {
  captcha:
    'HINT: ask the user to tick the box in that tab (and finish any picture puzzle), then call web.search again. Never click or solve it yourself.',
  consent:
    "HINT: ask the user to choose an option on Google's page in that tab, then call web.search again. Never click it yourself.",
};

interface Reading {
  text: string;
  results: ExactResult[];
  foundNothing: boolean;
  block: GoogleBlock | null;
}

/** Null when the tab could not be read. */
async function readResults(tabId: number, searchUrl: string): Promise<Reading | null> {
  const page = await browserCommand('page.read', { tabId, maxChars: PAGE_CHARS }, READ_MS);
  if (!page.ok) return null;
  const read = asRecord(page.result);
  const text = asString(read.text);
  const foundNothing = googleFoundNothing(text);
  const answer = foundNothing
    ? null
    : await browserCommand('page.links', { tabId, max: MAX_LINKS }, LINKS_MS);
  const results = answer?.ok ? googleResultsFrom(text, asList(asRecord(answer.result).links)) : [];
  const block = googlePageBlocked(asString(read.url) || searchUrl, text, foundNothing || results.length > 0);
  return { text, results, foundNothing, block };
}

/** Reads until the page has something to say, or the time is over. Null when it never became readable. */
async function awaitResults(tabId: number, searchUrl: string, signal: AbortSignal): Promise<Reading | null> {
  const deadline = Date.now() + EXACT_BUDGET_MS;
  let latest: Reading | null = null;
  while (!signal.aborted) {
    latest = (await unlessAborted(readResults(tabId, searchUrl), signal, null)) ?? latest;
    if (latest && (latest.block || latest.foundNothing || latest.results.length > 0)) break;
    if (Date.now() + EXACT_POLL_MS > deadline) break;
    await sleep(EXACT_POLL_MS, signal).catch(() => {});
  }
  return latest;
}

function leaveToPerson(tabId: number, { kind, why }: GoogleBlock): ToolResult {
  const { background } = backgroundWork();
  if (!background) void browserCommand('tabs.activate', { tabId }, SHOW_MS);
  const where = background
    ? `The Google tab (${tabId}) is open in the background; tell the user it needs them there.`
    : 'The Google tab is now in front of the user.';
  return { ok: false, text: `FAILED [${kind.toUpperCase()}]: ${why}. ${where} ${LEFT_TO_PERSON[kind]}` };
}

/** Takes the arguments of `web.search`. */
export async function exactSearch(
  args: UnknownRecord,
  { signal, progress }: Pick<ToolContext, 'signal' | 'progress'>,
): Promise<ToolResult> {
  const plan = buildExactSearch({
    query: str(args.query),
    site: str(args.site),
    after: str(args.after),
    before: str(args.before),
    lang: str(args.lang),
    page: num(args.page, 1),
  });
  if (!plan.ok) return failed(plan.why);
  if (!isBrowserConnected())
    return failed(
      `Chrome is not connected, and the exact search runs in a background tab of it. HINT: tell the user Dorvane's Chrome helper is not connected, or open ${plan.url} with url.open and read it.`,
    );

  progress(said('searching Google, word for word'));
  const opened = await openBackgroundTab(plan.url, { signal, timeoutMs: OPEN_MS, wait: true });
  if (!opened.ok)
    return failed(
      signal.aborted ? 'cancelled' : `could not open a tab to search in — ${opened.error || 'no answer'}`,
    );
  const { tabId } = opened;
  if (tabId === undefined) return failed('the search tab did not report an id');

  let isTheirs = false;
  try {
    const reading = await awaitResults(tabId, plan.url, signal);
    if (signal.aborted) return failed('cancelled');
    if (reading?.block) {
      isTheirs = true;
      return leaveToPerson(tabId, reading.block);
    }
    if (!reading?.foundNothing && !reading?.results.length)
      return failed(
        `Google's results page for ${plan.query} could not be read${reading?.text ? '' : ' (it stayed empty)'}. HINT: try once more; if it fails again, open ${plan.url} with tabs.open and page.read it.`,
      );
    return succeeded(renderExactResults(plan.query, plan.page, reading.results));
  } finally {
    if (!isTheirs) closeBackgroundTab(tabId);
  }
}
