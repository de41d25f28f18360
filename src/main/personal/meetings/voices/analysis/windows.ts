// The geometry of the segmentation model: ten-second windows of short frames, and who talks in each.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { SAMPLE_RATE } from '../records.ts';

export const WINDOW_SAMPLES = 10 * SAMPLE_RATE;
const WINDOW_STEP = 2.5 * SAMPLE_RATE;
export const FRAMES_PER_WINDOW = 589;
/** Samples between the centres of two frames. */
export const FRAME_STEP = 270;
/** Samples that one frame looks at. */
const FRAME_FIELD = 990;
export const LOCAL_SPEAKERS = 3;
/** A longer silence ends a run. */
const RUN_GAP_FRAMES = 12;
/** Three seconds. */
const MAX_RUN_FRAMES = Math.round((3 * SAMPLE_RATE) / FRAME_STEP);

/** The speakers behind each class of the model's output. */
const POWERSET: readonly (readonly number[])[] = [[], [0], [1], [2], [0, 1], [0, 2], [1, 2]];

/** Samples, the end exclusive. */
export type Range = readonly [start: number, end: number];

/** For each frame a byte for each speaker, by the class with the highest score. */
export function decodePowerset(scores: Float32Array, frames: number): Uint8Array {
  const activity = new Uint8Array(frames * LOCAL_SPEAKERS);
  for (let frame = 0; frame < frames; frame++) {
    const first = frame * POWERSET.length;
    let best = 0;
    for (let at = 1; at < POWERSET.length; at++)
      if ((scores[first + at] ?? 0) > (scores[first + best] ?? 0)) best = at;
    for (const speaker of POWERSET[best] ?? []) activity[frame * LOCAL_SPEAKERS + speaker] = 1;
  }
  return activity;
}

/** Where the windows start. The last one ends with the sound. */
export function planWindows(length: number): number[] {
  const starts: number[] = [];
  for (let start = 0; start + WINDOW_SAMPLES < length; start += WINDOW_STEP) starts.push(start);
  return [...starts, Math.max(0, length - WINDOW_SAMPLES)];
}

/** In samples from the window's start. */
export function frameCentre(frame: number): number {
  return FRAME_FIELD / 2 + frame * FRAME_STEP;
}

function talks(activity: Uint8Array, frame: number, speaker: number, alone: boolean): boolean {
  const first = frame * LOCAL_SPEAKERS;
  if (activity[first + speaker] !== 1) return false;
  return !alone || (activity[first] ?? 0) + (activity[first + 1] ?? 0) + (activity[first + 2] ?? 0) === 1;
}

export interface RangeQuery {
  speaker: number;
  /** Only where nobody else talks. */
  alone: boolean;
  from?: number;
  to: number;
  /** The samples of the window that are real sound. */
  limit: number;
}

/** Where a speaker talks between two frames. */
export function speakerRanges(
  activity: Uint8Array,
  { speaker, alone, from = 0, to, limit }: RangeQuery,
): Range[] {
  const ranges: [start: number, end: number][] = [];
  for (let frame = from; frame < to; frame++) {
    if (!talks(activity, frame, speaker, alone)) continue;
    const centre = frameCentre(frame);
    const start = Math.max(0, centre - FRAME_STEP / 2);
    const end = Math.min(limit, centre + FRAME_STEP / 2);
    if (end <= start) continue;
    const last = ranges.at(-1);
    if (last && start <= last[1] + 1) last[1] = Math.max(last[1], end);
    else ranges.push([start, end]);
  }
  return ranges;
}

export function rangesLength(ranges: readonly Range[]): number {
  return sum(ranges.map(([start, end]) => end - start));
}

function inEqualPieces([from, to]: Range, longest: number): Range[] {
  const pieces = Math.ceil((to - from) / longest);
  const cut = (at: number) => from + Math.round((at * (to - from)) / pieces);
  return Array.from({ length: pieces }, (_, at) => [cut(at), cut(at + 1)]);
}

/** The frames in which a speaker talks, short silences included. */
export function findRuns(
  activity: Uint8Array,
  validFrames: number,
  speaker: number,
  gap = RUN_GAP_FRAMES,
  longest = MAX_RUN_FRAMES,
): Range[] {
  const runs: [from: number, to: number][] = [];
  for (let frame = 0; frame < validFrames; frame++) {
    if (!talks(activity, frame, speaker, false)) continue;
    const last = runs.at(-1);
    if (last && frame - last[1] <= gap) last[1] = frame + 1;
    else runs.push([frame, frame + 1]);
  }
  return runs.flatMap((run) => inEqualPieces(run, longest));
}
