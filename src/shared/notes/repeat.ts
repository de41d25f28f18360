// How often a reminder comes back, and when. A series keeps its local clock time, also across the changes to and from
// summer time.
import { isOneOf } from '../basics/records.ts';
import { weekendDays } from '../times/home.ts';

export const REPEATS = ['none', 'daily', 'weekdays', 'weekly', 'fortnightly', 'monthly'] as const;

export type Repeat = (typeof REPEATS)[number];

/** Some eleven years of days: a wrong time in a file must not hold the program up. */
const MAX_STEPS = 4000;

const DESCRIPTIONS: Record<Repeat, string> = {
  none: 'once',
  daily: 'every day',
  weekdays: 'every weekday',
  weekly: 'every week',
  fortnightly: 'every two weeks',
  monthly: 'every month',
};

export function describeRepeat(repeat: unknown): string {
  return DESCRIPTIONS[isOneOf(repeat, REPEATS) ? repeat : 'none'];
}

/** In the country where the user lives: Friday and Saturday in Cairo. */
export function isWeekend(day: Date): boolean {
  return weekendDays().includes(day.getDay());
}

/** Minutes after midnight by the local clock. */
function minuteOfDay(time: number): number {
  const date = new Date(time);
  return date.getHours() * 60 + date.getMinutes();
}

/** What a series belongs to, for when one of its times had to leave it. */
export interface SeriesPlace {
  /** The minute of the day: the clocks may skip that hour. */
  minute: number;
  /** The day of the month: a shorter month has it on its last day. */
  monthDay: number;
}

export function placeOf(time: number): SeriesPlace {
  return { minute: minuteOfDay(time), monthDay: new Date(time).getDate() };
}

/** A day is represented by its noon, which no change of the clock moves to another day. */
function noonOf(time: number): Date {
  const day = new Date(time);
  day.setHours(12, 0, 0, 0);
  return day;
}

const DAYS_APART: Partial<Record<Repeat, number>> = { weekly: 7, fortnightly: 14 };

function dayAfter(day: Date, repeat: Exclude<Repeat, 'none'>, monthDay: number): Date {
  const next = new Date(day);
  if (repeat === 'monthly') {
    const last = new Date(day.getFullYear(), day.getMonth() + 2, 0).getDate();
    next.setMonth(day.getMonth() + 1, Math.min(monthDay, last));
    return next;
  }
  next.setDate(day.getDate() + (DAYS_APART[repeat] ?? 1));
  return repeat === 'weekdays' && isWeekend(next) ? dayAfter(next, repeat, monthDay) : next;
}

function timeOn(day: Date, minute: number, from: Date): number {
  const time = new Date(day);
  time.setHours(0, minute, from.getSeconds(), from.getMilliseconds());
  return time.getTime();
}

/** The last occurrence up to `now`, when there is one, and the first one after it. */
function around(
  from: number,
  repeat: Exclude<Repeat, 'none'>,
  now: number,
  { minute, monthDay }: SeriesPlace,
) {
  const start = new Date(from);
  let day = noonOf(from);
  let last = from;
  let next = from;
  for (let step = 0; next <= now && step < MAX_STEPS; step++) {
    last = next;
    day = dayAfter(day, repeat, monthDay);
    next = timeOn(day, minute, start);
  }
  return { last, next };
}

/** The first occurrence after `after` of the series through `from`, or null when there is no series. */
export function nextDue(from: number, repeat: Repeat, after: number, place = placeOf(from)): number | null {
  return repeat === 'none' ? null : around(from, repeat, after, place).next;
}

/** The latest occurrence that is not after `now`, or `dueAt` itself while that is still to come. */
export function lastOccurrence(dueAt: number, repeat: Repeat, now: number, place = placeOf(dueAt)): number {
  return repeat === 'none' ? dueAt : around(dueAt, repeat, now, place).last;
}
