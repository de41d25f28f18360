// The agent's web search: Google's AI Mode first, and an ordinary results page when that gives nothing.
import { asList, asRecord, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { closeBackgroundTab, openBackgroundTab } from '../../browser/bridge/background-tab.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { aiOverviewIn } from './ai-mode-page.ts';
import { aiModeSearch } from './ai-mode-search.ts';
import { exactSearch } from './exact-search.ts';

const LOAD_MS = 25_000;
const STATE_MS = 15_000;
const PAGE_CHARS = 6000;
const ANSWER_CHARS = 10_000;
const MAX_LINKS = 10;
/** A shorter link is one of the results page's own. */
const MIN_LINK_CHARS = 13;

interface ResultsPage {
  text: string;
  /** One a line, each after a dash. */
  links: string;
}

type SearchOutcome = ({ ok: true } & ResultsPage) | { ok: false; why: string };

export function resultsAddress(query: string): string {
  return `${outsideAddress('webSearch')}?q=${encodeURIComponent(query)}`;
}

async function readResultsPage(tabId: number): Promise<ResultsPage> {
  const page = await browserCommand('page.read', { tabId, maxChars: PAGE_CHARS }, LOAD_MS);
  const state = await browserCommand('page.state', { tabId }, STATE_MS);
  const links = asList(asRecord(state.result).elements)
    .map(asRecord)
    .flatMap(({ role, name }) =>
      role === 'link' && str(name).length >= MIN_LINK_CHARS ? `- ${str(name)}` : [],
    );
  return { text: asTrimmed(asRecord(page.result).text), links: links.slice(0, MAX_LINKS).join('\n') };
}

async function searchOnce(query: string, signal: AbortSignal): Promise<SearchOutcome> {
  const opened = await openBackgroundTab(resultsAddress(query), { signal, timeoutMs: LOAD_MS, wait: true });
  const { tabId } = opened;
  if (!opened.ok) return { ok: false, why: opened.error || 'could not open a tab to search in' };
  if (tabId === undefined) return { ok: false, why: 'the search tab did not report an id' };
  const read = await unlessAborted(readResultsPage(tabId), signal, null);
  closeBackgroundTab(tabId);
  if (!read) return { ok: false, why: 'cancelled' };
  if (!read.text && !read.links) return { ok: false, why: 'the results page was empty' };
  const overview = aiOverviewIn(read.text);
  const summary = overview && `AI summary on the results page:\n${overview}\n\n`;
  return { ok: true, links: read.links, text: summary + read.text };
}

/** The research ledger reads the links under "top results:", so the form is fixed. */
function renderResults(query: string, { links, text }: ResultsPage): string {
  return [`searched the web for "${query}"`, links && `top results:\n${links}`, text]
    .filter(Boolean)
    .join('\n\n');
}

export async function webSearch(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const { signal, progress } = context;
  if (args.exact === true || args.exact === 'true') return exactSearch(args, context);
  const query = str(args.query).trim();
  if (!query) return failed('what should I search for?');

  if (args.ai !== false) {
    progress(said('asking Google AI Mode'));
    const answer = await aiModeSearch(query, signal);
    if (answer.ok) return succeeded(cutText(answer.text, ANSWER_CHARS));
    if (signal.aborted) return failed('cancelled');
    progress(said('searching the web'));
  }

  const found = await searchOnce(query, signal);
  return found.ok
    ? succeeded(cutText(renderResults(query, found), ANSWER_CHARS))
    : failed(
        `the search for "${query}" came back empty — ${found.why}. HINT: the results page may not have rendered — try again, or open ${resultsAddress(query)} with url.open and read it.`,
      );
}
