// Which sounds are most like another.
import { roundTo, sum } from '../../../../shared/basics/numbers.ts';
import { BAND_NAMES, type Features } from '../analysis/features.ts';
import type { SoundEntry } from '../library/entry.ts';
import { bestPicks } from '../ranking/best-picks.ts';
import { type SoundPick } from '../ranking/pick.ts';
import { keysCompatible } from '../theory/mood.ts';

const octave = (value: number) => Math.log2(Math.max(1, value));

/** Double and half the tempo count as near. */
function tempoDistance(first: number, second: number): number {
  if (first <= 0 || second <= 0) return 0;
  const octaves = Math.log2(first / second);
  return 3 * Math.min(...[octaves, octaves - 1, octaves + 1].map(Math.abs));
}

/** 0 for the same measurements, and more the less alike two sounds are. */
export function distance(reference: Features, other: Features): number {
  const apart = (name: 'attackMs' | 'tailMs') =>
    Math.abs(octave(reference[name] + 1) - octave(other[name] + 1));
  const length = ({ durationSec }: Features) => Math.max(0.05, durationSec);
  const bands = BAND_NAMES.map((band) =>
    Math.abs(Math.max(-40, reference.bands[band]) - Math.max(-40, other.bands[band])),
  );
  return (
    0.6 * apart('attackMs') +
    0.5 * apart('tailMs') +
    Math.abs(octave(reference.centroidHz) - octave(other.centroidHz)) +
    0.5 * Math.abs(Math.log2(length(reference) / length(other))) +
    (0.25 * sum(bands)) / 10 +
    (reference.kind === other.kind ? 0 : 0.8) +
    tempoDistance(reference.bpm, other.bpm)
  );
}

function reasonsFor(reference: Features, other: Features, fits: boolean | null): string[] {
  const apart = (name: 'centroidHz' | 'attackMs' | 'tailMs' | 'bpm') =>
    Math.abs(reference[name] - other[name]);
  const reasons: readonly (readonly [applies: boolean, why: string])[] = [
    [apart('centroidHz') < Math.max(1, reference.centroidHz / 4), 'same brightness'],
    [apart('attackMs') < 15, 'same attack'],
    [apart('tailMs') < Math.max(80, 0.3 * reference.tailMs), 'similar tail'],
    [reference.bpm > 0 && other.bpm > 0 && apart('bpm') < 2, `same tempo (${Math.round(other.bpm)} BPM)`],
    [fits === true, `${other.key} ${other.mode} is compatible`],
  ];
  return reasons.filter(([applies]) => applies).map(([, why]) => why);
}

export interface SimilarOptions {
  /** The reference's own file. */
  excludePath?: string;
  limit?: number;
  /** Drops sounds in clashing keys. */
  sameKey?: boolean;
}

export async function similarTo(
  reference: Features,
  entries: readonly SoundEntry[],
  { excludePath = '', limit = 8, sameKey = false }: SimilarOptions = {},
): Promise<SoundPick[]> {
  const excluded = excludePath.toLowerCase();
  return bestPicks(entries, limit, (entry): SoundPick | null => {
    const { features, path } = entry;
    if (!features || path.toLowerCase() === excluded) return null;
    const fits = keysCompatible(reference.key, reference.mode, features.key, features.mode);
    if (sameKey && fits === false) return null;
    const score = roundTo(1 / (1 + distance(reference, features)), 3);
    const why = reasonsFor(reference, features, fits);
    return { entry, score, why, warn: [], offsetMs: 0, gainDb: 0 };
  });
}
