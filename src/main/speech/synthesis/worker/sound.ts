// Finishing touches on a clip's samples.
import { peakOf } from '../../../../shared/audio/levels.ts';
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

export function clipOf(samples: Float32Array, rate: number): VoiceClip {
  normalisePeak(samples);
  return { wav: Buffer.from(pcmToWav(samples, rate)).toString('base64'), seconds: samples.length / rate };
}
