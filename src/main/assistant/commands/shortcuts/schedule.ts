// A routine with a schedule is mirrored by a task of the run scheduler, which starts it on time.
import { type AgentRoutine, routineTask } from '../../../../shared/commands/voice-shortcuts.ts';
import { changeTask, removeTask } from '../../../work/routines/routine-list.ts';
import { listTasks } from '../../../agent/store/routines.ts';
import { logger } from '../../../core/log/logger.ts';
import { shortcutLabel } from './phrases.ts';

const log = logger('shortcuts');

const TASK_PREFIX = 'routine-';

function mirror(routine: AgentRoutine | null, id: string): void {
  if (!routine?.schedule) {
    if (listTasks().some((task) => task.id === id)) removeTask(id);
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

/** `routine` is null when it was deleted. A failure here does not undo the routine's own change. */
export function syncSchedule(routine: AgentRoutine | null, routineId: string): void {
  try {
    mirror(routine, TASK_PREFIX + routineId);
  } catch (error) {
    log.warn("could not update the routine's schedule:", error);
  }
}
