// What the fix chip shows.
import type { Sayable } from '../language/said.ts';

export interface FixProgress {
  done: number;
  total: number;
}

export interface FixState {
  /** "idle" is the offer. */
  phase: 'idle' | 'working' | 'done' | 'unchanged' | 'error';
  /** The length of the trimmed selection. */
  chars?: number;
  /** Pieces of a long selection. */
  progress?: FixProgress;
  message?: Sayable;
}
