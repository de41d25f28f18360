// How often a reminder comes back, and when. A series keeps its local clock time, also across the changes to and from
// summer time.
import { isOneOf } from '../basics/records.ts';

export const REPEATS = ['none', 'daily', 'weekdays', 'weekly', 'monthly'] as const;

export type Repeat = (typeof REPEATS)[number];

/** Some eleven years of days: a wrong time in a file must not hold the program up. */
const MAX_STEPS = 4000;

const DESCRIPTIONS: Record<Repeat, string> = {
  none: 'once',
  daily: 'every day',
  weekdays: 'every weekday',
  weekly: 'every week',
  monthly: 'every month',
};

export function describeRepeat(repeat: unknown): string {
  return DESCRIPTIONS[isOneOf(repeat, REPEATS) ? repeat : 'none'];
}

export function isWeekend(day: Date): boolean {
  return day.getDay() === 0 || day.getDay() === 6;
}

/** Minutes after midnight by the local clock. */
export function minuteOfDay(time: number): number {
  const date = new Date(time);
  return date.getHours() * 60 + date.getMinutes();
}

/** A day is represented by its noon, which no change of the clock moves to another day. */
function noonOf(time: number): Date {
  const day = new Date(time);
  day.setHours(12, 0, 0, 0);
  return day;
}

function moveOn(day: Date, repeat: Exclude<Repeat, 'none'>): void {
  // The 31st rolls over into the month after a shorter one.
  if (repeat === 'monthly') return void day.setMonth(day.getMonth() + 1);
  day.setDate(day.getDate() + (repeat === 'weekly' ? 7 : 1));
  while (repeat === 'weekdays' && isWeekend(day)) day.setDate(day.getDate() + 1);
}

function timeOn(day: Date, minute: number, from: Date): number {
  const time = new Date(day);
  time.setHours(0, minute, from.getSeconds(), from.getMilliseconds());
  return time.getTime();
}

/** The last occurrence up to `now`, when there is one, and the first one after it. */
function around(from: number, repeat: Exclude<Repeat, 'none'>, now: number, minute: number) {
  const start = new Date(from);
  const day = noonOf(from);
  let last = from;
  let next = from;
  for (let step = 0; next <= now && step < MAX_STEPS; step++) {
    last = next;
    moveOn(day, repeat);
    next = timeOn(day, minute, start);
  }
  return { last, next };
}

/**
 * The first occurrence after `after` of the series through `from`, or null when there is no series. `minute` is the
 * series' own clock time, for when `from` had to leave it because the clock skipped that hour.
 */
export function nextDue(
  from: number,
  repeat: Repeat,
  after: number,
  minute = minuteOfDay(from),
): number | null {
  return repeat === 'none' ? null : around(from, repeat, after, minute).next;
}

/** The latest occurrence that is not after `now`, or `dueAt` itself while that is still to come. */
export function lastOccurrence(
  dueAt: number,
  repeat: Repeat,
  now: number,
  minute = minuteOfDay(dueAt),
): number {
  return repeat === 'none' ? dueAt : around(dueAt, repeat, now, minute).last;
}
