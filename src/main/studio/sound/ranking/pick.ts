// How a sound is shown among the results of a search.
import { minutesAndSeconds } from '../../../../shared/basics/time.ts';
import type { SoundEntry } from '../library/entry.ts';

export interface SoundPick {
  entry: SoundEntry;
  score: number;
  why: string[];
  warn: string[];
  /** When the file starts, seen from the moment. */
  offsetMs: number;
  gainDb: number;
}

/** "250 ms", "1.5 s" or "1:05". */
export function fmtSec(seconds: number): string {
  if (seconds < 1) return `${Math.round(seconds * 1000)} ms`;
  if (seconds < 60) return `${Math.round(seconds * 10) / 10} s`;
  return minutesAndSeconds(Math.round(seconds));
}
