// What the scheduler decides: whether a routine runs now, what a finished run does to it, and what the person is told.
import type { Routine, RoutineRun, RunReason } from '../../../shared/agent/routines/routine.ts';
import type { RunOutcomeStatus } from '../../../shared/agent/run-record.ts';
import { endedByPerson } from '../../../shared/agent/run-row.ts';
import { RUN_FAILURES } from '../../../shared/agent/tasks/run-failures.ts';
import { closedWith } from '../../../shared/agent/tasks/run-answer.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import { hourMinute, MINUTE_MS } from '../../../shared/basics/time.ts';
import { said, type Said } from '../../../shared/language/said.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { isDue, nextRun } from './schedule/next-run.ts';

/** By the attempt that has just failed. */
const RETRY_DELAYS_MS = [5 * MINUTE_MS, 20 * MINUTE_MS, 60 * MINUTE_MS];
const HISTORY_KEPT = 20;

const CATCH_UP_AFTER_MS = 2 * MINUTE_MS;
const HISTORY_RESULT_CHARS = 400;
const NOTICE_RESULT_CHARS = 200;
/** These did not fail: the person or a job has taken over. */
const NOT_RETRIED = ['stopped', 'asked', 'handed-off'] as const;

const CUT_OFF = said('Dorvane was closed before this was finished.');

export interface RunDecision {
  action: 'run';
  why: Exclude<RunReason, 'now'>;
  attempt: number;
  /** The due time after this run. */
  nextRunAt?: number;
  lateMs: number;
}

export interface RoutineOutcome {
  ok: boolean;
  outcome?: RunOutcomeStatus;
  outcomeLabel?: string;
  result: string;
  closing?: Said;
  runId?: string;
  why: RunReason;
  attempt: number;
}

/** However many due times were missed, and however long ago, the routine runs once. */
export function tickDecision(routine: Routine, now: number): RunDecision | { action: 'wait' } {
  const { enabled, retry, nextRunAt, schedule } = routine;
  if (!enabled) return { action: 'wait' };
  if (retry && retry.at <= now)
    return { action: 'run', why: 'retry', attempt: retry.attempt, nextRunAt, lateMs: 0 };
  if (!isDue(nextRunAt, now)) return { action: 'wait' };
  const lateMs = now - nextRunAt;
  const why = lateMs > CATCH_UP_AFTER_MS ? 'catch-up' : 'schedule';
  return { action: 'run', why, attempt: 0, nextRunAt: nextRun(schedule, now) ?? undefined, lateMs };
}

/** A run that the end of the program cut off has failed like any other. */
export function cutOff({ why, attempt, runId }: NonNullable<Routine['begun']>): RoutineOutcome {
  return { ok: false, ...closedWith(CUT_OFF), runId, why, attempt };
}

function shouldRetry({ ok, outcome, attempt }: RoutineOutcome): boolean {
  return !ok && !isOneOf(outcome, NOT_RETRIED) && attempt < RETRY_DELAYS_MS.length;
}

export function afterRun(routine: Routine, outcome: RoutineOutcome, now: number): Routine {
  const { ok, result, closing, runId, why, attempt } = outcome;
  const endedAs = endedByPerson(outcome);
  const entry: RoutineRun = {
    at: new Date(now).toISOString(),
    ok,
    result: cutText(collapseSpaces(result), HISTORY_RESULT_CHARS),
    // What is cut above is mostly the model's own words.
    ...(closing && result.length <= HISTORY_RESULT_CHARS && { closing }),
    ...(runId && { runId }),
    ...(endedAs && { endedAs }),
    why,
    ...(attempt > 0 && { attempt }),
  };
  // A routine that is switched off is never retried, so no retry is promised.
  const delay = routine.enabled && shouldRetry(outcome) ? RETRY_DELAYS_MS[attempt] : undefined;
  const retry = delay === undefined ? undefined : { attempt: attempt + 1, at: now + delay };
  const { retry: _earlier, begun: _ended, ...rest } = routine;
  return {
    ...rest,
    enabled: routine.enabled && (routine.schedule.kind !== 'once' || retry !== undefined),
    history: [entry, ...(routine.history ?? [])].slice(0, HISTORY_KEPT),
    lastRunAt: entry.at,
    lastOk: ok,
    lastResult: result,
    lastClosing: closing,
    ...(retry && { retry }),
  };
}

export const inWords = wordedBy({
  ...RUN_FAILURES,
  "Couldn't finish {name}": 'لم تكتمل: {name}',
  '{name} (missed while Dorvane was not running)': '{name} (فات موعدها حين لم يكن Dorvane يعمل)',
  "I'll try again at {time}.": 'سأحاول مرة أخرى في {time}.',
  'Done.': 'تم.',
});

export function resultNotice(
  { name }: Routine,
  { ok, result, why }: RoutineOutcome,
  retryAt?: number,
): { title: string; body: string } {
  const text = cutText(collapseSpaces(result), NOTICE_RESULT_CHARS);
  const title =
    why === 'catch-up' ? inWords('{name} (missed while Dorvane was not running)', { name }) : name;
  if (ok) return { title, body: text || inWords('Done.') };
  return {
    title: inWords("Couldn't finish {name}", { name: title }),
    body: retryAt
      ? `${text} ${inWords("I'll try again at {time}.", { time: said(hourMinute(retryAt)) })}`.trim()
      : text,
  };
}
