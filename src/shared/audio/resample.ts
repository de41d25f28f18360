// Changes the rate of a sound. What the new rate cannot carry is filtered out first, or it would come back as noise.
import { greatestDivisor } from '../basics/numbers.ts';

/** How far the filter reaches, in samples of the lower of both rates. */
const REACH = 12;
/** Where the filter begins to close, as a part of the highest pitch that the lower rate carries. */
const PASS = 0.92;

/** The filter for samples that lie `shift` before the place that is wanted. */
function kernelAt(shift: number, half: number, cutoff: number): Float32Array {
  const kernel = Float32Array.from({ length: 2 * half + 1 }, (_, index) => {
    const distance = index - half - shift;
    const turn = Math.PI * cutoff * distance;
    const window = Math.abs(distance) < half ? 0.5 + 0.5 * Math.cos((Math.PI * distance) / half) : 0;
    return window * (turn === 0 ? 1 : Math.sin(turn) / turn);
  });
  const sum = kernel.reduce((total, weight) => total + weight, 0);
  return kernel.map((weight) => weight / sum);
}

export function resample(samples: Float32Array, from: number, to: number): Float32Array {
  if (from === to) return samples;
  const divisor = greatestDivisor(from, to);
  const [step, phases] = [from / divisor, to / divisor];
  const ratio = Math.min(1, to / from);
  const half = Math.ceil(REACH / ratio);
  const kernels = Array.from({ length: phases }, (_, phase) => kernelAt(phase / phases, half, ratio * PASS));

  const resampled = new Float32Array(Math.round((samples.length * to) / from));
  for (let index = 0; index < resampled.length; index++) {
    const place = index * step;
    const kernel = kernels[place % phases] ?? new Float32Array();
    const first = Math.floor(place / phases) - half;
    let value = 0;
    for (let at = Math.max(0, -first); at < kernel.length && first + at < samples.length; at++)
      value += (samples[first + at] ?? 0) * (kernel[at] ?? 0);
    resampled[index] = value;
  }
  return resampled;
}
