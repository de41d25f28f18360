// The agent's web search: Google's AI Mode first, and an ordinary results page when that gives nothing.
import { asRecord, asStrings, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { closeBackgroundTab, openBackgroundTab } from '../../browser/bridge/background-tab.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { hostOfUrl } from '../../credentials/origins.ts';
import { aiOverviewIn } from './ai-mode-page.ts';
import { aiModeSearch, sourcesOf } from './ai-mode-search.ts';
import { exactSearch } from './exact-search.ts';
import { bestOf, scoreResults } from './relevance.ts';
import { listSources, type SourceLink } from './sources.ts';
import { buildQueries } from './web-query.ts';

const LOAD_MS = 25_000;
const PAGE_CHARS = 6000;
const ANSWER_CHARS = 10_000;
/** A shorter page has hardly answered. */
const ENOUGH_CHARS = 300;
const MAX_WORDINGS = 3;

interface ResultsPage {
  text: string;
  sources: SourceLink[];
}

type SearchOutcome = ({ ok: true } & ResultsPage) | { ok: false; why: string };

export function resultsAddress(query: string): string {
  return `${outsideAddress('webSearch')}?q=${encodeURIComponent(query)}`;
}

async function readResultsPage(tabId: number): Promise<ResultsPage> {
  const page = await browserCommand('page.read', { tabId, maxChars: PAGE_CHARS }, LOAD_MS);
  const sources = await sourcesOf(tabId, hostOfUrl(outsideAddress('webSearch')));
  return { text: asTrimmed(asRecord(page.result).text), sources };
}

async function searchOnce(query: string, signal: AbortSignal): Promise<SearchOutcome> {
  const opened = await openBackgroundTab(resultsAddress(query), { signal, timeoutMs: LOAD_MS, wait: true });
  const { tabId } = opened;
  if (!opened.ok) return { ok: false, why: opened.error || 'could not open a tab to search in' };
  if (tabId === undefined) return { ok: false, why: 'the search tab did not report an id' };
  const read = await unlessAborted(readResultsPage(tabId), signal, null);
  closeBackgroundTab(tabId);
  if (!read) return { ok: false, why: 'cancelled' };
  if (!read.text && read.sources.length === 0) return { ok: false, why: 'the results page was empty' };
  const overview = aiOverviewIn(read.text);
  const summary = overview && `AI summary on the results page:\n${overview}\n\n`;
  return { ok: true, sources: read.sources, text: summary + read.text };
}

interface Kept extends ResultsPage {
  wording: string;
}

const contentOf = ({ sources, text }: ResultsPage) =>
  [...sources.flatMap(({ url, title }) => [url, title]), text].join('\n');

/** Tries one wording after another until the results are about what was asked. */
async function searchWordings(
  wordings: readonly string[],
  must: readonly string[],
  { signal, progress }: Pick<ToolContext, 'signal' | 'progress'>,
): Promise<{ kept: Kept[]; why: string }> {
  const kept: Kept[] = [];
  let why = '';
  for (const wording of wordings) {
    if (signal.aborted) break;
    const outcome = await searchOnce(wording, signal);
    if (!outcome.ok) {
      ({ why } = outcome);
      continue;
    }
    kept.push({ wording, text: outcome.text, sources: outcome.sources });
    if (outcome.text.length > ENOUGH_CHARS && scoreResults(contentOf(outcome), must).onTopic) break;
    progress(said('trying a different wording'));
  }
  return { kept, why };
}

function renderResults(kept: readonly Kept[], must: readonly string[], explanation: string): string {
  const { pick, relevance } = bestOf(
    kept.map((page) => ({ page, text: contentOf(page) })),
    must,
  );
  const chosen = pick?.page;
  const others = kept.filter((page) => page !== chosen).map(({ wording }) => `"${wording}"`);
  const alsoTried = others.length > 0 ? ` (also tried ${others.join(', ')})` : '';
  return [
    `searched the web for "${chosen?.wording}"${alsoTried} — ${explanation}`,
    chosen && chosen.sources.length > 0 && listSources(chosen.sources),
    chosen?.text,
    relevance.advice && `---\nWARNING: ${relevance.advice}`,
  ]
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

  const plan = buildQueries(query);
  const given = asStrings(args.must).flatMap((word) => word.trim().toLowerCase() || []);
  const must = Array.isArray(args.must) ? given : plan.must;
  // What was asked for comes first: a plan of "USD to EGP" may leave out a currency.
  const wordings = [...new Set([query, ...plan.queries])].slice(0, MAX_WORDINGS);
  const { kept, why } = await searchWordings(wordings, must, context);
  if (kept.length === 0)
    return failed(
      `the search for "${query}" came back empty${why && ` — ${why}`}. HINT: the results page may not have rendered — try again, or open ${resultsAddress(query)} with url.open and read it.`,
    );
  return succeeded(cutText(renderResults(kept, must, plan.explanation), ANSWER_CHARS));
}
