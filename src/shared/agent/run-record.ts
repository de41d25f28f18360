// What is left of a run once it has ended.
import type { Sayable } from '../language/said.ts';
import type { RunRow } from './run-row.ts';

export type RunOutcomeStatus =
  | 'done'
  | 'partly'
  | 'unfinished'
  | 'limit'
  | 'stopped'
  | 'asked'
  | 'handed-off';

/** How it is recorded that the person said no to what was to be done. */
export const REFUSED = { outcome: 'stopped', outcomeLabel: 'You said no' } as const;

/** How it is recorded that a run says it did what nothing shows. Nothing is counted for it. */
export const ONLY_CLAIMED = { outcome: 'partly', outcomeLabel: 'Answered' } as const;

/** With its steps and usage still in it. */
export interface RunRecord extends Omit<RunRow, 'startedBy' | 'conversation' | 'savedMs'> {
  outcome: RunOutcomeStatus;
  outcomeLabel: string;
  /** Why the language model could not be asked, in a sentence for the user, when it ended for that. */
  modelAway?: Sayable;
  /** The skills that the model service pinned for the run. */
  skillPin?: string;
  /** How often the run was found to be getting nowhere. */
  loopHits?: number;
  /** It did more than look something up. */
  changed?: true;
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
