// When the feedback card may open by itself. Rarely: an ask that annoys gets no answer.
import { REFUSED } from '../agent/run-record.ts';
import type { AgentRun } from '../agent/run.ts';
import { asCount, asRecord, asStrings } from '../basics/records.ts';
import { DAY_MS, DAY_SHAPE, localDayKey } from '../basics/time.ts';
import { fillPlaceholders } from '../language/said.ts';
import { isWithin, lastTimes, storedTime } from './ask-times.ts';
import { isRunTrigger, type FeedbackTrigger } from './report.ts';

const DICTATION_MILESTONE = 10;
const PERIODIC_AFTER_DAYS = 3;
const PERIODIC_EVERY_MS = 8 * DAY_MS;
const MIN_GAP_MS = DAY_MS;
const RUN_ASK_EVERY_MS = 3 * DAY_MS;
const QUIET_AFTER_SENT_MS = 7 * DAY_MS;
const MAX_ASKS_30D = 3;
const MAX_ASKS_EVER = 12;
const ASK_LOG = 12;
const ACTIVE_DAYS_KEPT = 30;

/** The one refusal that is worth waiting out. */
export const BUSY_REASON = 'a dictation or a run is in progress';

export interface AskState {
  dictations: number;
  activeDays: string[];
  usedDictationMilestone: boolean;
  usedFirstAgent: boolean;
  askedAt: number[];
  asks: number;
  lastRunAskAt: number | null;
  lastPeriodicAt: number | null;
  lastSentAt: number | null;
  neverAsk: boolean;
}

export type RunEnding = 'done' | 'failed' | 'stopped';
export type AskEvent = { kind: 'dictation' | 'tick' } | { kind: 'run'; outcome: RunEnding };
export type AskDecision = { ask: true; trigger: FeedbackTrigger } | { ask: false; reason: string };

export interface AskMoment {
  now: number;
  busy: boolean;
  askedThisSession: boolean;
}

export function readAskState(value: unknown): AskState {
  const stored = asRecord(value);
  return {
    dictations: asCount(stored.dictations),
    activeDays: asStrings(stored.activeDays)
      .filter((day) => DAY_SHAPE.test(day))
      .slice(-ACTIVE_DAYS_KEPT),
    usedDictationMilestone: stored.usedDictationMilestone === true,
    usedFirstAgent: stored.usedFirstAgent === true,
    askedAt: lastTimes(stored.askedAt, ASK_LOG),
    asks: asCount(stored.asks),
    lastRunAskAt: storedTime(stored.lastRunAskAt),
    lastPeriodicAt: storedTime(stored.lastPeriodicAt),
    lastSentAt: storedTime(stored.lastSentAt),
    neverAsk: stored.neverAsk === true,
  };
}

export function noteAskEvent(state: AskState, event: AskEvent, now: number): AskState {
  if (event.kind === 'tick') return state;
  return {
    ...state,
    dictations: state.dictations + (event.kind === 'dictation' ? 1 : 0),
    activeDays: [...new Set([...state.activeDays, localDayKey(new Date(now))])].slice(-ACTIVE_DAYS_KEPT),
  };
}

function blockedBecause(state: AskState, { now, busy, askedThisSession }: AskMoment): string | null {
  if (state.neverAsk) return "the person said don't ask again";
  if (busy) return BUSY_REASON;
  if (askedThisSession) return 'already asked in this session';
  if (state.asks >= MAX_ASKS_EVER) return 'the lifetime cap is reached';
  if (isWithin(MIN_GAP_MS, state.askedAt.at(-1), now)) return 'asked less than a day ago';
  const recentAsks = state.askedAt.filter((time) => isWithin(30 * DAY_MS, time, now));
  return recentAsks.length >= MAX_ASKS_30D ? 'the 30-day cap is reached' : null;
}

const ask = (trigger: FeedbackTrigger): AskDecision => ({ ask: true, trigger });
const decline = (reason: string): AskDecision => ({ ask: false, reason });

function decidePeriodic(state: AskState, now: number): AskDecision {
  if (state.activeDays.length < PERIODIC_AFTER_DAYS) return decline('nothing worth asking about yet');
  if (isWithin(QUIET_AFTER_SENT_MS, state.lastSentAt, now))
    return decline('feedback was sent less than a week ago');
  return isWithin(PERIODIC_EVERY_MS, state.lastPeriodicAt, now)
    ? decline('the periodic ask is not due')
    : ask('periodic');
}

export function decideAsk(state: AskState, event: AskEvent, moment: AskMoment): AskDecision {
  const blocked = blockedBecause(state, moment);
  if (blocked) return decline(blocked);
  if (event.kind === 'run' && event.outcome !== 'done') {
    if (isWithin(RUN_ASK_EVERY_MS, state.lastRunAskAt, moment.now))
      return decline('asked about a run less than 3 days ago');
    return ask(event.outcome === 'failed' ? 'run-failed' : 'run-stopped');
  }
  if (event.kind === 'run' && !state.usedFirstAgent) return ask('first-agent');
  const reachedMilestone = event.kind === 'dictation' && state.dictations >= DICTATION_MILESTONE;
  return reachedMilestone && !state.usedDictationMilestone
    ? ask('dictation-10')
    : decidePeriodic(state, moment.now);
}

export function markAsked(state: AskState, trigger: FeedbackTrigger, now: number): AskState {
  return {
    ...state,
    askedAt: [...state.askedAt, now].slice(-ASK_LOG),
    asks: state.asks + 1,
    usedDictationMilestone: state.usedDictationMilestone || trigger === 'dictation-10',
    usedFirstAgent: state.usedFirstAgent || trigger === 'first-agent',
    lastRunAskAt: isRunTrigger(trigger) ? now : state.lastRunAskAt,
    lastPeriodicAt: trigger === 'periodic' ? now : state.lastPeriodicAt,
  };
}

export function markSent(state: AskState, now: number): AskState {
  return { ...state, lastSentAt: now };
}

export function markNever(state: AskState): AskState {
  return { ...state, neverAsk: true };
}

/** Null while the run is still going, also where a job goes on with it. */
export function runOutcomeOf({
  phase,
  handoff,
  status,
  result,
  error,
  endedAs,
}: Pick<AgentRun, 'phase' | 'handoff' | 'status' | 'result' | 'error' | 'endedAs'>): RunEnding | null {
  if (handoff || (phase !== 'done' && phase !== 'error')) return null;
  // Whoever refused it has had their way, and nothing went wrong.
  if (endedAs === REFUSED.outcomeLabel) return null;
  const said = [status, result, error].map((text) => fillPlaceholders(text ?? ''));
  if (said.includes('Stopped') || said.includes('Cancelled.')) return 'stopped';
  return phase === 'done' ? 'done' : 'failed';
}
