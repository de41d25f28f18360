// Finishing touches on a clip's samples.
import { pcmToWav } from '../../../../shared/audio/wav.ts';
import type { VoiceClip } from './protocol.ts';

const TARGET_PEAK = 0.89;
/** A clip with no more than this is silence, and stays so. */
const SILENT_PEAK = 0.02;
const CLOSE_ENOUGH = 0.03;

/** Of the peak; anything softer at the ends is silence. */
const AUDIBLE = 0.01;
const KEPT_BEFORE_SECONDS = 0.02;
const KEPT_AFTER_SECONDS = 0.06;

function peakOf(samples: Float32Array): number {
  let peak = 0;
  for (const sample of samples) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

/** All clips are equally loud. */
export function normalisePeak(samples: Float32Array): void {
  const peak = peakOf(samples);
  if (peak < SILENT_PEAK) return;
  const gain = TARGET_PEAK / peak;
  if (Math.abs(gain - 1) < CLOSE_ENOUGH) return;
  for (const [at, sample] of samples.entries()) samples[at] = sample * gain;
}

/** Without the silence before and after the words. */
export function trimSilence(samples: Float32Array, rate: number): Float32Array {
  const least = peakOf(samples) * AUDIBLE;
  const isAudible = (sample: number) => Math.abs(sample) > least;
  const first = samples.findIndex(isAudible);
  if (first < 0) return samples;
  const last = samples.findLastIndex(isAudible);
  return samples.subarray(
    Math.max(0, first - Math.round(KEPT_BEFORE_SECONDS * rate)),
    last + 1 + Math.round(KEPT_AFTER_SECONDS * rate),
  );
}

export function joinSamples(parts: readonly Float32Array[], gap: number): Float32Array {
  const length = parts.reduce((total, part) => total + part.length, 0) + gap * Math.max(0, parts.length - 1);
  const joined = new Float32Array(length);
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length + gap;
  }
  return joined;
}

export function clipOf(samples: Float32Array, rate: number): VoiceClip {
  normalisePeak(samples);
  return { wav: Buffer.from(pcmToWav(samples, rate)).toString('base64'), seconds: samples.length / rate };
}
