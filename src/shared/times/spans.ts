// The days that were meant. What comes again, such as "Friday" or "the 22nd", is a row: the one of now, and then later or
// earlier ones. Whoever asks decides which way to go.
import { lazy } from '../basics/lazy.ts';
import { midnightAfter } from '../basics/time.ts';
import { type Day, isFixed, type Period, type Share } from './grammar/calendar.ts';
import { weekendDays, workingDays } from './home.ts';

export interface Span {
  first: Date;
  /** The first day behind it. */
  next: Date;
}

/** To come, or up to today. */
export type Side = 1 | -1;

const DAYS_IN_WEEK = 7;
/** Among so many months there is one with a Friday the 13th, and among so many years one with a 29 February. */
const TRIES = 14;

type Kind<Name> = Extract<Day, { kind: Name }>;

/** Weeks begin when the weekend is over: on Monday in London, on Sunday in Cairo. */
function startOfWeek(today: Date, weeksAhead: number): Date {
  const weekend = weekendDays();
  const first = workingDays().find((day) => weekend.includes((day + 6) % DAYS_IN_WEEK)) ?? 1;
  const since = (today.getDay() - first + DAYS_IN_WEEK) % DAYS_IN_WEEK;
  return midnightAfter(today, weeksAhead * DAYS_IN_WEEK - since);
}

function startOf(unit: 'day' | Period, today: Date, ahead: number): Date {
  const year = today.getFullYear();
  if (unit === 'day') return midnightAfter(today, ahead);
  if (unit === 'week') return startOfWeek(today, ahead);
  return unit === 'month' ? new Date(year, today.getMonth() + ahead, 1) : new Date(year + ahead, 0, 1);
}

const oneDay = (first: Date): Span => ({ first, next: midnightAfter(first, 1) });

function daysOf({ first, next }: Span): Date[] {
  const days: Date[] = [];
  for (let day = first; day < next; day = midnightAfter(day, 1)) days.push(day);
  return days;
}

const DAYS_IN_HIJRI_MONTH = 30;
const DAYS_IN_HIJRI_YEAR = 355;

/** By the calendar of Saudi Arabia. Elsewhere the moon may be seen a day later. */
const hijriCalendar = lazy(
  () => new Intl.DateTimeFormat('en-u-ca-islamic-umalqura', { day: 'numeric', month: 'numeric' }),
);

function hijriPart(date: Date, part: 'day' | 'month'): number {
  return Number(
    hijriCalendar()
      .formatToParts(date)
      .find(({ type }) => type === part)?.value,
  );
}

const RAMADAN = 9;
export const isRamadan = (date: Date) => hijriPart(date, 'month') === RAMADAN;

function* hijriSpans({ dates, isMonth }: Kind<'hijri'>, today: Date, side: Side): Generator<Span> {
  // A month may have begun.
  const from = isMonth && side > 0 ? -DAYS_IN_HIJRI_MONTH : 0;
  for (let days = from; Math.abs(days) <= DAYS_IN_HIJRI_YEAR; days += side) {
    const first = midnightAfter(today, days);
    const [day, month] = [hijriPart(first, 'day'), hijriPart(first, 'month')];
    if (!dates.some(([wanted, inMonth]) => wanted === day && inMonth + 1 === month)) continue;
    let next = midnightAfter(first, 1);
    while (isMonth && hijriPart(next, 'month') === month) next = midnightAfter(next, 1);
    yield { first, next };
  }
}

/** The free days from here on, where they begin here. */
function weekendFrom(first: Date): Span {
  let next = first;
  while (weekendDays().includes(next.getDay())) next = midnightAfter(next, 1);
  return { first, next };
}

const SHARES: Record<Share, number> = { half: 2, third: 3, quarter: 4 };
const MONTHS_IN_YEAR = 12;
const LONGEST_MONTH = 31;

/** Of a year in whole months. */
function shareOf({ first, next }: Span, share: Share, place: number): Span {
  const days = daysOf({ first, next }).length;
  const start = (count: number) =>
    days > LONGEST_MONTH
      ? new Date(first.getFullYear(), first.getMonth() + (count * MONTHS_IN_YEAR) / SHARES[share], 1)
      : count === SHARES[share]
        ? next
        : midnightAfter(first, count * Math.floor(days / SHARES[share]));
  return { first: start(place - 1), next: start(place) };
}

/** A day that the month does not have is its last one with `clamp`. */
function partIn(whole: Span, { part, place, count = 1 }: Kind<'part'>, clamp: boolean): Span | undefined {
  const { first, next } = whole;
  if (part === 'month') {
    const month = new Date(first.getFullYear(), first.getMonth() + place - 1, 1);
    return { first: month, next: startOf('month', month, count) };
  }
  if (part === 'half' || part === 'third' || part === 'quarter') return shareOf(whole, part, place);
  const days = daysOf(whole);
  const nth = <Value>(all: readonly Value[]) => all.at(place < 0 ? place : place - 1);
  if (part === 'week') {
    const from =
      place < 0
        ? midnightAfter(next, place * DAYS_IN_WEEK)
        : midnightAfter(first, (place - 1) * DAYS_IN_WEEK);
    return from < next ? { first: from, next: midnightAfter(from, DAYS_IN_WEEK) } : undefined;
  }
  const isFree = (day: Date) => weekendDays().includes(day.getDay());
  if (part === 'weekend') {
    const opening = nth(days.filter((day) => isFree(day) && !isFree(midnightAfter(day, -1))));
    return opening && weekendFrom(opening);
  }
  const isMeant = (day: Date) =>
    part === 'day' || (part === 'workday' ? !isFree(day) : day.getDay() === part);
  const day = nth(days.filter(isMeant)) ?? (clamp && part === 'day' ? days.at(-1) : undefined);
  return day && oneDay(day);
}

function* rowOf(day: Day, today: Date, side: Side, clamp: boolean): Generator<Span> {
  switch (day.kind) {
    case 'period': {
      const count = day.ahead === undefined ? TRIES : 1;
      for (let step = 0; step < count; step++) {
        const ahead = day.ahead ?? step * side;
        yield { first: startOf(day.unit, today, ahead), next: startOf(day.unit, today, ahead + 1) };
      }
      return;
    }
    case 'year':
      return yield { first: new Date(day.year, 0, 1), next: new Date(day.year + 1, 0, 1) };
    case 'past': {
      const tomorrow = midnightAfter(today, 1);
      const first =
        day.unit === 'day' || day.unit === 'week'
          ? midnightAfter(tomorrow, -day.count * (day.unit === 'week' ? DAYS_IN_WEEK : 1))
          : new Date(
              today.getFullYear(),
              today.getMonth() - day.count * (day.unit === 'year' ? 12 : 1),
              today.getDate() + 1,
            );
      return yield { first, next: tomorrow };
    }
    case 'hijri':
      return yield* hijriSpans(day, today, side);
    case 'part':
      for (const whole of rowOf(day.of, today, side, clamp)) {
        const part = partIn(whole, day, clamp);
        if (part) yield part;
      }
  }
}

function moved({ first, next }: Span, { later = 0, over }: Day): Span {
  return over ? oneDay(next) : { first: midnightAfter(first, later), next: midnightAfter(next, later) };
}

/** Nearest first: of a row those that are not over yet, or those that have begun. None with a weekday that does not fit. */
export function* spansOf(day: Day, today: Date, side: Side, clamp = false): Generator<Span> {
  const { which, weekday } = day;
  const way = which === 'last' ? -1 : side;
  for (const span of rowOf(day, today, way, clamp)) {
    const isOut =
      way > 0
        ? (which === 'coming' ? span.first : span.next) <= today
        : (which === 'last' ? span.next : span.first) > today;
    if (isOut && !isFixed(day)) continue;
    if (weekday !== undefined && span.first.getDay() !== weekday) {
      // "Friday the 13th" was some time ago. One to come is rather a mistake.
      if (way > 0) return;
      continue;
    }
    yield moved(span, day);
  }
}

/** When something is to come: on the first day, or once that has begun on the last working day that is left. */
export function* daysToCome(day: Day, today: Date, clamp = false): Generator<Date> {
  for (const span of spansOf(day, today, 1, clamp)) {
    const left = daysOf(span).filter((date) => date >= today);
    const hasBegun = span.first <= today && left.length > 1;
    const working = hasBegun ? left.filter((date) => !weekendDays().includes(date.getDay())) : [];
    if (hasBegun) yield* working.length > 0 ? working.slice(-1) : left;
    else yield span.first;
  }
}
