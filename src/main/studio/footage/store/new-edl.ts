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
/** By which two shapes may differ and still be called the same. */
const SAME_SHAPE = 0.02;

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

function sourceFromCache(cache: FootageCache, id = FIRST_SOURCE): FootageSource {
  const { path: file, durationMs, width, height, fps, hasAudio, key } = cache;
  return { id, path: file, durationMs, width, height, fps, hasAudio, ...key };
}

const isSameShape = (one: number, other: number) => Math.abs(one / other - 1) < SAME_SHAPE;

/** Whether the video has the shape of its first recording. */
export function keepsShape({ sources: [source], output }: Pick<EDL, 'sources' | 'output'>): boolean {
  return !!source && isSameShape(output.width / output.height, source.width / source.height);
}

/** The recording's own size, unless it is larger than what is usual for its shape. */
export function ownSize(
  { width, height }: Pick<FootageSource, 'width' | 'height'>,
  fps: number,
): EDL['output'] {
  const usual = resolveFormat(nativeFormat(width, height), fps);
  const scale = Math.min(1, Math.max(usual.width, usual.height) / Math.max(width, height));
  const own = resolveFormat(`${Math.round(width * scale)}x${Math.round(height * scale)}`, fps);
  return {
    format: isSameShape(own.aspect, usual.aspect) ? usual.id : own.id,
    width: own.width,
    height: own.height,
    fps,
  };
}

export function wholeOf({ id, durationMs }: FootageSource): EdlRange {
  return { sourceId: id, inMs: 0, outMs: durationMs };
}

/** Not yet saved. */
export function newEdl(cache: FootageCache, options: NewEdlOptions = {}): EDL {
  const { fps = cache.fps > FAST_FPS ? 60 : 30, format, name, preset = 'glossy_grid' } = options;
  const asked = format === undefined ? null : resolveFormat(format, fps);
  const output = asked
    ? { format: asked.id, width: asked.width, height: asked.height, fps }
    : ownSize(cache, fps);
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
    output,
    captions: { enabled: false, lang: cache.code.lang, dir: cache.code.dir },
    overlays: [],
    audio: { gainDb: 0, crossfadeMs: 24, music: null, sfx: false },
    style: { preset, mode: 'dark', seed: null },
  };
}
