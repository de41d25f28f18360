// What the agent knows about the user, from one run to the next.
import { bestEffort } from '../../../shared/basics/attempt.ts';
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { memoryForExport } from '../../core/account/slots.ts';
import { runLearning } from '../loop/links.ts';
import { earlySetUp } from '../loop/slots.ts';
import { registerTools } from '../tools/registry.ts';
import { registerMemoryHandlers } from './handlers.ts';
import { exportItems } from './items/export.ts';
import { listItems } from './items/store.ts';
import { learnFromRun } from './learning/learn-from-run.ts';
import { recallForTask } from './service/recall.ts';
import { moveOlderFacts, prepareMemory } from './start-up/prepare.ts';
import { onMemoryChanged } from './sections/files.ts';
import { memoryTools } from './tools.ts';

/** What is forgotten leaves memory.json too. Whoever reads the items does the same, so this can wait for a moment. */
function bringItemsInLine(): Unsubscribe {
  let soon: NodeJS.Immediate | undefined;
  function bring(): void {
    soon = undefined;
    bestEffort(listItems);
  }
  return combinedUndo([onMemoryChanged(() => (soon ??= setImmediate(bring))), () => clearImmediate(soon)]);
}

/** Gives its own undo, for a process that outlives the program. */
export function registerMemory(): Unsubscribe {
  registerMemoryHandlers();
  const undos = [
    bringItemsInLine(),
    registerTools(memoryTools),
    memoryForExport.fill(exportItems),
    runLearning.fill(learnFromRun),
    earlySetUp.fill('memory', ({ briefing, settings, task }) => {
      briefing.memory = recallForTask(task.about, settings.memoryBudgetTokens, briefing.forceStyle, task.id);
    }),
  ];
  return combinedUndo(undos);
}

/** Before the handlers, so that nobody sees a memory that is half moved. The second step copies on what the first adds. */
export function startMemory(): void {
  moveOlderFacts();
  prepareMemory();
}
