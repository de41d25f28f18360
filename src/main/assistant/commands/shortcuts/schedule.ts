// A routine with a schedule is mirrored by a task of the run scheduler, which starts it on time.
import type { Routine } from '../../../../shared/agent/routines/routine.ts';
import { bothBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { type AgentRoutine, routineTask } from '../../../../shared/commands/voice-shortcuts.ts';
import { deleteTask } from '../../../agent/store/routines.ts';
import { changeTask, findTask, upsertTask } from '../../../work/routines/routine-list.ts';
import { logger } from '../../../core/log/logger.ts';
import { shortcutLabel } from './phrases.ts';

const log = logger('shortcuts');

const TASK_PREFIX = 'routine-';

function mirror(routine: AgentRoutine | null, id: string): void {
  if (!routine?.schedule) {
    if (findTask(id)) deleteTask(id);
    return;
  }
  // Merged into the stored task, so that an edit keeps what its runs have left there.
  changeTask({
    id,
    name: shortcutLabel(routine),
    instruction: routineTask(routine),
    schedule: routine.schedule,
    unattended: !routine.askFirst,
    enabled: routine.enabled,
  });
}

/** The task that mirrors the routine, with what its runs have left there. */
export function scheduledTask(routineId: string): Routine | undefined {
  return findTask(TASK_PREFIX + routineId);
}

/** Its task can be deleted on the Scheduled page as well, and is then missing until that is undone. */
export function asScheduled(routine: AgentRoutine): AgentRoutine {
  return routine.schedule && !scheduledTask(routine.id) ? { ...routine, schedule: null } : routine;
}

/** Brings back the task of a routine that has itself been brought back. */
export function restoreScheduledTask(task: Routine | undefined): void {
  if (task) upsertTask(task);
}

/** Holds a routine that a run has scheduled to what the run itself is held to. */
export function holdSchedule(routineId: string, bounds: RunBounds = {}): void {
  const task = scheduledTask(routineId);
  if (!task || Object.keys(bounds).length === 0) return;
  const { sendsTo, ...held } = bothBounds({ ...task.bounds, sendsTo: task.sendsTo }, bounds);
  upsertTask({ ...task, ...(sendsTo && { sendsTo: [...sendsTo] }), bounds: held });
}

/** `routine` is null when it was deleted. A failure here does not undo the routine's own change. */
export function syncSchedule(routine: AgentRoutine | null, routineId: string): void {
  try {
    mirror(routine, TASK_PREFIX + routineId);
  } catch (error) {
    log.warn("could not update the routine's schedule:", error);
  }
}
