// What was learned about a recording, kept beside it so that it is listened to only once.
import { createHash } from 'node:crypto';
import path from 'node:path';
import { isFiniteNumber, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { statOrNull, textOf } from '../../../core/store/file-facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { CodeDescription } from '../describe/code-description.ts';
import type { ModelDescription } from '../describe/model-description.ts';
import type { FootageSegment, FootageWord } from '../words/align-words.ts';
import type { Envelope } from '../words/envelope.ts';
import { type Span, withoutNoises } from '../words/noises.ts';

export const CACHE_VERSION = 1;
/** Some file systems keep times less exactly than others. */
const TIME_TOLERANCE_MS = 2;

export interface FootageCache {
  v: typeof CACHE_VERSION;
  /** The file as it was when it was read. */
  key: { bytes: number; mtimeMs: number };
  path: string;
  durationMs: number;
  width: number;
  height: number;
  fps: number;
  hasAudio: boolean;
  segments: FootageSegment[];
  words: FootageWord[];
  /** A signed byte of decibels for each hop, in base64. */
  envelope: string;
  hopMs: number;
  /** Where something loud is heard that is no voice. Absent in older ones. */
  noises?: Span[];
  code: CodeDescription;
  model: ModelDescription | null;
  timings: { probeMs: number; transcribeMs: number };
  /** How its words were timed. Absent in older ones. */
  timing?: number;
  createdAt: number;
}

/** What incognito has learned, by the recording's path. */
const privateCaches = new Map<string, FootageCache>();

export function footageRoot(): string {
  return dataPath('footage');
}

const besideVideo = (file: string) => `${file}.dorvane.json`;

/** For a recording whose folder cannot be written. */
function inDataFolder(file: string): string {
  const digest = createHash('sha1').update(file.toLowerCase()).digest('hex');
  return path.join(footageRoot(), 'cache', `${digest.slice(0, 16)}.json`);
}

/** A recording may come with a cache that somebody else has written. */
function isCache(value: unknown): value is FootageCache {
  if (!isRecord(value) || value.v !== CACHE_VERSION || !isRecord(value.key) || !isRecord(value.code))
    return false;
  const { durationMs, width, height, fps, hopMs, segments, words, envelope, code } = value;
  return (
    [durationMs, width, height, fps, hopMs].every(isFiniteNumber) &&
    Array.isArray(segments) &&
    Array.isArray(words) &&
    typeof envelope === 'string' &&
    Array.isArray(code.chapters) &&
    Array.isArray(code.moments)
  );
}

/** Null when there is none of the file as it is now. */
export function readCache(file: string): FootageCache | null {
  const full = path.resolve(file);
  const facts = statOrNull(full);
  if (!facts) return null;
  const candidates = [
    () => privateCaches.get(full),
    ...[besideVideo(full), inDataFolder(full)].map((kept) => () => parseJson(textOf(kept))),
  ];
  for (const candidate of candidates) {
    const cache = candidate();
    if (!isCache(cache) || cache.key.bytes !== facts.size) continue;
    // A cache that was copied with its recording still names the old place.
    if (Math.abs(cache.key.mtimeMs - facts.mtimeMs) < TIME_TOLERANCE_MS) return { ...cache, path: full };
  }
  return null;
}

/** In incognito it stays in memory. */
export function writeCache(cache: FootageCache): void {
  if (isIncognito() || privateCaches.has(cache.path)) {
    privateCaches.set(cache.path, cache);
    return;
  }
  const json = JSON.stringify(cache);
  try {
    writeFileAtomic(besideVideo(cache.path), json);
  } catch {
    writeFileAtomic(inDataFolder(cache.path), json);
  }
}

export function packEnvelope(db: ArrayLike<number>): string {
  const bytes = new Int8Array(db.length);
  for (let hop = 0; hop < db.length; hop++)
    bytes[hop] = Math.max(-128, Math.min(127, Math.round(db[hop] ?? 0)));
  return Buffer.from(bytes.buffer).toString('base64');
}

export function envelopeOf({ envelope, hopMs }: Pick<FootageCache, 'envelope' | 'hopMs'>): Envelope {
  return { hopMs, db: Int8Array.from(new Int8Array(Buffer.from(envelope, 'base64'))) };
}

/** How loud the voices in it are. */
export function voicesOf(cache: Pick<FootageCache, 'envelope' | 'hopMs' | 'noises' | 'segments'>): Envelope {
  return withoutNoises(envelopeOf(cache), cache.noises ?? [], cache.segments);
}

/** In a longer pause, something may be shown that is heard. */
const LONGEST_PAUSE_MS = 4000;

/** How loud it is, for finding its pauses: a cough in one belongs to it. */
export function pausesOf(
  cache: Pick<FootageCache, 'envelope' | 'hopMs' | 'noises' | 'words' | 'durationMs'>,
): Envelope {
  const { words, noises = [], durationMs } = cache;
  let next = 0;
  const inPauses = noises.flatMap(([start, end]): Span[] => {
    while ((words[next]?.s ?? Infinity) <= (start + end) / 2) next++;
    const [from, to] = [words[next - 1]?.e ?? 0, words[next]?.s ?? durationMs];
    const own: Span = [Math.max(from, start), Math.min(to, end)];
    return own[0] < own[1] && to - from <= LONGEST_PAUSE_MS ? [own] : [];
  });
  return withoutNoises(envelopeOf(cache), inPauses, []);
}

export function forgetPrivateCaches(): void {
  privateCaches.clear();
}
