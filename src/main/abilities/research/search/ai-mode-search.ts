// Asks Google's AI Mode in a tab of the person's own browser, behind the one that they are using.
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, sleep, unlessAborted } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { closeBackgroundTab, openBackgroundTab } from '../../browser/bridge/background-tab.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import {
  AI_MODE_BUDGET_MS,
  AI_MODE_POLL_MS,
  aiModeCooldownMs,
  type AiModeRead,
  aiModeUrl,
  answerIsFinal,
  listsPages,
  readAiMode,
  renderAiAnswer,
} from './ai-mode-page.ts';
import { type SourceLink, sourcesFrom } from './sources.ts';

const log = logger('search');

const OPEN_MS = 10_000;
const READ_MS = 6000;
const MIN_WAIT_MS = 1000;
const PAGE_CHARS = 14_000;
const LINKS_MS = 5000;
const MAX_LINKS = 120;

export type AiModeAnswer =
  | {
      ok: true;
      text: string;
      sources: number;
      partial: boolean;
      /** The answer without the words around it, for a reader that is no agent. */
      answer: string;
      /** The addresses of its sources. */
      links: string[];
    }
  | { ok: false; why: string };

/** Shared by every run, so that none keeps knocking at a closed door. */
let aiModeRestingUntil = 0;
/** In a row. */
let aiModeFailures = 0;

export function resetAiMode(): void {
  aiModeRestingUntil = 0;
  aiModeFailures = 0;
}

function countFailure(why: string, kind: string): AiModeAnswer {
  aiModeFailures++;
  const restMs = aiModeCooldownMs(kind, aiModeFailures);
  if (restMs > 0) aiModeRestingUntil = Date.now() + restMs;
  log.info(
    `AI Mode not used — ${why}${restMs > 0 ? ` (resting ${Math.round(restMs / MINUTE_MS)} min)` : ''}`,
  );
  return { ok: false, why };
}

interface Watched {
  read: AiModeRead | null;
  isFinal: boolean;
}

/** Reads the page until its answer is final, the page refuses, or the time is over. */
async function watchAnswer(
  tabId: number,
  question: string,
  deadline: number,
  signal?: AbortSignal,
): Promise<Watched> {
  let read: AiModeRead | null = null;
  while (Date.now() < deadline) {
    await sleep(AI_MODE_POLL_MS, signal).catch(() => {});
    if (signal?.aborted) break;
    const timeoutMs = Math.min(READ_MS, Math.max(MIN_WAIT_MS, deadline - Date.now()));
    const reading = browserCommand('page.read', { tabId, maxChars: PAGE_CHARS }, timeoutMs);
    const page = signal ? await unlessAborted(reading, signal, null) : await reading;
    if (!page?.ok) continue;
    const { url, text } = asRecord(page.result);
    const previous = read?.answer ?? '';
    read = readAiMode({ url: asString(url), text: asString(text) }, question);
    const isFinal = answerIsFinal(read, previous);
    if (isFinal || read.state === 'blocked') return { read, isFinal };
  }
  return { read, isFinal: false };
}

/** The pages to which a page of results at `own` leads. */
export async function sourcesOf(tabId: number, own?: string): Promise<SourceLink[]> {
  const { ok, result } = await browserCommand('page.links', { tabId, max: MAX_LINKS }, LINKS_MS);
  return ok ? sourcesFrom(asList(asRecord(result).links), own) : [];
}

function whyNoAnswer(read: AiModeRead | null, budgetMs: number): AiModeAnswer {
  if (!read) return countFailure('the page never became readable', 'timeout');
  return countFailure(
    `no answer within ${Math.round(budgetMs / SECOND_MS)}s (${read.why})`,
    read.state === 'empty' ? 'empty' : 'timeout',
  );
}

/** The text lists its sources under "top results:". */
export async function aiModeSearch(
  asked: string,
  signal?: AbortSignal,
  budgetMs = AI_MODE_BUDGET_MS,
): Promise<AiModeAnswer> {
  const question = asked.trim();
  if (!question) return { ok: false, why: 'no question' };
  if (signal?.aborted) return { ok: false, why: 'cancelled' };
  if (!isBrowserConnected()) return { ok: false, why: 'Chrome is not connected' };
  const startedAt = Date.now();
  if (startedAt < aiModeRestingUntil) return { ok: false, why: 'AI Mode was unavailable a moment ago' };

  const opened = await openBackgroundTab(aiModeUrl(question), { signal, timeoutMs: OPEN_MS, wait: false });
  const { tabId } = opened;
  try {
    if (signal?.aborted) return { ok: false, why: 'cancelled' };
    if (!opened.ok) return countFailure(opened.error || 'could not open a tab', 'error');
    if (tabId === undefined) return countFailure('the tab did not report an id', 'error');

    const { read, isFinal } = await watchAnswer(tabId, question, startedAt + budgetMs, signal);
    if (signal?.aborted) return { ok: false, why: 'cancelled' };
    if (read?.blocked) return countFailure(read.why, read.blocked);
    if (read?.state !== 'answer') return whyNoAnswer(read, budgetMs);

    const sources = await sourcesOf(tabId);
    if (listsPages(read, sources)) return countFailure('Google listed pages and wrote no answer', 'empty');
    aiModeFailures = 0;
    log.info(
      `AI Mode answered in ${Date.now() - startedAt}ms — ${read.answer.length} characters, ${sources.length} sources${isFinal ? '' : ', partial'}`,
    );
    const text = renderAiAnswer(question, read.answer, sources, !isFinal);
    const links = sources.map(({ url }) => url);
    return { ok: true, text, sources: sources.length, partial: !isFinal, answer: read.answer, links };
  } finally {
    if (tabId !== undefined) closeBackgroundTab(tabId);
  }
}
