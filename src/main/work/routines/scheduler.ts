// Starts routines when they are due, when they were missed, and when a failed one is to be tried again.
import type { Routine, RunReason } from '../../../shared/agent/routines/routine.ts';
import { readBounds } from '../../../shared/agent/safety/run-bounds.ts';
import type { RunRecord } from '../../../shared/agent/run-record.ts';
import { closedWith } from '../../../shared/agent/tasks/run-answer.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { startRefusal } from '../../core/lifecycle/start-gate.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { machineTimeZone } from '../../core/machine/time-zone.ts';
import { deepseekChat } from '../../core/routes/model-routes.ts';
import { isIncognito, outsidePrivacyScope } from '../../core/store/incognito.ts';
import { dateHolds } from '../../core/store/sure-date.ts';
import { contained } from '../../agent/runs/contained.ts';
import { liveRoutineIds, SOMETHING_BROKE } from '../../agent/runs/desk/desk.ts';
import { followFromOrigin } from '../../agent/runs/routing/spoken-task.ts';
import { startRun } from '../../agent/runs/start/start-run.ts';
import { listTasks, saveTask } from '../../agent/store/routines.ts';
import { recordOutcome } from './after-run.ts';
import { type RunDecision, tickDecision } from './decisions.ts';
import { findTask, upsertTask } from './routine-list.ts';
import { dueByThisClock } from './schedule/next-run.ts';

const log = logger('agent');

const TICK_MS = 30 * SECOND_MS;
const MAX_SCHEDULED_AT_ONCE = 2;

let timer: Timer | undefined;

function startRoutine(routine: Routine, why: RunReason, attempt = 0): Promise<RunRecord | null> {
  const bounds = readBounds(routine.bounds);
  return startRun(routine.instruction, bounds, {
    taskId: routine.id,
    unattended: routine.unattended,
    follows: followFromOrigin(routine),
    approval: routine.approvalMode ?? bounds.approval ?? null,
    why,
    attempt,
  });
}

function startLine(name: string, { why, attempt, lateMs }: RunDecision): string {
  if (why === 'retry') return `trying ${inQuotes(name)} again (attempt ${attempt + 1})`;
  if (why === 'schedule') return `running scheduled task ${inQuotes(name)}`;
  return `running ${inQuotes(name)} now — it was missed while the computer was off (${Math.round(lateMs / MINUTE_MS)} min late)`;
}

async function runDue({ retry: _retry, ...routine }: Routine, decision: RunDecision): Promise<void> {
  const { why, attempt, nextRunAt } = decision;
  log.info(startLine(routine.name, decision));
  // A due time that could not be moved on would start it again at every tick and after every launch.
  saveTask({ ...routine, nextRunAt });
  const record = await startRoutine(routine, why, attempt);
  // The tick has seen to it that the run is not refused, so it broke. Its due time is spent, and only a retry is left.
  if (!record) recordOutcome(routine.id, { ok: false, ...closedWith(SOMETHING_BROKE), why, attempt });
}

/**
 * Routines stay due for as long as this holds. A run that is refused would use its due time up; and under incognito
 * the due time cannot be moved on, so the routine would run at every tick.
 */
function mustWait(): boolean {
  return startRefusal() !== null || !deepseekChat().key || isIncognito();
}

function onThisClock(routine: Routine): Routine {
  const { schedule, nextRunAt } = routine;
  const dueAt = nextRunAt && dueByThisClock(schedule, nextRunAt, Date.now());
  if (dueAt === nextRunAt) return routine;
  const moved = { ...routine, nextRunAt: dueAt };
  contained('moving a routine to this clock', () => void saveTask(moved));
  return moved;
}

export function tick(): void {
  // Makes the program see that the user has travelled.
  machineTimeZone();
  if (mustWait()) return;
  contained('looking for due routines', startDue);
}

function startDue(): void {
  // By a clock that is a year ahead, each would run once for nothing.
  if (!dateHolds()) return;
  const live = liveRoutineIds();
  for (const routine of listTasks().map(onThisClock)) {
    if (live.length >= MAX_SCHEDULED_AT_ONCE) return;
    if (live.includes(routine.id)) continue;
    contained('a scheduled run', () => {
      const decision = tickDecision(routine, Date.now());
      if (decision.action === 'wait') return undefined;
      live.push(routine.id);
      return runDue(routine, decision);
    });
  }
}

/** Whatever its schedule, and also when it is switched off. */
export async function runTaskNow(id: string): Promise<void> {
  const routine = findTask(id);
  if (routine) await startRoutine(routine, 'now');
}

export function startScheduler(): void {
  if (timer) return;
  contained('planning the routines', () => {
    for (const routine of listTasks()) if (routine.enabled && !routine.nextRunAt) upsertTask(routine);
  });
  timer = outsidePrivacyScope(() => setInterval(tick, TICK_MS));
  log.info('scheduler running');
}

export function stopScheduler(): void {
  clearInterval(timer);
  timer = undefined;
}
