// One indexed track, and its form in the index file.
import path from 'node:path';
import {
  asCount,
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
} from '../../../../shared/basics/records.ts';
import { namedTexts } from '../match.ts';
import type { Landmarks } from './fingerprint.ts';
import { compact, type HashIndex, indexHashes } from './hash-index.ts';

export interface FileFacts {
  file: string;
  size: number;
  mtimeMs: number;
}

export interface LibraryEntry extends FileFacts {
  title: string;
  artist?: string;
  /** How many hashes there are in all. */
  total: number;
  index: HashIndex;
  lastFrame: number;
  /** The packed melody. Missing in an entry from before melodies were kept. */
  tune?: string;
}

/** "03. ", and the "03 " and "1-03 " of music stores. "99 Problems" has none. */
const TRACK_NUMBER = /^(?:\d-\d\d(?=\s)|\d{1,3}\s*[-._)]|0\d(?=\s))\s*/;
const ARTIST_AND_TITLE = /^(.{2,60}?)\s+[-–—]\s+(.{2,})$/;

/** "01 - Some Artist - Some Title.mp3" names both. */
export function nameFrom(file: string): { title: string; artist?: string } {
  const whole = path.parse(file).name.trim();
  const name = whole.replace(TRACK_NUMBER, '').trim();
  const [, artist, title] = ARTIST_AND_TITLE.exec(name) ?? [];
  return title ? { title: title.trim(), ...namedTexts({ artist }) } : { title: name || whole };
}

const last = (frames: Iterable<number>) => {
  let latest = 0;
  for (const frame of frames) latest = Math.max(latest, frame);
  return latest;
};

export function newEntry(facts: FileFacts, landmarks: Landmarks, tune: string): LibraryEntry {
  return {
    ...facts,
    ...nameFrom(facts.file),
    total: landmarks.hashes.length,
    index: indexHashes(landmarks),
    lastFrame: last(landmarks.frames),
    tune,
  };
}

/** Each hash, how often it occurs, and then the frames at which it does. */
function pack({ hashes, counts, frames }: HashIndex): number[] {
  const packed: number[] = [];
  let next = 0;
  for (const [place, hash] of hashes.entries()) {
    const count = counts[place] ?? 0;
    packed.push(hash, count);
    for (const end = next + count; next < end; next++) packed.push(frames[next] ?? 0);
  }
  return packed;
}

/** A track has hundreds of thousands of numbers, so each array is made once and then cut to what it holds. */
function unpack(packed: readonly unknown[]): HashIndex {
  const hashes = new Int32Array(packed.length);
  const counts = new Uint32Array(packed.length);
  const frames = new Uint32Array(packed.length);
  let distinct = 0;
  let total = 0;
  for (let at = 0; at < packed.length; distinct++) {
    const begin = at + 2;
    const end = Math.min(packed.length, begin + asCount(packed[at + 1]));
    hashes[distinct] = asNumber(packed[at]);
    counts[distinct] = Math.max(0, end - begin);
    for (at = begin; at < end; at++) frames[total++] = asNumber(packed[at]);
  }
  return {
    hashes: hashes.slice(0, distinct),
    counts: compact(counts.subarray(0, distinct)),
    frames: compact(frames.subarray(0, total)),
  };
}

export function entryToJson({
  file,
  title,
  artist,
  size,
  mtimeMs,
  total,
  index,
  tune,
}: LibraryEntry): string {
  return JSON.stringify({ file, title, artist, size, mtimeMs, total, packed: pack(index), tune });
}

/** Throws for what is no entry. */
export function entryFromJson(json: string): LibraryEntry {
  const { file, title, artist, size, mtimeMs, total, packed, tune } = asRecord(JSON.parse(json));
  if (!asString(file) || !Array.isArray(packed)) throw new Error('an entry of the music index is not whole');
  const index = unpack(asList(packed));
  return {
    file: asString(file),
    title: asString(title),
    ...namedTexts({ artist: asString(artist) }),
    size: asNumber(size),
    // An unusable time makes the file be read again.
    mtimeMs: isFiniteNumber(mtimeMs) ? mtimeMs : -1,
    total: asNumber(total),
    index,
    lastFrame: last(index.frames),
    ...(typeof tune === 'string' && { tune }),
  };
}
