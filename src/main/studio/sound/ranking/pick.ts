// How a sound is shown among the results of a search.
import { minutesAndSeconds } from '../../../../shared/basics/time.ts';
import type { SoundKind } from '../analysis/features.ts';
import type { SoundEntry } from '../library/entry.ts';

export interface PickedSound extends Pick<
  SoundEntry,
  'id' | 'path' | 'name' | 'root' | 'ucs' | 'description' | 'credit'
> {
  /** 0 when it was not measured. */
  durationSec: number;
  kind: SoundKind;
  bpm: number;
  key: string | null;
  lufs: number;
}

export interface SoundPick {
  entry: PickedSound;
  score: number;
  why: string[];
  warn: string[];
  /** When the file starts, seen from the moment. */
  offsetMs: number;
  gainDb: number;
}

export function toPicked(entry: SoundEntry): PickedSound {
  const { id, path, name, root, ucs, description, credit, features, taggedBpm, taggedKey } = entry;
  const measuredKey = features?.key ? `${features.key} ${features.mode ?? ''}`.trim() : null;
  return {
    id,
    path,
    name,
    root,
    ucs,
    description,
    ...(credit && { credit }),
    durationSec: features?.durationSec ?? 0,
    kind: features?.kind ?? 'unknown',
    bpm: features?.bpm || taggedBpm || 0,
    key: measuredKey ?? taggedKey,
    lufs: features?.lufs ?? -70,
  };
}

/** "250 ms", "1.5 s" or "1:05". */
export function fmtSec(seconds: number): string {
  if (seconds < 1) return `${Math.round(seconds * 1000)} ms`;
  if (seconds < 60) return `${Math.round(seconds * 10) / 10} s`;
  return minutesAndSeconds(Math.round(seconds));
}
