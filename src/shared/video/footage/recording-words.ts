// A recording's words as their page shows them, where a click cuts them from its edit or brings them back.
import type { Sayable } from '../../language/said.ts';

export interface RecordingWord {
  /** Its number in the transcript. */
  i: number;
  w: string;
  isCut: boolean;
}

export interface RecordingWords {
  name: string;
  /** How long the edit plays. */
  seconds: number;
  /** As they were heard together. */
  lines: RecordingWord[][];
  canUndo: boolean;
  canRedo: boolean;
  /** While the edit is being saved. */
  saving?: { message: Sayable; progress: number };
  /** Why the last save failed. */
  error?: string;
  /** The file that was saved last. */
  savedName?: string;
}
