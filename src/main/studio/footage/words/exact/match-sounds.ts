// Lays one saying of a text over another, frame by frame, so that what is known of the one can be found in the other.
import { clamp } from '../../../../../shared/basics/numbers.ts';
import { FBANK_BINS, type FbankFeatures } from '../../../../personal/meetings/voices/analysis/fbank.ts';

/** How many numbers tell the shape of a frame's spectrum. Finer ones tell voices apart, and not sounds. */
const SHAPES = 6;
/** How far before and after a frame its change is measured. */
const CHANGE_FRAMES = 2;
const LOUDNESS_WEIGHT = 2;
/** What it costs to stay in one of both sounds, while the other goes on. */
const STAY = 1;
/** One step in both takes the place of two. */
const DIAGONAL = 1.2;

const SHAPE_WEIGHTS = Array.from({ length: SHAPES }, (_, shape) =>
  Float64Array.from({ length: FBANK_BINS }, (__, bin) =>
    Math.cos((Math.PI * shape * (bin + 0.5)) / FBANK_BINS),
  ),
);

type Frame = Float64Array;

/** Each number has the same spread over the whole sound, whoever speaks, and however it was recorded. */
function evened(frames: Frame[]): Frame[] {
  for (let shape = 0; shape < SHAPES; shape++) {
    const mean = frames.reduce((total, frame) => total + (frame[shape] ?? 0), 0) / frames.length;
    const power = frames.reduce((total, frame) => total + ((frame[shape] ?? 0) - mean) ** 2, 0);
    const scale = (shape === 0 ? LOUDNESS_WEIGHT : 1) / (Math.sqrt(power / frames.length) || 1);
    for (const frame of frames) frame[shape] = ((frame[shape] ?? 0) - mean) * scale;
  }
  return frames;
}

/** The shape of the spectrum in the chosen frames, and how it changes there. */
function soundsOf({ data }: FbankFeatures, chosen: readonly number[]): Frame[] {
  const shapes = evened(
    chosen.map((frame) => {
      const spectrum = data.subarray(frame * FBANK_BINS, (frame + 1) * FBANK_BINS);
      return Float64Array.from(SHAPE_WEIGHTS, (weights) =>
        spectrum.reduce((total, level, bin) => total + level * (weights[bin] ?? 0), 0),
      );
    }),
  );
  return shapes.map((shape, at) => {
    const before = shapes[Math.max(0, at - CHANGE_FRAMES)];
    const after = shapes[Math.min(shapes.length - 1, at + CHANGE_FRAMES)];
    const change = shape.map((_, index) => (after?.[index] ?? 0) - (before?.[index] ?? 0));
    return Float64Array.of(...shape, ...change);
  });
}

function difference(one: Frame, other: Frame): number {
  let total = 0;
  for (let at = 0; at < one.length; at++) total += ((one[at] ?? 0) - (other[at] ?? 0)) ** 2;
  return Math.sqrt(total);
}

const [BOTH, SAID_ONLY, HEARD_ONLY] = [0, 1, 2];

/**
 * For each chosen frame of `said`, the first of the chosen frames of `heard` that sounds like it, as its place among
 * them. Both begin and end with the same sounds.
 */
export function matchSounds(
  said: FbankFeatures,
  saidFrames: readonly number[],
  heard: FbankFeatures,
  heardFrames: readonly number[],
): number[] {
  const [ones, others] = [soundsOf(said, saidFrames), soundsOf(heard, heardFrames)];
  const width = others.length;
  const ways = new Uint8Array(ones.length * width);
  let before = new Float64Array(width).fill(Infinity);
  for (const [row, one] of ones.entries()) {
    const costs = new Float64Array(width);
    for (const [column, other] of others.entries()) {
      const apart = difference(one, other);
      const both = row + column === 0 ? 0 : column === 0 ? Infinity : (before[column - 1] ?? Infinity);
      const steps = [
        both + DIAGONAL * apart,
        (before[column] ?? Infinity) + apart + STAY,
        (column === 0 ? Infinity : (costs[column - 1] ?? Infinity)) + apart + STAY,
      ];
      const least = Math.min(...steps);
      costs[column] = least;
      ways[row * width + column] = steps.indexOf(least);
    }
    before = costs;
  }
  const firsts = ones.map(() => 0);
  for (let [row, column] = [ones.length - 1, width - 1]; row >= 0 && column >= 0;) {
    firsts[row] = column;
    const way = ways[row * width + column];
    if (way === BOTH || way === SAID_ONLY) row--;
    if (way === BOTH || way === HEARD_ONLY) column--;
  }
  return firsts.map((first) => clamp(first, 0, width - 1));
}
