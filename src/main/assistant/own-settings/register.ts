// The agent's tools for Dorvane itself, and how a request about Dorvane is recognised.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { promptSources } from '../../agent/loop/links.ts';
import { briefingSteps, stepObservers } from '../../agent/loop/slots.ts';
import { triageSlots } from '../../agent/reasoning/triage/slots.ts';
import { factSaved } from '../../agent/memory/slots.ts';
import { classifyAction } from '../../agent/safety/action-class.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { memoryImportIntent } from '../../personal/style/assistants/intent.ts';
import { ownPages } from '../agent-voice/slots.ts';
import { clearChanges, noteOtherDeed, recordChange } from './changes/undo-stack.ts';
import { dorvaneIntent } from './intents/dorvane-intent.ts';
import { memoryEditIntent } from './intents/memory-edit.ts';
import { pageAskedFor } from './intents/page-asked-for.ts';
import { takeBack } from './lists/facts.ts';
import { stateForTask } from './state.ts';
import { dorvaneToolSpecs } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerOwnSettings(): Unsubscribe {
  const undos = [
    clearChanges,
    registerTools(dorvaneToolSpecs),
    triageSlots.dorvaneIntent.fill((text) => dorvaneIntent(text)),
    ownPages.fill(pageAskedFor),
    promptSources.dorvaneState.fill(stateForTask),
    factSaved.fill((saved) =>
      recordChange(`Remembered: ${saved.text}.`, () => {
        takeBack(saved);
        return `Undone: ${saved.before ? `"${saved.before.text}" is remembered again` : `forgot "${saved.text}"`}.`;
      }),
    ),
    stepObservers.fill('ownSettings', (_run, step, { ok }) => {
      const isOwn = step.tool === 'memory.save' || dorvaneToolSpecs.some(({ name }) => name === step.tool);
      if (ok && !isOwn && classifyAction(step) !== 'read') noteOtherDeed();
    }),
    briefingSteps.fill('memoryIntent', ({ briefing, task }) => {
      if (task.quotes) return;
      briefing.importFrom = memoryImportIntent(task.task);
      briefing.memoryEdit = !briefing.importFrom && memoryEditIntent(task.task);
    }),
  ];
  return combinedUndo(undos);
}
