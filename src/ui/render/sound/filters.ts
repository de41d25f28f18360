// Second-order filters of the audio-EQ cookbook, and small tools for arrays of samples.

export const SOUND_RATE = 48_000;

const HIGHEST_CORNER = 0.45 * SOUND_RATE;
const FLAT_Q = Math.SQRT1_2;

/** The section's coefficients, each already divided by a0. */
interface Section {
  b0: number;
  b1: number;
  b2: number;
  a1: number;
  a2: number;
}

function filter(samples: Float64Array, { b0, b1, b2, a1, a2 }: Section): Float64Array {
  let [x1, x2, y1, y2] = [0, 0, 0, 0];
  return samples.map((x0) => {
    const y0 = b0 * x0 + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    [x2, x1, y2, y1] = [x1, x0, y1, y0];
    return y0;
  });
}

function shapeAt(corner: number, q: number) {
  const w = (2 * Math.PI * Math.min(corner, HIGHEST_CORNER)) / SOUND_RATE;
  const alpha = Math.sin(w) / (2 * q);
  const a0 = 1 + alpha;
  return { cos: Math.cos(w), alpha, a0, a1: (-2 * Math.cos(w)) / a0, a2: (1 - alpha) / a0 };
}

export function lowPass(samples: Float64Array, corner: number): Float64Array {
  const { cos, a0, a1, a2 } = shapeAt(corner, FLAT_Q);
  const b1 = (1 - cos) / a0;
  return filter(samples, { b0: b1 / 2, b1, b2: b1 / 2, a1, a2 });
}

export function highPass(samples: Float64Array, corner: number): Float64Array {
  const { cos, a0, a1, a2 } = shapeAt(corner, FLAT_Q);
  const b1 = -(1 + cos) / a0;
  return filter(samples, { b0: -b1 / 2, b1, b2: -b1 / 2, a1, a2 });
}

/** The middle of the band keeps its level. */
export function bandPass(samples: Float64Array, low: number, high: number): Float64Array {
  const centre = Math.sqrt(low * high);
  const { alpha, a0, a1, a2 } = shapeAt(centre, centre / Math.max(1, high - low));
  return filter(samples, { b0: alpha / a0, b1: 0, b2: -alpha / a0, a1, a2 });
}

export function peakOf(...channels: ArrayLike<number>[]): number {
  let peak = 0;
  for (const samples of channels) {
    for (let at = 0; at < samples.length; at++) peak = Math.max(peak, Math.abs(samples[at] ?? 0));
  }
  return peak;
}

export function normalise(samples: Float64Array): Float64Array {
  const peak = peakOf(samples);
  return peak > 0 ? samples.map((sample) => sample / peak) : samples;
}

/** Ramps the first and the last moments, so that nothing clicks. */
export function fadeEdges(samples: Float64Array, seconds: number): Float64Array {
  const count = samples.length;
  const ramp = Math.min(Math.floor(seconds * SOUND_RATE), count / 2);
  return samples.map((sample, at) => sample * Math.min(1, at / ramp, (count - 1 - at) / ramp));
}
