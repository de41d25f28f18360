// Looking things up: for the agent, with its tools, and for each run.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { researchLink } from '../../agent/loop/links.ts';
import {
  afterBatch,
  briefingSteps,
  doneChecks,
  earlySetUp,
  finishSteps,
  searchBudget,
  stepObservers,
} from '../../agent/loop/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import {
  askWhetherEnough,
  checkReplication,
  findingsOf,
  noteFindings,
  noteSource,
  reportReplication,
  withinSearchBudget,
} from './run/during-run.ts';
import { briefReplication, recogniseReplication } from './run/first-look.ts';
import { researchOf } from './run/state.ts';
import { aiModeSearch, resetAiMode } from './search/ai-mode-search.ts';
import { investigateToolSpecs, webSearchTool } from './tools.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerResearch(): Unsubscribe {
  const undos = [
    resetAiMode,
    searchBudget.fill(withinSearchBudget),
    registerTools([webSearchTool, ...investigateToolSpecs]),
    researchLink.fill({ aiModeSearch, foundSoFar: findingsOf }),
    earlySetUp.fill('researchLedger', (run) => void researchOf(run)),
    earlySetUp.fill('replication', recogniseReplication),
    briefingSteps.fill('replicationBrief', briefReplication),
    stepObservers.fill('research', noteFindings),
    stepObservers.fill('replication', noteSource),
    afterBatch.fill('convergence', askWhetherEnough),
    doneChecks.fill('replication', checkReplication),
    finishSteps.fill('replication', reportReplication),
  ];
  return combinedUndo(undos);
}
