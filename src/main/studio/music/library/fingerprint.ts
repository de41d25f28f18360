// Turns sound into landmark hashes: pairs of peaks in its spectrum, which survive noise and poor speakers.
import FFT from 'fft.js';

const FFT_SIZE = 1024;
const HOP = 512;
const HALF = FFT_SIZE / 2;
/** Where each band of bins begins. The last one ends at the last of these. */
const BAND_EDGES = [1, 10, 20, 40, 80, 160, 320];
/** A peak counts when it is this many times as loud as the frame's mean. */
const ABOVE_MEAN = 2;
const FAN_FRAMES = 15;
const FAN_OUT = 5;

const BIN_MASK = 0x1ff;
const GAP_MASK = 0x3fff;

interface Peak {
  frame: number;
  bin: number;
}

/** One hash for each pair of peaks, beside the frame of its first. */
export interface Landmarks {
  hashes: Int32Array;
  frames: Int32Array;
}

const WINDOW = Float64Array.from(
  { length: FFT_SIZE },
  (_, index) => 0.5 * (1 - Math.cos((2 * Math.PI * index) / (FFT_SIZE - 1))),
);

function peaksOf(samples: Float32Array): Peak[] {
  const transform = new FFT(FFT_SIZE);
  const spectrum = transform.createComplexArray();
  const windowed = new Float64Array(FFT_SIZE);
  const loudness = new Float64Array(HALF);
  const peaks: Peak[] = [];
  const frames = Math.floor((samples.length - FFT_SIZE) / HOP);
  for (let frame = 0; frame < frames; frame++) {
    const start = frame * HOP;
    for (let index = 0; index < FFT_SIZE; index++)
      windowed[index] = (samples[start + index] ?? 0) * (WINDOW[index] ?? 0);
    transform.realTransform(spectrum, windowed);
    let total = 0;
    for (let bin = 0; bin < HALF; bin++) {
      const real = spectrum[2 * bin] ?? 0;
      const imaginary = spectrum[2 * bin + 1] ?? 0;
      const magnitude = Math.sqrt(real * real + imaginary * imaginary);
      loudness[bin] = magnitude;
      total += magnitude;
    }
    addPeaks(peaks, frame, loudness, (ABOVE_MEAN * total) / HALF);
  }
  return peaks;
}

/** The loudest bin of each band, where it stands out. */
function addPeaks(peaks: Peak[], frame: number, loudness: Float64Array, threshold: number): void {
  for (let band = 1; band < BAND_EDGES.length; band++) {
    const end = BAND_EDGES[band] ?? 0;
    let loudest = threshold;
    let peak = -1;
    for (let bin = BAND_EDGES[band - 1] ?? 0; bin < end; bin++) {
      const magnitude = loudness[bin] ?? 0;
      if (magnitude <= loudest) continue;
      loudest = magnitude;
      peak = bin;
    }
    if (peak >= 0) peaks.push({ frame, bin: peak });
  }
}

/** Pairs each peak with the next few that follow it in time. */
export function hashesOf(samples: Float32Array): Landmarks {
  const peaks = peaksOf(samples);
  const hashes = new Int32Array(peaks.length * FAN_OUT);
  const frames = new Int32Array(peaks.length * FAN_OUT);
  let count = 0;
  for (const [index, anchor] of peaks.entries()) {
    let pairs = 0;
    for (let next = index + 1; next < peaks.length && pairs < FAN_OUT; next++) {
      const target = peaks[next] ?? anchor;
      const gap = target.frame - anchor.frame;
      if (gap > FAN_FRAMES) break;
      if (gap === 0) continue;
      hashes[count] = ((anchor.bin & BIN_MASK) << 23) | ((target.bin & BIN_MASK) << 14) | (gap & GAP_MASK);
      frames[count] = anchor.frame;
      count++;
      pairs++;
    }
  }
  return { hashes: hashes.slice(0, count), frames: frames.slice(0, count) };
}
