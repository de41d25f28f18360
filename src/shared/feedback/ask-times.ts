// What the two kinds of ask share: the feedback card's and the review request's. Both remember
// the last few times that they were shown.
import { asList, isFiniteNumber } from '../basics/records.ts';

export function storedTime(value: unknown): number | null {
  return isFiniteNumber(value) ? value : null;
}

export function lastTimes(values: unknown, kept: number): number[] {
  return asList(values).filter(isFiniteNumber).slice(-kept);
}

export function isWithin(ms: number, time: number | null | undefined, now: number): boolean {
  return isFiniteNumber(time) && now - time < ms;
}
