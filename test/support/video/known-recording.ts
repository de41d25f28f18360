// Recordings that have been opened before, so that a test can edit them without a window.
import { existsSync, statSync, writeFileSync } from 'node:fs';
import { codeDescription } from '../../../src/main/studio/footage/describe/code-description.ts';
import {
  CACHE_VERSION,
  type FootageCache,
  packEnvelope,
  writeCache,
} from '../../../src/main/studio/footage/store/footage-cache.ts';
import { alignWords, type FootageSegment } from '../../../src/main/studio/footage/words/align-words.ts';

/** A segment of text for each pair of a start and an end in seconds. Each is loud, and the rest is quiet. */
export type Said = readonly (readonly [start: number, end: number, text: string])[];

/** `pauses` are quiet, too. */
export async function knownRecording(
  file: string,
  said: Said,
  seconds: number,
  pauses: readonly (readonly [start: number, end: number])[] = [],
): Promise<FootageCache> {
  if (!existsSync(file)) writeFileSync(file, `a video of ${seconds} s`);
  const { size: bytes, mtimeMs } = statSync(file);
  const segments: FootageSegment[] = said.map(([start, end, text]) => {
    return { start: start * 1000, end: end * 1000, text };
  });
  const isWithin = (hop: number) => (stretch: readonly [number, number, ...unknown[]]) =>
    hop >= stretch[0] * 100 && hop < stretch[1] * 100;
  const db = Array.from({ length: seconds * 100 }, (_, hop) =>
    said.some(isWithin(hop)) && !pauses.some(isWithin(hop)) ? -20 : -70,
  );
  const envelope = { hopMs: 10, db };
  const words = await alignWords(segments, envelope);
  const cache: FootageCache = {
    v: CACHE_VERSION,
    key: { bytes, mtimeMs },
    path: file,
    durationMs: seconds * 1000,
    width: 1920,
    height: 1080,
    fps: 29.97,
    hasAudio: said.length > 0,
    segments,
    words,
    envelope: packEnvelope(db),
    hopMs: 10,
    noises: [],
    code: codeDescription(segments, words, envelope, seconds * 1000),
    model: null,
    timings: { probeMs: 1, transcribeMs: 1 },
    createdAt: 1,
  };
  writeCache(cache);
  return cache;
}
