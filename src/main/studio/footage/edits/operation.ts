// What every change to an edit gives, and how lengths are written in its sentence.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { EDL, EdlOverlay } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';

export interface Edited {
  edl: EDL;
  /** One sentence without a full stop. */
  did: string;
  /** What was asked for cannot be done, and the sentence says why. */
  isMissing?: true;
}

export function playedMs(edl: EDL): number {
  return sum(playedPieces(edl).map(({ inMs, outMs }) => outMs - inMs));
}

/** Where the last so many milliseconds begin that are played, in the recording; all of a shorter edit. */
export function lastStretch(edl: EDL, ms: number): Pick<EdlOverlay, 'sourceId' | 'atMs' | 'durMs'> | null {
  let left = ms;
  const pieces = playedPieces(edl);
  for (const { sourceId, inMs, outMs } of pieces.toReversed()) {
    if (left <= outMs - inMs) return { sourceId, atMs: outMs - left, durMs: ms };
    left -= outMs - inMs;
  }
  const [first] = pieces;
  return first ? { sourceId: first.sourceId, atMs: first.inMs, durMs: ms - left } : null;
}

/** "12s", "4.5s" */
export function inSeconds(ms: number): string {
  const seconds = ms / 1000;
  return `${seconds >= 10 ? Math.round(seconds) : seconds.toFixed(1)}s`;
}
