// What is left of a run once it has ended.
import type { RunStep, RunUsage } from './run.ts';

export type RunOutcomeStatus =
  | 'done'
  | 'partly'
  | 'unfinished'
  | 'limit'
  | 'stopped'
  | 'asked'
  | 'handed-off';

export interface RunRecord {
  id: string;
  /** The routine that the run belonged to. */
  taskId: string | null;
  task: string;
  /** ISO 8601. */
  startedAt: string;
  ms: number;
  ok: boolean;
  result: string;
  steps: RunStep[];
  usage: RunUsage;
  outcome: RunOutcomeStatus;
  outcomeLabel: string;
  /** The skills that the model service pinned for the run. */
  skillPin?: string;
  /** How often the run was found to be getting nowhere. */
  loopHits?: number;
}

/** An interrupted run, as it is offered for resuming. */
export interface ResumableRun {
  id: string;
  label: string;
}

/** How many interrupted runs the card offers. */
export const OFFERED_AT_START = 3;

/** The recording of a spoken request. */
export interface VoiceNote {
  mime: string;
  /** In Base64. */
  data: string;
}
