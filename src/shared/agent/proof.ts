// The kinds of proof that can settle a completion condition, and the phases of the work they fall in.

export const PROOF_KINDS = ['file', 'attached', 'sent', 'playing', 'doc', 'text', 'value'] as const;
export type ProofKind = (typeof PROOF_KINDS)[number];

export interface CriterionProof {
  kind: ProofKind;
  /** The text that the evidence must carry; for the kinds "text" and "value". */
  needle?: string;
}

/** In the order of the work. */
export const GOAL_PHASES = ['DISCOVER', 'ACQUIRE', 'PREPARE', 'EXECUTE', 'VERIFY'] as const;
export type GoalPhase = (typeof GOAL_PHASES)[number];

/** What a tool, or a server's answer, reports of its own effect. */
export interface ReadBack {
  claim: string;
  detail?: string;
  proves?: ProofKind | null;
  /** Of a file: its name. */
  needle?: string;
  /** The program sees to it from here on, and it is not there yet. */
  isUnderWay?: boolean;
}
