// A new edit of a recording: the whole of it, as it is.
import { randomBytes } from 'node:crypto';
import path from 'node:path';
import {
  type EDL,
  type EdlRange,
  FOOTAGE_EDL_VERSION,
  type FootageSource,
} from '../../../../shared/video/footage/edl.ts';
import { type NamedFormat, resolveFormat } from '../../../../shared/video/formats.ts';
import type { PresetId } from '../../../../shared/video/storyboard.ts';
import type { FootageCache } from './footage-cache.ts';

export const FIRST_SOURCE = 'v1';
/** A recording with more frames a second is edited at 60. */
const FAST_FPS = 45;

/** The first that a picture is narrower than, by its width for each pixel of height. */
const SHAPES: readonly (readonly [below: number, NamedFormat])[] = [
  [0.7, '9:16'],
  [0.9, '4:5'],
  [1.2, '1:1'],
];

export interface NewEdlOptions {
  fps?: number;
  format?: string;
  name?: string;
  preset?: PresetId;
}

export function newId(now = Date.now()): string {
  return `f${now.toString(36)}${randomBytes(3).toString('hex')}`;
}

function nativeFormat(width: number, height: number): NamedFormat {
  const ratio = width / Math.max(1, height);
  return SHAPES.find(([below]) => ratio < below)?.[1] ?? '16:9';
}

function sourceFromCache(
  { path: file, durationMs, width, height, fps, hasAudio, key }: FootageCache,
  id = FIRST_SOURCE,
): FootageSource {
  return { id, path: file, durationMs, width, height, fps, hasAudio, ...key };
}

export function wholeOf({ id, durationMs }: FootageSource): EdlRange {
  return { sourceId: id, inMs: 0, outMs: durationMs };
}

/** Not yet saved. */
export function newEdl(cache: FootageCache, options: NewEdlOptions = {}): EDL {
  const { fps = cache.fps > FAST_FPS ? 60 : 30, format, name, preset = 'glossy_grid' } = options;
  const output = resolveFormat(format ?? nativeFormat(cache.width, cache.height), fps);
  const source = sourceFromCache(cache);
  const now = Date.now();
  return {
    v: FOOTAGE_EDL_VERSION,
    id: newId(now),
    name: name ?? path.parse(cache.path).name,
    createdAt: now,
    updatedAt: now,
    sources: [source],
    ranges: [wholeOf(source)],
    cuts: [],
    reframe: { mode: 'fill', x: 0.5, y: 0.5 },
    output: { format: output.id, width: output.width, height: output.height, fps },
    captions: { enabled: false, lang: cache.code.lang, dir: cache.code.dir },
    overlays: [],
    audio: { gainDb: 0, crossfadeMs: 24, music: null, sfx: true },
    style: { preset, mode: 'dark', seed: null },
  };
}
