// Nothing calls it yet: the decision to skip a late run rather than catch it up, and the record of what was skipped.
import type { Routine, RoutineSkip, Schedule } from '../../../../shared/agent/routines/routine.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { isDue, MISSED_RUN_GRACE_MS, nextRun } from './next-run.ts';

const MAX_SKIPS_KEPT = 20;

const DEFAULT_CATCH_UP_MINUTES = 120;
const MAX_COUNTING_STEPS = 500;

export type DueDecision = { nextRunAt: number | null; reason: string } & (
  | { action: 'wait' | 'run' }
  | { action: 'skip'; skip: RoutineSkip }
);

/** @public Nothing calls it yet */
export function catchUpWindowMs(minutes: unknown): number {
  return Math.max(0, asNumber(minutes, DEFAULT_CATCH_UP_MINUTES)) * MINUTE_MS;
}

export function describeGap(ms: number): string {
  const minutes = Math.max(1, Math.round(ms / MINUTE_MS));
  if (minutes < 90) return counted(minutes, 'minute');
  const hours = Math.round(ms / HOUR_MS);
  return hours < 36 ? counted(hours, 'hour') : counted(Math.round(ms / DAY_MS), 'day');
}

/** How many due times lie from `since`, the first that was missed, up to `now`. */
export function missedOccurrences(schedule: Schedule, since: number | undefined, now = Date.now()): number {
  if (!since || since > now) return 0;
  let count = 1;
  for (let due = since; count <= MAX_COUNTING_STEPS; count++) {
    const next = nextRun(schedule, due);
    if (next === null || next > now || next <= due) break;
    due = next;
  }
  return count;
}

/** @public Nothing calls it yet */
export function dueDecision(
  { schedule, nextRunAt: dueAt }: Routine,
  now = Date.now(),
  graceMs = MISSED_RUN_GRACE_MS,
): DueDecision {
  const state = isDue(dueAt, now, graceMs);
  if (!dueAt || state === 'waiting')
    return { action: 'wait', nextRunAt: dueAt ?? null, reason: 'not due yet' };

  const nextRunAt = nextRun(schedule, now);
  const gap = describeGap(now - dueAt);
  if (state === 'due') {
    const reason =
      now - dueAt < MINUTE_MS ? 'due now' : `due ${gap} ago, which is inside the catch-up window`;
    return { action: 'run', nextRunAt, reason };
  }

  const missed = missedOccurrences(schedule, dueAt, now);
  const reason = [
    `Missed — it was due ${gap} ago, longer than the ${Math.round(graceMs / MINUTE_MS)}-minute catch-up window, so it was not run.`,
    ...(missed > 1 ? [`${missed} runs went by while Dorvane was not running.`] : []),
    nextRunAt ? `Next run ${new Date(nextRunAt).toLocaleString()}.` : 'It has no next run.',
  ].join(' ');
  return { action: 'skip', nextRunAt, reason, skip: { dueAt, noticedAt: now, missed, reason } };
}

/** @public Nothing calls it yet */
export function recordSkip(routine: Routine, skip: RoutineSkip): Routine {
  return { ...routine, skipped: [skip, ...(routine.skipped ?? [])].slice(0, MAX_SKIPS_KEPT) };
}

/** @public Nothing calls it yet */
export function describeSkips({ skipped }: Routine): string {
  return skipped?.[0]?.reason ?? '';
}
