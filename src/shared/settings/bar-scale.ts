// The sizes that the dictation bar and the agent card may take; 1 is the normal size.
import { clamp } from '../basics/numbers.ts';
import { isFiniteNumber } from '../basics/records.ts';

export const BAR_SCALE_MIN = 0.75;
export const BAR_SCALE_MAX = 1.75;
export const BAR_SCALE_STEP = 0.05;

export function clampBarScale(value: unknown): number {
  return isFiniteNumber(value) ? clamp(value, BAR_SCALE_MIN, BAR_SCALE_MAX) : 1;
}
