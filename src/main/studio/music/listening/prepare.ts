// Brings a recording to an even level before its fingerprint is taken.
import { peakOf, rmsOf } from '../../../../shared/audio/levels.ts';
import { SONG_SAMPLE_RATE } from '../../../../shared/song/listening.ts';

const TARGET_RMS = 0.1;
const MAX_GAIN = 64;
const PEAK_CEILING = 0.95;
/** Rumble and hum lie below it. */
const CORNER_HZ = 90;

interface PreparedSound {
  pcm: Float32Array;
  gain: number;
}

function withoutRumble(samples: Float32Array): Float32Array {
  let total = 0;
  for (const sample of samples) total += sample;
  const mean = total / samples.length;
  const timeConstant = 1 / (2 * Math.PI * CORNER_HZ);
  const share = timeConstant / (timeConstant + 1 / SONG_SAMPLE_RATE);
  let input = 0;
  let output = 0;
  return samples.map((sample) => {
    output = share * (output + (sample - mean) - input);
    input = sample - mean;
    return output;
  });
}

export function prepareForFingerprint(samples: Float32Array): PreparedSound {
  if (samples.length === 0) return { pcm: samples, gain: 1 };
  const filtered = withoutRumble(samples);
  const level = rmsOf(filtered);
  const peak = peakOf(filtered);
  if (level === 0 || peak === 0) return { pcm: filtered, gain: 1 };
  const gain = Math.min(TARGET_RMS / level, MAX_GAIN, PEAK_CEILING / peak);
  return { pcm: filtered.map((sample) => sample * gain), gain };
}
