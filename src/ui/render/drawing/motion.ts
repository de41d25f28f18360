// How things move: pure functions of time, so that any frame can be drawn by itself. Times are in seconds.
import { clamp } from '../../../shared/basics/numbers.ts';

const OVERSHOOT = 1.70158;
/** How long breathing takes to reach its full strength. */
const BREATH_FADE = 0.6;

/** From 0 at `start` to 1 when `duration` has passed. */
export function progressAt(t: number, start: number, duration: number): number {
  if (duration <= 0) return t >= start ? 1 : 0;
  return clamp((t - start) / duration, 0, 1);
}

export function lerp(from: number, to: number, share: number): number {
  return from + (to - from) * share;
}

export function easeOutCubic(progress: number): number {
  return 1 - (1 - progress) ** 3;
}

export function easeInCubic(progress: number): number {
  return progress ** 3;
}

export function easeInOutCubic(progress: number): number {
  return progress < 0.5 ? 4 * progress ** 3 : 1 - (2 - 2 * progress) ** 3 / 2;
}

/** Goes past its end and comes back. */
export function easeOutBack(progress: number, overshoot = OVERSHOOT): number {
  return 1 + (overshoot + 1) * (progress - 1) ** 3 + overshoot * (progress - 1) ** 2;
}

/** The progress at which `easeOutBack` is furthest out. */
export function easeOutBackPeak(): number {
  return 1 - (2 * OVERSHOOT) / (3 * (OVERSHOOT + 1));
}

/** A number from 0 up to 1 that is always the same for a seed and an index. */
export function hashUnit(seed: number, index: number): number {
  let mixed = seed ^ Math.imul(index + 1, 0x9e3779b1);
  mixed ^= mixed >>> 16;
  mixed = Math.imul(mixed, 0x7feb352d);
  mixed ^= mixed >>> 15;
  mixed = Math.imul(mixed, 0x846ca68b);
  mixed ^= mixed >>> 16;
  return (mixed >>> 0) / 2 ** 32;
}

/** A scale that swells and falls around 1, counted from the moment that it begins. */
export function breathe(t: number, strength = 0.018, period = 2.4, phase = 0): number {
  const fade = easeOutCubic(clamp(t / BREATH_FADE, 0, 1));
  return 1 + Math.sin((2 * Math.PI * t) / period + phase) * strength * fade;
}

export function drift(t: number, distance: number, period = 6, phase = 0): number {
  return distance * Math.sin((2 * Math.PI * t) / period + phase);
}

const SWEEP_SECONDS = 0.7;

/** Where a band of light stands across an element, in widths of it; null between two sweeps. */
export function shimmerAt(t: number, start: number, every = 2.2): number | null {
  if (t < start) return null;
  const into = (t - start) % every;
  return into > SWEEP_SECONDS ? null : lerp(-0.4, 1.4, easeInOutCubic(into / SWEEP_SECONDS));
}

export function bounceAt(t: number, height: number): number {
  return Math.abs(Math.sin((Math.PI * t) / 0.9)) * height;
}
