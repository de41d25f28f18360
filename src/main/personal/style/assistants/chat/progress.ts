// Judges what the browser helper reports of a chat: whether the user is signed in, and how far the answer is.
import type { ChatProbe, ChatRead } from '../../../../../shared/browser/chat.ts';
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../../shared/language/said.ts';
import { factLines } from './clean-answer.ts';

/** How long each wait is. Tests with a real page shorten them. */
export const CHAT_TIMING = {
  /** Between two reads of the answer. */
  pollMs: 1000,
  /** For the sign-in check. */
  pageLimitMs: 20_000,
  /** Before a short answer is read again. */
  recheckMs: 4000,
  /** An answer that has not changed for so long is finished. */
  stableMs: 2000,
  startLimitMs: 45_000,
  totalLimitMs: 360_000,
};

/** What `stableMs` becomes while the page shows that the answer goes on. */
const UNMARKED_STABLE_MS = 6000;

export function signInVerdict(probe: ChatProbe | null): 'in' | 'out' | 'unknown' {
  if (!probe) return 'unknown';
  if (probe.signedOutUrl) return 'out';
  if (probe.signedInMarker) return 'in';
  if (probe.loginControls.length > 0) return 'out';
  return probe.composer ? 'in' : 'unknown';
}

export type TimedRead = ChatRead & { at: number };

export interface SentQuestion {
  sentAt: number;
  /** Answers that were on the page before. */
  answersBefore: number;
}

interface AnswerState {
  state: 'waiting' | 'streaming' | 'settling' | 'done' | 'failed';
  reason: Sayable;
}

const seconds = (ms: number) => `${Math.round(ms / SECOND_MS)}s`;

const hasContent = ({ kind, markdown }: ChatRead) =>
  kind !== 'empty' && (kind !== 'text' || markdown.trim() !== '');

/** Since when the newest read has stayed as it is. */
function stableSince(reads: readonly TimedRead[], newest: TimedRead): number {
  let since = newest.at;
  for (const { at, answers, markdown, kind, streaming } of reads.slice(0, -1).toReversed()) {
    if (answers !== newest.answers || markdown !== newest.markdown || kind !== newest.kind) break;
    since = at;
    if (streaming) break;
  }
  return since;
}

/** `reads` are in the order in which they came. */
export function answerProgress(
  reads: readonly TimedRead[],
  { sentAt, answersBefore }: SentQuestion,
): AnswerState {
  const { stableMs, startLimitMs, totalLimitMs } = CHAT_TIMING;
  const newest = reads.at(-1);
  if (!newest) return { state: 'waiting', reason: 'no read yet' };
  const { streaming, markdown, alert, finished, finishedVia = '?' } = newest;
  if (alert && !streaming && !markdown.trim())
    return { state: 'failed', reason: said('the site said: {words}', { words: alert }) };

  const elapsed = newest.at - sentAt;
  if (newest.answers <= answersBefore) {
    if (streaming) return { state: 'streaming', reason: 'the answer has started' };
    return elapsed > startLimitMs
      ? { state: 'failed', reason: said('no answer started within {time}', { time: seconds(startLimitMs) }) }
      : { state: 'waiting', reason: 'waiting for the answer to start' };
  }
  if (elapsed > totalLimitMs) {
    const limit = seconds(totalLimitMs);
    return hasContent(newest)
      ? { state: 'done', reason: `still going after ${limit} — taking what is there` }
      : { state: 'failed', reason: said('no answer after {time}', { time: limit }) };
  }
  if (streaming) return { state: 'streaming', reason: `${markdown.length} characters so far` };
  if (!hasContent(newest)) return { state: 'settling', reason: 'the answer turn is still empty' };

  const stableFor = newest.at - stableSince(reads, newest);
  const needed = finished === false ? Math.max(stableMs, UNMARKED_STABLE_MS) : stableMs;
  if (stableFor < needed) return { state: 'settling', reason: 'checking the text has stopped changing' };
  const shown = finished ? `, finished controls shown (${finishedVia})` : '';
  return { state: 'done', reason: `unchanged for ${stableFor}ms${shown}` };
}

/** The read of the whole answer, unless it has less than was seen before. */
export function fullestAnswer(polled: TimedRead, collected: ChatRead | null): TimedRead {
  const isFuller =
    collected?.kind === 'text' &&
    !['image', 'canvas'].includes(polled.kind) &&
    collected.markdown.trim().length >= polled.markdown.trim().length;
  if (!isFuller) return polled;
  const known = Object.entries(collected).filter(([, value]) => value !== undefined);
  return { ...polled, ...Object.fromEntries(known) };
}

export function answerVerdict({ kind, markdown }: ChatRead): 'not-text' | 'document' | 'no-facts' {
  if (kind === 'image' || kind === 'canvas' || !markdown.trim()) return 'not-text';
  return factLines(markdown) > 0 ? 'document' : 'no-facts';
}

/** The helper is older than the program. */
export function isStaleExtension(error: string): boolean {
  return /unknown command "chat\./i.test(error);
}

export function helperLacksCopy(error: string): boolean {
  return /unknown command "chat\.copy"/i.test(error);
}
