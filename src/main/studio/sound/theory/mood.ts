// What music theory says of a mood, a cutting rhythm and two keys.
import { isOneOf } from '../../../../shared/basics/records.ts';
import { type Mode, NOTE_NAMES } from './notes.ts';

type Range = readonly [lowest: number, highest: number];

export interface MusicalTargets {
  bpm: Range;
  mode: Mode | null;
  /** The brightness. */
  centroidHz: Range;
  /** Per second. */
  onsetRate: Range;
}

/** `valence` from -1, dark, to 1, bright; `arousal` from 0, calm, to 1, driving. */
export function musicTargets(valence: number, arousal: number): MusicalTargets {
  const slowest = Math.round(60 + 70 * arousal);
  const centre = 1200 + 900 * (valence + 1) + 600 * arousal;
  return {
    bpm: [slowest, slowest + 35],
    mode: valence > 0.25 ? 'major' : valence < -0.25 ? 'minor' : null,
    centroidHz: [Math.round(0.6 * centre), Math.round(1.5 * centre)],
    onsetRate: [0.5 + 2 * arousal, 2 + 6 * arousal],
  };
}

/** How well cuts at this interval fall on the beat, from 0 to 1. */
export function paceFit(bpm: number | null, intervalSec: number | null): number {
  if (!bpm || !intervalSec || intervalSec < 0) return 0.5;
  const fits = [1, 2, 4, 8].map((beats) => {
    const ratio = intervalSec / ((beats * 60) / bpm);
    return Math.max(0, 1 - 3 * Math.abs(Math.log2(ratio)));
  });
  return Math.max(...fits);
}

/** A minor key shares its notes with the major one three semitones up. */
function majorPitch(key: string | null, mode: string | null): number | null {
  if (!isOneOf(key, NOTE_NAMES)) return null;
  return NOTE_NAMES.indexOf(key) + (mode === 'minor' ? 3 : 0);
}

/** Null when it cannot be told. */
export function keysCompatible(
  key: string | null,
  mode: string | null,
  otherKey: string | null,
  otherMode: string | null,
): boolean | null {
  const first = majorPitch(key, mode);
  const second = majorPitch(otherKey, otherMode);
  if (first === null || second === null) return null;
  return [0, 5, 7].includes((second - first + 24) % 12);
}
