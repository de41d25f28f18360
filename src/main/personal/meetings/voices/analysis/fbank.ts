// Log-mel filter-bank features, as the Kaldi toolkit computes them. The voice model was trained on exactly these.
import { SAMPLE_RATE } from '../records.ts';

const FRAME_LENGTH = 400;
const FRAME_SHIFT = 160;
const FFT_SIZE = 512;
/** The transform of real sound is symmetric, so this half says all. */
const SPECTRUM_SIZE = FFT_SIZE / 2 + 1;
const PREEMPHASIS = 0.97;
const LOW_FREQ = 20;
const HIGH_FREQ = SAMPLE_RATE / 2;
export const FBANK_BINS = 80;
/** The least energy of a filter: the single-precision machine epsilon. */
const EPSILON = 2 ** -23;
const INT16_RANGE = 32_768;

export interface FbankFeatures {
  /** One row of `FBANK_BINS` values for each frame. */
  data: Float32Array;
  frames: number;
}

function melScale(hertz: number): number {
  return 1127 * Math.log(1 + hertz / 700);
}

/** A triangle on the mel scale: the weights of the spectrum's bins from `from` on. */
interface MelFilter {
  from: number;
  weights: Float32Array;
}

function melFilter(place: number): MelFilter {
  const lowest = melScale(LOW_FREQ);
  const step = (melScale(HIGH_FREQ) - lowest) / (FBANK_BINS + 1);
  const centre = lowest + (place + 1) * step;
  const weights = Array.from({ length: SPECTRUM_SIZE - 1 }, (_, bin) =>
    Math.max(0, 1 - Math.abs(melScale((bin * SAMPLE_RATE) / FFT_SIZE) - centre) / step),
  );
  const from = weights.findIndex((weight) => weight > 0);
  const to = weights.findLastIndex((weight) => weight > 0) + 1;
  return { from, weights: Float32Array.from(weights.slice(from, to)) };
}

const FILTERS = Array.from({ length: FBANK_BINS }, (_, place) => melFilter(place));

/** The Povey window. */
const WINDOW = Float32Array.from(
  { length: FRAME_LENGTH },
  (_, at) => (0.5 - 0.5 * Math.cos((2 * Math.PI * at) / (FRAME_LENGTH - 1))) ** 0.85,
);

const REVERSED = Uint16Array.from({ length: FFT_SIZE }, (_, index) => {
  let reversed = 0;
  for (let bit = 1; bit < FFT_SIZE; bit *= 2) reversed = reversed * 2 + (index & bit ? 1 : 0);
  return reversed;
});
const angle = (at: number) => (-2 * Math.PI * at) / FFT_SIZE;
const COSINES = Float64Array.from({ length: FFT_SIZE / 2 }, (_, at) => Math.cos(angle(at)));
const SINES = Float64Array.from({ length: FFT_SIZE / 2 }, (_, at) => Math.sin(angle(at)));

/** In place, radix 2. The indices below never leave the arrays. */
function fft(real: Float64Array, imaginary: Float64Array): void {
  for (let at = 0; at < FFT_SIZE; at++) {
    const other = REVERSED[at] ?? 0;
    if (other <= at) continue;
    [real[at], real[other]] = [real[other] ?? 0, real[at] ?? 0];
    [imaginary[at], imaginary[other]] = [imaginary[other] ?? 0, imaginary[at] ?? 0];
  }
  for (let size = 2; size <= FFT_SIZE; size *= 2) {
    const half = size / 2;
    const stride = FFT_SIZE / size;
    for (let block = 0; block < FFT_SIZE; block += size) {
      for (let step = 0; step < half; step++) {
        const [one, other] = [block + step, block + step + half];
        const [cosine, sine] = [COSINES[step * stride] ?? 0, SINES[step * stride] ?? 0];
        const turnedReal = (real[other] ?? 0) * cosine - (imaginary[other] ?? 0) * sine;
        const turnedImaginary = (real[other] ?? 0) * sine + (imaginary[other] ?? 0) * cosine;
        real[other] = (real[one] ?? 0) - turnedReal;
        imaginary[other] = (imaginary[one] ?? 0) - turnedImaginary;
        real[one] = (real[one] ?? 0) + turnedReal;
        imaginary[one] = (imaginary[one] ?? 0) + turnedImaginary;
      }
    }
  }
}

export function fbankFrames(samples: number): number {
  return samples < FRAME_LENGTH ? 0 : 1 + Math.floor((samples - FRAME_LENGTH) / FRAME_SHIFT);
}

/** Writes one frame, without its offset, pre-emphasised and windowed. */
function shapeFrame(samples: Float32Array, start: number, frame: Float64Array): void {
  let total = 0;
  for (let at = 0; at < FRAME_LENGTH; at++) total += (samples[start + at] ?? 0) * INT16_RANGE;
  const mean = total / FRAME_LENGTH;
  let before = (samples[start] ?? 0) * INT16_RANGE - mean;
  for (let at = 0; at < FRAME_LENGTH; at++) {
    const value = (samples[start + at] ?? 0) * INT16_RANGE - mean;
    frame[at] = (value - PREEMPHASIS * before) * (WINDOW[at] ?? 0);
    before = value;
  }
}

function removeMeans(data: Float32Array, frames: number): void {
  for (let bin = 0; bin < FBANK_BINS; bin++) {
    let total = 0;
    for (let at = bin; at < data.length; at += FBANK_BINS) total += data[at] ?? 0;
    const mean = total / frames;
    for (let at = bin; at < data.length; at += FBANK_BINS) data[at] = (data[at] ?? 0) - mean;
  }
}

/** Each bin has a mean of 0 over the whole stretch. */
export function fbank(samples: Float32Array): FbankFeatures {
  const frames = fbankFrames(samples.length);
  const data = new Float32Array(frames * FBANK_BINS);
  const real = new Float64Array(FFT_SIZE);
  const imaginary = new Float64Array(FFT_SIZE);
  const power = new Float64Array(SPECTRUM_SIZE);
  for (let frame = 0; frame < frames; frame++) {
    real.fill(0);
    imaginary.fill(0);
    shapeFrame(samples, frame * FRAME_SHIFT, real);
    fft(real, imaginary);
    for (let bin = 0; bin < SPECTRUM_SIZE; bin++)
      power[bin] = (real[bin] ?? 0) ** 2 + (imaginary[bin] ?? 0) ** 2;
    for (const [bin, { from, weights }] of FILTERS.entries()) {
      let energy = 0;
      for (let at = 0; at < weights.length; at++) energy += (weights[at] ?? 0) * (power[from + at] ?? 0);
      data[frame * FBANK_BINS + bin] = Math.log(Math.max(energy, EPSILON));
    }
  }
  removeMeans(data, frames);
  return { data, frames };
}
