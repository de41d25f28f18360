// Long tasks: runs that keep a ledger and can be split. See docs/work/long-tasks-and-routines.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { longTasksLink } from '../../agent/runs/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { interruptLong, longSetupFor, startSubJob } from './host.ts';
import { withoutReport } from './ledger/report.ts';
import { subJobStarter, workToolSpecs } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerLongTasks(): Unsubscribe {
  const undos = [
    registerTools(workToolSpecs),
    longTasksLink.fill({ longSetupFor, interruptLong, withoutReport }),
    subJobStarter.fill(startSubJob),
  ];
  return combinedUndo(undos);
}
