// Chooses the moments of a video to look at: where the picture changes most, and the calm just before.
import { clamp } from '../../../../shared/basics/numbers.ts';

export interface KeyFrame {
  ms: number;
  why: 'start' | 'end' | 'peak' | 'before' | 'even';
}

interface Sample {
  ms: number;
  /** Smoothed. */
  motion: number;
}

const MAX_FRAMES = 32;
/** The last moment of a video may have no frame. */
const END_MARGIN_MS = 100;
const LEAST_GAP_MS = 250;
/** A peak stands out from the mean by as much. */
const PEAK_SHARE = 1.15;
const LOOK_BACK_MS = 1000;

/** Each value with a half of its neighbours'. */
export function smooth(values: readonly number[]): number[] {
  return values.map((value, at) => ((values[at - 1] ?? value) + 2 * value + (values[at + 1] ?? value)) / 4);
}

/** The highest first. */
function peaksIn(samples: readonly Sample[]): { sample: Sample; at: number }[] {
  const mean = samples.reduce((sum, { motion }) => sum + motion, 0) / (samples.length || 1);
  return samples
    .map((sample, at) => ({ sample, at }))
    .filter(({ sample: { motion }, at }) => {
      const neighbours = [samples[at - 1], samples[at + 1]].map((each) => each?.motion ?? 0);
      return motion > mean * PEAK_SHARE && neighbours.every((neighbour) => motion >= neighbour);
    })
    .toSorted((one, other) => other.sample.motion - one.sample.motion);
}

/** The calmest sample shortly before a peak; of equals, the one nearest to it. */
function calmBefore(samples: readonly Sample[], peakAt: number): Sample | undefined {
  const peak = samples[peakAt];
  return samples
    .slice(0, peakAt)
    .toReversed()
    .filter(({ ms }) => peak !== undefined && peak.ms - ms <= LOOK_BACK_MS)
    .reduce<Sample | undefined>(
      (calmest, sample) => (calmest && calmest.motion <= sample.motion ? calmest : sample),
      undefined,
    );
}

/** The middle of the widest gap, when that is worth splitting. */
function middleOfWidestGap(frames: readonly KeyFrame[], leastGap: number): number | undefined {
  const times = frames.map(({ ms }) => ms).toSorted((one, other) => one - other);
  const gaps = times.slice(1).map((end, at) => ({ start: times[at] ?? 0, end }));
  const [widest] = gaps.toSorted((one, other) => other.end - other.start - (one.end - one.start));
  if (!widest || widest.end - widest.start < leastGap) return undefined;
  return Math.round((widest.start + widest.end) / 2);
}

/** In order of time. `times` and `motion` go together, a pair for each sample. */
export function pickKeyFrames(
  times: readonly number[],
  motion: readonly number[],
  wanted: number,
  durationMs: number,
): KeyFrame[] {
  const count = clamp(Math.round(wanted), 2, MAX_FRAMES);
  const gap = Math.max(LEAST_GAP_MS, durationMs / (count * 2.5));
  const frames: KeyFrame[] = [];
  const isFree = (ms: number, distance: number) =>
    frames.every((frame) => Math.abs(frame.ms - ms) >= distance);
  const add = (why: KeyFrame['why'], ms: number, distance = gap) => {
    if (frames.length < count && isFree(ms, distance)) frames.push({ ms, why });
  };

  add('start', 0);
  add('end', Math.max(0, durationMs - END_MARGIN_MS));
  const smoothed = smooth(motion);
  const samples = times.map((ms, at) => ({ ms, motion: smoothed[at] ?? 0 }));
  for (const { sample, at } of peaksIn(samples)) {
    if (frames.length >= count) break;
    if (!isFree(sample.ms, gap)) continue;
    const calm = calmBefore(samples, at);
    add('peak', sample.ms);
    if (calm) add('before', calm.ms, Math.min(gap, LEAST_GAP_MS));
  }
  for (let round = 0; frames.length < count && round < 4 * count; round++) {
    const middle = middleOfWidestGap(frames, 2 * gap);
    if (middle === undefined) break;
    add('even', middle);
  }
  return frames.toSorted((one, other) => one.ms - other.ms);
}

/** "0:12.5" */
export function frameStamp(ms: number): string {
  const tenths = Math.round(Math.max(0, ms) / 100);
  return `${Math.floor(tenths / 600)}:${((tenths % 600) / 10).toFixed(1).padStart(4, '0')}`;
}
