// Routines: instructions that the agent carries out on a schedule. See docs/work/long-tasks-and-routines.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { afterRun, routinesLink } from '../../agent/runs/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { finishRoutineRun } from './after-run.ts';
import { registerRoutineHandlers } from './handlers.ts';
import { asksAboutScreen, looksScheduled } from './spoken/cues.ts';
import { interpretTask } from './spoken/interpret.ts';
import { askToSave, asksToSave, takeAnswer } from './spoken/save-question.ts';
import { scheduleToolSpecs } from './tools.ts';

export { startScheduler, stopScheduler } from './scheduler.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerRoutines(): Unsubscribe {
  const undos = [
    ...registerRoutineHandlers(),
    registerTools(scheduleToolSpecs),
    afterRun.fill('routine', finishRoutineRun),
    routinesLink.fill({
      looksScheduled,
      asksAboutScreen,
      interpretTask,
      onSaved: askToSave,
      asksToSave,
      takeAnswer,
    }),
  ];
  return combinedUndo(undos);
}
