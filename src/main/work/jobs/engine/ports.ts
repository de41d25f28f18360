// What the engine is given. It never reaches the agent, the model, the triggers or the pages by itself.
import type { CriterionProof, GoalPhase } from '../../../../shared/agent/proof.ts';
import type { RunOutcomeStatus } from '../../../../shared/agent/run-record.ts';
import type { Trigger } from '../../../../shared/jobs/trigger.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import type { EventPayload, EventType } from '../../../../shared/telemetry/event-schema.ts';
import type { CriterionOrigin } from '../../../agent/reasoning/goal/goal.ts';
import type { Briefing } from '../folder/briefing.ts';
import type { JobStore } from '../folder/store.ts';
import type { Replan } from '../planning/plan.ts';
import type { Action } from '../record/actions.ts';
import type { Evidence, JobRecord, Milestone } from '../record/model.ts';

export interface GateAnswer {
  approved: boolean;
  /** For the run. Empty for a plain yes or no. */
  note: string;
}

/** Everything that a milestone's run would ask the person to confirm goes through here. */
export interface ActionGate {
  request(action: Action): Promise<GateAnswer>;
  /** For what is no send, post or delete, such as using the screen: it is not counted, and may be asked again. */
  permit(action: Action): Promise<GateAnswer>;
  /** The outcome of the step that followed an approval; null when nobody knows whether it did its work. */
  settled(outcome: { ok: boolean; ref: string } | null): void;
}

export interface MilestoneRequest {
  jobId: string;
  milestoneId: string;
  runId: string;
  briefing: Briefing;
  label: string;
  /** The milestone in its own words, without its briefing. */
  about: string;
  criteria: { text: string; proof: CriterionProof | null; phase: GoalPhase; origin: CriterionOrigin }[];
  gate: ActionGate;
}

export interface MilestoneResult {
  /** A run really began. */
  started: boolean;
  outcome: RunOutcomeStatus;
  ok: boolean;
  result: string;
  evidence: Evidence[];
  artifacts: string[];
  costUsd: number;
  ms: number;
  error: string;
  /** Why the language model could not be asked, in a sentence for the user, when the run ended for that. */
  modelAway?: Sayable;
}

export interface EnginePorts {
  store: JobStore;
  runMilestone(request: MilestoneRequest): Promise<MilestoneResult>;
  replan(record: JobRecord, milestone: Milestone, whatWentWrong: string): Promise<Replan | null>;
  now(): number;
  newId?(): string;
  watch?(owner: string, trigger: Trigger): void;
  unwatch?(owner: string): void;
  notify?(record: JobRecord, text: Sayable, about?: 'approval'): void;
  emit?<Type extends EventType>(name: Type, fields: EventPayload<Type>): void;
  /** After every save. */
  changed?(record: JobRecord): void;
  cancelRun?(runId: string): void;
  criteriaFor?(text: string): { text: string; proof: CriterionProof | null }[];
  proofFor?(text: string): CriterionProof | null;
  learnWait?(key: string, ms: number): void;
}

export function notStarted(error: string, outcome: RunOutcomeStatus = 'unfinished'): MilestoneResult {
  return {
    started: false,
    outcome,
    ok: false,
    result: '',
    evidence: [],
    artifacts: [],
    costUsd: 0,
    ms: 0,
    error,
  };
}
