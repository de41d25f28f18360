// Day keys, "YYYY-MM-DD". Their arithmetic runs on UTC midnights, so no clock change can shift a day.
import { DAY_MS, DAY_SHAPE, utcDayKey } from '../basics/time.ts';

export const WEEK_DAYS = 7;

/** A date without a time parses as midnight UTC. */
const midnightOf = (day: string) => Date.parse(day);

export function isDay(value: unknown): value is string {
  if (typeof value !== 'string' || !DAY_SHAPE.test(value)) return false;
  // The parser lets 30 February run over into March.
  return new Date(midnightOf(value)).getUTCDate() === Number(value.slice(-2));
}

export function addDays(day: string, days: number): string {
  return utcDayKey(midnightOf(day) + days * DAY_MS);
}

export function daysBetween(from: string, to: string): number {
  return Math.round((midnightOf(to) - midnightOf(from)) / DAY_MS);
}

/** Whole days since 1970-01-01. */
export function dayNumber(day: string): number {
  return Math.floor(midnightOf(day) / DAY_MS);
}

export function mondayOf(day: string): string {
  const sinceMonday = (new Date(midnightOf(day)).getUTCDay() + 6) % WEEK_DAYS;
  return addDays(day, -sinceMonday);
}

/** The days of that day's week, Monday first. */
export function weekOf(day: string): string[] {
  const monday = mondayOf(day);
  return Array.from({ length: WEEK_DAYS }, (_, index) => addDays(monday, index));
}

/** For writing a day out: noon is on that day whatever the clocks do. */
export function localNoonOf(day: string): Date {
  return new Date(`${day}T12:00:00`);
}

/** Minutes east of UTC in this machine's zone. */
export function tzOffsetMinutes(): number {
  return 0 - new Date().getTimezoneOffset();
}

export function byDay(first: { day: string }, second: { day: string }): number {
  return first.day < second.day ? -1 : Number(first.day > second.day);
}
