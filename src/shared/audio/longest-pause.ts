// Finds where to part two pieces: of a phrase that is cut off, a recogniser would make up the end.
import { rmsOf } from './levels.ts';
import { SECOND_MS } from '../basics/time.ts';
import { LOCAL_SAMPLE_RATE } from '../transcription/local-models.ts';

const PER_MS = LOCAL_SAMPLE_RATE / SECOND_MS;
/** The shortest gap between two words. */
const QUIET_MS = 60;
const STEP_MS = 10;
/** A pause is not equally quiet all along. */
const PAUSE_LOUDNESS = 2;
/** Nobody hears the differences below. */
const INAUDIBLE = 0.0005;

export interface Pause {
  /** In samples. */
  middle: number;
  /** Something louder comes after it. */
  isOver: boolean;
}

/** Among the last so many milliseconds. Between sentences a recogniser has nothing to make up. */
export function longestPause(samples: Float32Array, searchMs: number): Pause {
  const length = QUIET_MS * PER_MS;
  const step = STEP_MS * PER_MS;
  const begin = Math.max(0, samples.length - searchMs * PER_MS);
  const levels: number[] = [];
  for (let at = begin; at + length <= samples.length; at += step)
    levels.push(rmsOf(samples.subarray(at, at + length)));
  const quiet = Math.max(INAUDIBLE, Math.min(...levels) * PAUSE_LOUDNESS);
  let longest = { first: 0, count: 0 };
  let first = 0;
  for (const [at, level] of levels.entries()) {
    if (level > quiet) first = at + 1;
    else if (at + 1 - first > longest.count) longest = { first, count: at + 1 - first };
  }
  const end = longest.first + longest.count;
  if (end === 0) return { middle: samples.length, isOver: false };
  const middle = begin + ((longest.first + end - 1) * step + length) / 2;
  return { middle: Math.round(middle), isOver: end < levels.length };
}
