// Starts routines when they are due, when they were missed, and when a failed one is to be tried again.
import type { Routine, RunReason } from '../../../shared/agent/routines/routine.ts';
import { readBounds } from '../../../shared/agent/safety/run-bounds.ts';
import { closedWith } from '../../../shared/agent/tasks/run-answer.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { startRefusal } from '../../core/lifecycle/start-gate.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { machineTimeZone } from '../../core/machine/time-zone.ts';
import { deepseekChat } from '../../core/routes/model-routes.ts';
import { isIncognito, outsidePrivacyScope } from '../../core/store/incognito.ts';
import { dateHolds } from '../../core/store/sure-date.ts';
import type { RunCheckpoint } from '../../agent/loop/checkpoints/store.ts';
import { contained } from '../../agent/runs/contained.ts';
import { liveRoutineIds, SOMETHING_BROKE } from '../../agent/runs/desk/desk.ts';
import { checkpointForRun } from '../../agent/runs/routing/resume.ts';
import { followFromOrigin } from '../../agent/runs/routing/spoken-task.ts';
import { startRun, withReferences } from '../../agent/runs/start/start-run.ts';
import { listTasks, noteTask, noteTaskEnded, saveTask } from '../../agent/store/routines.ts';
import { recordOutcome } from './after-run.ts';
import { cutOff, type RunDecision, tickDecision } from './decisions.ts';
import { findTask, upsertTask } from './routine-list.ts';
import { dueByThisClock } from './schedule/next-run.ts';

const log = logger('agent');

const TICK_MS = 30 * SECOND_MS;
const MAX_SCHEDULED_AT_ONCE = 2;

let timer: Timer | undefined;

/** Where the attempt before was cut off. What it had sent by then does not go twice. */
function placeToGoOnFrom({ history, instruction }: Routine): RunCheckpoint | null {
  const [last] = history ?? [];
  const checkpoint = last?.runId ? checkpointForRun(last.runId) : null;
  return checkpoint?.task === withReferences(instruction) ? checkpoint : null;
}

async function startRoutine(routine: Routine, why: RunReason, attempt = 0): Promise<void> {
  const { id, instruction, unattended, approvalMode } = routine;
  const bounds = readBounds(routine.bounds);
  let runId: string | undefined;
  const record = await startRun(instruction, bounds, {
    taskId: id,
    unattended,
    follows: followFromOrigin(routine),
    approval: approvalMode ?? bounds.approval ?? null,
    resume: why === 'retry' ? placeToGoOnFrom(routine) : null,
    why,
    attempt,
    onStarted(started) {
      runId = started;
      noteTask({ ...(findTask(id) ?? routine), begun: { why, attempt, runId } });
    },
  });
  if (!record && runId) recordOutcome(id, { ok: false, ...closedWith(SOMETHING_BROKE), runId, why, attempt });
  noteTaskEnded(id);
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
  saveTask({ ...routine, nextRunAt, begun: { why, attempt } });
  await startRoutine(routine, why, attempt);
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

/** The program has ended in the middle of them, or the power has gone. Their due time is spent, and a retry is left. */
function takeUpCutOff(live = liveRoutineIds()): void {
  for (const { id, name, begun } of listTasks()) {
    if (!begun || live.includes(id)) continue;
    log.warn(`${inQuotes(name)} was cut off`);
    recordOutcome(id, cutOff(begun));
  }
}

function startDue(): void {
  const live = liveRoutineIds();
  takeUpCutOff(live);
  // By a clock that is a year ahead, each would run once for nothing.
  if (!dateHolds()) return;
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
    if (!mustWait()) takeUpCutOff();
    for (const routine of listTasks()) if (routine.enabled && !routine.nextRunAt) upsertTask(routine);
  });
  timer = outsidePrivacyScope(() => setInterval(tick, TICK_MS));
  log.info('scheduler running');
}

export function stopScheduler(): void {
  clearInterval(timer);
  timer = undefined;
}
