// What every change to an edit gives, and how lengths are written in its sentence.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';

export interface Edited {
  edl: EDL;
  /** One sentence without a full stop. */
  did: string;
}

export function playedMs(edl: EDL): number {
  return sum(playedPieces(edl).map(({ inMs, outMs }) => outMs - inMs));
}

/** "12s", "4.5s" */
export function inSeconds(ms: number): string {
  const seconds = ms / 1000;
  return `${seconds >= 10 ? Math.round(seconds) : seconds.toFixed(1)}s`;
}
