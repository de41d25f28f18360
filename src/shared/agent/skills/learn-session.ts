// What the pages see of a session in which the user shows a job.
import type { OkResult } from '../../basics/errors.ts';
import type { Sayable } from '../../language/said.ts';

export interface LearnState {
  running: boolean;
  paused: boolean;
  /** A stopped session, or the procedures that came of it, wait for the user. */
  reviewing: boolean;
  /** In ms since the epoch. */
  startedAt: number | null;
  /** Without the pauses. */
  elapsedMs: number;
  /** How many stretches of one window there have been. */
  stretches: number;
  /** The microphone and the computer's own sound are being written down. */
  listening: boolean;
}

export const LEARN_AT_REST: LearnState = {
  running: false,
  paused: false,
  reviewing: false,
  startedAt: null,
  elapsedMs: 0,
  stretches: 0,
  listening: false,
};

/** A procedure that the service wrote from a session. */
export interface ProcedureDraft {
  title: string;
  when: string;
  applies: string[];
  body: string;
}

export const EVIDENCE_LISTS = ['timeline', 'narration', 'activity', 'screenshots'] as const;
export type EvidenceList = (typeof EVIDENCE_LISTS)[number];

/** The positions, in each list, of what the user took out. */
export type EvidenceExclusions = Partial<Record<EvidenceList, number[]>>;

export interface SentReview extends OkResult<Sayable> {
  skills?: ProcedureDraft[];
}

export interface SavedProcedure extends OkResult<Sayable> {
  skillId?: string;
}
