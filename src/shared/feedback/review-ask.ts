// When to ask for a review: three times at most, and only of someone who has used the program for a while.
import { asCount, asNumber, asRecord, atLeastZero } from '../basics/records.ts';
import { HOUR_MS, MINUTE_MS } from '../basics/time.ts';
import { isWithin, lastTimes, storedTime } from './ask-times.ts';

export const ASK_RULES = {
  minDictations: 25,
  minDictationsForMoment: 10,
  minInstalledMs: 72 * HOUR_MS,
  minGapMs: 336 * HOUR_MS,
  maxAsks: 3,
  quietMs: MINUTE_MS,
} as const;

const GOOD_MOMENTS = ['level', 'tier', 'weekly', 'wager'];
const SHOWS_KEPT = 10;

export interface ReviewAskState {
  dictations: number;
  firstSeenAt: number;
  shownAt: number[];
  dismissedForever: boolean;
  submittedAt: number | null;
  /** When the last dictation ended; 0 before the first. */
  lastActivityAt: number;
}

export type AskRequest = { kind: 'moment'; ids: readonly string[] } | { kind: 'dictations' };

export function cleanAskState(value: unknown, now: number): ReviewAskState {
  const stored = asRecord(value);
  const firstSeenAt = asNumber(stored.firstSeenAt, now);
  return {
    dictations: asCount(stored.dictations),
    firstSeenAt: firstSeenAt >= 0 ? firstSeenAt : now,
    shownAt: lastTimes(stored.shownAt, SHOWS_KEPT),
    dismissedForever: stored.dismissedForever === true,
    submittedAt: storedTime(stored.submittedAt),
    lastActivityAt: atLeastZero(stored.lastActivityAt),
  };
}

function momentKinds(ids: readonly string[]): string[] {
  return ids.map((id) => id.split(':')[0] ?? '');
}

function isGoodMoment(ids: readonly string[]): boolean {
  return momentKinds(ids).some((kind) => GOOD_MOMENTS.includes(kind));
}

export function shouldAsk(state: ReviewAskState, request: AskRequest, now: number, busy: boolean): boolean {
  const isOver =
    state.dismissedForever || state.submittedAt !== null || state.shownAt.length >= ASK_RULES.maxAsks;
  const isTooSoon =
    isWithin(ASK_RULES.minInstalledMs, state.firstSeenAt, now) ||
    isWithin(ASK_RULES.minGapMs, state.shownAt.at(-1), now);
  if (busy || isOver || isTooSoon) return false;
  if (request.kind === 'moment')
    return isGoodMoment(request.ids) && state.dictations >= ASK_RULES.minDictationsForMoment;
  return (
    !isWithin(ASK_RULES.quietMs, state.lastActivityAt, now) && state.dictations >= ASK_RULES.minDictations
  );
}

export function noteDictation(state: ReviewAskState, now: number): ReviewAskState {
  return { ...state, dictations: state.dictations + 1, lastActivityAt: now };
}

export function noteShown(state: ReviewAskState, now: number): ReviewAskState {
  return { ...state, shownAt: [...state.shownAt, now].slice(-SHOWS_KEPT) };
}

export function noteDismissed(state: ReviewAskState, forever: boolean): ReviewAskState {
  return { ...state, dismissedForever: state.dismissedForever || forever };
}

export function noteSubmitted(state: ReviewAskState, now: number): ReviewAskState {
  return { ...state, submittedAt: now };
}
