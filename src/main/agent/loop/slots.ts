// The points at which other features take part in a run. Each list is in the order of its calls, and each place
// is filled from its feature's register.ts. See docs/agent/agent-loop.md.
import type { ToolCall } from '../../../shared/agent/action.ts';
import type { RunStep } from '../../../shared/agent/run.ts';
import { OrderedSlots, Slot } from '../../../shared/basics/slot.ts';
import type { Said } from '../../../shared/language/said.ts';
import type { RunOutcome } from '../reasoning/outcome/outcome.ts';
import type { ToolResult } from '../tools/tool.ts';
import type { RunSession } from './session.ts';

export type SetUpStep = (run: RunSession) => void | Promise<void>;

/** Before anything is known about the machine. */
export const earlySetUp = new OrderedSlots<
  | 'speechStats'
  | 'researchLedger'
  | 'terminals'
  | 'replication'
  | 'memory'
  | 'recipes'
  | 'codingLookup'
  | 'voiceNote',
  SetUpStep
>('earlySetUp', [
  'speechStats',
  'researchLedger',
  'terminals',
  'replication',
  'memory',
  'recipes',
  'codingLookup',
  'voiceNote',
]);

/** After the probes and the judge, and before the plan. These write into `run.briefing`. */
export const briefingSteps = new OrderedSlots<
  | 'skillHints'
  | 'codingHints'
  | 'officeHints'
  | 'memoryIntent'
  | 'replicationBrief'
  | 'codingRoute'
  | 'userSkills',
  SetUpStep
>('briefingSteps', [
  'skillHints',
  'codingHints',
  'officeHints',
  'memoryIntent',
  'replicationBrief',
  'codingRoute',
  'userSkills',
]);

/** Why a step is not run. */
export interface StepRefusal {
  code: string;
  /** For the model. */
  text: string;
  /** For the person. Without it the refusal is not listed among the run's steps. */
  error?: string;
  /** In place of the step's own description. */
  words?: Said;
  /** The rest of the batch still runs. */
  carryOn?: boolean;
}

export type StepGuard = (run: RunSession, step: ToolCall) => StepRefusal | null | Promise<StepRefusal | null>;

/** Keeps a run within its web searches. Asked before each step, and before the loop's own guards (steps/guards.ts). */
export const searchBudget = new Slot<StepGuard>('searchBudget');

/** Told the result of every step that ran. */
export const stepObservers = new OrderedSlots<
  'research' | 'replication' | 'ownSettings',
  (run: RunSession, step: ToolCall, result: ToolResult) => void
>('stepObservers', ['research', 'replication', 'ownSettings']);

/** Gives the text that sends a "done" back to the model, or null. It bounds itself with `allowance`. */
export type DoneCheck = (run: RunSession, answer: string) => string | null;

/** Asked between the loop's own checks (reply/send-backs.ts). */
export const doneChecks = new OrderedSlots<'codingClaim' | 'replication', DoneCheck>('doneChecks', [
  'codingClaim',
  'replication',
]);

export interface FinishedBatch {
  /** What the model asked for. */
  calls: readonly ToolCall[];
  /** What was run or refused of it. */
  steps: readonly RunStep[];
}

/** After each batch. A text that one gives is added to the observation; setting `run.handoff` ends the run. */
export const afterBatch = new OrderedSlots<
  'codingView' | 'handoff' | 'convergence' | 'knownFix',
  (run: RunSession, batch: FinishedBatch) => string | null | void
>('afterBatch', ['codingView', 'handoff', 'convergence', 'knownFix']);

/** As the run ends, also by a fault: nothing that it held may outlive it. Not waited for. */
export const releaseSteps = new OrderedSlots<'heldInput', (run: RunSession) => unknown>('releaseSteps', [
  'heldInput',
]);

/** Once the outcome and the final text are settled. */
export const finishSteps = new OrderedSlots<
  'replication' | 'howTo',
  (run: RunSession, outcome: RunOutcome, text: string) => void
>('finishSteps', ['replication', 'howTo']);
