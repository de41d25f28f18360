// The arithmetic that the measurements share.
import { roundTo, sum } from '../basics/numbers.ts';

/** Of a power; -120 for none. */
export function powerDb(power: number): number {
  return power > 0 ? 10 * Math.log10(power) : -120;
}

/** Of an amplitude; -120 for none. */
export function amplitudeDb(amplitude: number): number {
  return amplitude > 0 ? 20 * Math.log10(amplitude) : -120;
}

/** 0 for an empty list. */
export function mean(values: readonly number[]): number {
  return values.length > 0 ? sum(values) / values.length : 0;
}

/** Of the whole population. */
export function deviation(values: readonly number[], average = mean(values)): number {
  let squares = 0;
  for (const value of values) squares += (value - average) * (value - average);
  return values.length > 0 ? Math.sqrt(squares / values.length) : 0;
}

/** `share` from 0 to 1, in an ascending list. */
export function percentile(ascending: readonly number[], share: number): number {
  const position = (ascending.length - 1) * share;
  const below = ascending[Math.floor(position)] ?? 0;
  const above = ascending[Math.ceil(position)] ?? below;
  return below + (above - below) * (position - Math.floor(position));
}

/** How many hops of `hopSec` a stretch takes: at least one. */
export function hopsIn(seconds: number, hopSec: number): number {
  return Math.max(1, Math.round(seconds / hopSec));
}

/** To one decimal, and never "-0". */
export function tenths(value: number): number {
  return roundTo(value, 1) + 0;
}
