// What the loop needs of a long task: a run that keeps a ledger and has larger limits.
import type { ProofLevel, TodoItem } from '../../../shared/agent/run.ts';
import type { LimitOptions } from '../reasoning/limits/limits.ts';

/** A step as the ledger takes it. */
export interface StepFact {
  /** Counted from 1. */
  index: number;
  tool: string;
  summary: string;
  ok: boolean;
  proof?: ProofLevel;
  /** The evidence that was recorded at this step. */
  evidence?: string;
}

export interface LongOutcome {
  ok: boolean;
  ended: 'stopped' | 'limit' | 'done' | 'error';
}

/** The run, as its ledger sees it. */
export interface LongRunSource {
  task: { id: string; task: string; signal: AbortSignal };
  steps(): readonly StepFact[];
  todo(): readonly TodoItem[];
}

/** A run's hold on its ledger. */
export interface LongRun {
  readonly ledger: { id: string };
  openingNote(): string;
  limits(budget: number): LimitOptions;
  /** A text for the model, if there is one. `turn` is counted from 0. */
  afterTurn(turn: number, todo: readonly TodoItem[], steps: readonly StepFact[]): string | null;
  /** Brings the ledger up to date, and gives the text that sends a "done" back, if one is called for. */
  doneGate(todo: readonly TodoItem[], steps: readonly StepFact[]): string | null;
  persist(): void;
  progress(): { done: number; verified: number };
  report(outcome: LongOutcome): string;
  interrupt(): void;
}

/** A run that has one may go long, at its start or later. */
export interface LongSetup {
  /** The run carries on a ledger that exists. */
  carried: boolean;
  shouldGoLong(todoItems: number): boolean;
  startLongRun(source: LongRunSource): LongRun;
}
