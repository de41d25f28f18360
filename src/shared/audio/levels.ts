// Measuring sound. Full scale is 1.
import { isFiniteNumber } from '../basics/records.ts';

/** Speech is at least as loud. */
export const SPEECH_LEVEL = 0.012;

export function toDb(level: number): number {
  return level > 0 ? 20 * Math.log10(level) : -Infinity;
}

/** The root mean square of a block. */
export function rmsOf(samples: Float32Array): number {
  let squares = 0;
  for (const sample of samples) squares += sample * sample;
  return samples.length === 0 ? 0 : Math.sqrt(squares / samples.length);
}

const BLOCK = 1600;

/** The level of the loudest tenth of a second, at 16 kHz. */
export function loudestOf(samples: Float32Array): number {
  let loudest = 0;
  for (let at = 0; at < samples.length; at += BLOCK)
    loudest = Math.max(loudest, rmsOf(samples.subarray(at, at + BLOCK)));
  return loudest;
}

/** The greatest deflection. */
export function peakOf(samples: Float32Array): number {
  let peak = 0;
  for (const sample of samples) peak = Math.max(peak, Math.abs(sample));
  return peak;
}

export function positiveOr(value: unknown, fallback: number): number {
  return isFiniteNumber(value) && value > 0 ? value : fallback;
}

/** The share of the way that a one-pole smoother with this time constant covers in one step. */
export function smoothing(stepMs: number, timeConstantMs: number): number {
  return 1 - Math.exp(-stepMs / timeConstantMs);
}
