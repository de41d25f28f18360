// How an earlier run went, to put before the model when a similar request comes.
export interface Recipe {
  id: string;
  /** Absent for one that the service gave. */
  runId?: string;
  task: string;
  /** What was done, in order. A step that failed says so at its end. */
  steps: string[];
  /** It was proved done, and nobody stopped it. */
  ok: boolean;
  result: string;
  ms: number;
  /** ISO 8601. */
  at: string;
  /** How often a run was shown it. */
  uses: number;
  proved?: true;
  /** What the run had looked up. */
  howTo?: string;
  /** What got the run past its problems. */
  fixes?: RecipeFix[];
}

export interface RecipeFix {
  problem: string;
  fix: string;
  tool: string;
}
