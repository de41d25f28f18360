// One sound file that the library knows.
import path from 'node:path';
import { isRecord } from '../../../../shared/basics/records.ts';
import { shortHash } from '../../../core/store/digest.ts';
import type { Features } from '../analysis/features.ts';

/** Who made a sound of the free catalogue, and under which licence. */
export interface SoundCredit {
  title: string;
  creator: string;
  license: string;
  licenseUrl: string | null;
  sourceUrl: string | null;
  /** What is shown where the sound is used. */
  line: string;
  needsCredit: boolean;
}

/** Never changed in place: a new one takes its place. */
export interface SoundEntry {
  id: string;
  path: string;
  name: string;
  /** The sound folder that it belongs to, or `CATALOG_ROOT`. */
  root: string;
  bytes: number;
  mtimeMs: number;
  /** In lower case. */
  words: readonly string[];
  ucs: string | null;
  description: string | null;
  taggedBpm: number | null;
  taggedKey: string | null;
  /** Null when it could not be measured. */
  features: Features | null;
  credit?: SoundCredit;
  /** Why it could not be measured. */
  error?: string;
}

export const CATALOG_ROOT = 'catalog';

/** The same for two spellings of a path, on every system. */
export function soundId(file: string): string {
  return shortHash(path.resolve(file).toLowerCase());
}

export function isSoundEntry(value: unknown): value is SoundEntry {
  if (!isRecord(value)) return false;
  const { id, path: file, name, root, words, features } = value;
  const isNamed = [id, file, name, root].every((text) => typeof text === 'string');
  return isNamed && Array.isArray(words) && (features === null || isRecord(features));
}
