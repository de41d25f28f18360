// The days that were meant, nearest first: "Friday" is this one, or the one after when its hour is past.
import { lazy } from '../basics/lazy.ts';
import { midnightAfter } from '../basics/time.ts';
import type { Day, Period } from './grammar/day.ts';
import { weekendDays, workingDays } from './home.ts';

const DAYS_IN_WEEK = 7;
const MONTHS_IN_YEAR = 12;
/** Among so many months or years there is one with a 31st, or with a 29 February. */
const TRIES = 9;

/** "The coming Friday" is not today. */
const EARLIEST = { nearest: 0, coming: 1 };

type Kind<Name> = Extract<Day, { kind: Name }>;

function* everyDay(from: Date, step = 1): Generator<Date> {
  for (let count = 0; ; count += step) yield midnightAfter(from, count);
}

/** Weeks begin when the weekend is over: on Monday in London, on Sunday in Cairo. */
export function startOfWeek(today: Date, weeksAhead: number): Date {
  const weekend = weekendDays();
  const first = workingDays().find((day) => weekend.includes((day + 6) % DAYS_IN_WEEK)) ?? 1;
  const since = (today.getDay() - first + DAYS_IN_WEEK) % DAYS_IN_WEEK;
  return midnightAfter(today, weeksAhead * DAYS_IN_WEEK - since);
}

function firstFrom(from: Date, weekday: number): Date {
  return midnightAfter(from, (weekday - from.getDay() + DAYS_IN_WEEK) % DAYS_IN_WEEK);
}

function* weekdays({ weekday, which, weeks = 0 }: Kind<'weekday'>, today: Date): Generator<Date> {
  if (which === 'next') return yield firstFrom(startOfWeek(today, 1 + weeks), weekday);
  const earliest = EARLIEST[which] + weeks * DAYS_IN_WEEK;
  yield* everyDay(firstFrom(midnightAfter(today, earliest), weekday), DAYS_IN_WEEK);
}

function lastDayOf(year: number, month: number): number {
  return new Date(year, month + 1, 0).getDate();
}

/** With `clamp`, a shorter month has it on its last day. */
function* dates(
  { day, month, year, ahead, orLast }: Kind<'date'>,
  today: Date,
  clamp: boolean,
): Generator<Date> {
  for (let count = 0; count < TRIES; count++) {
    const inYear = year ?? today.getFullYear() + (month === undefined ? 0 : count);
    const inMonth = month ?? today.getMonth() + (ahead || count);
    const last = lastDayOf(inYear, inMonth);
    if (day <= last || clamp || orLast) yield new Date(inYear, inMonth, Math.min(day, last));
    if (year !== undefined || ahead) return;
  }
}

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

function* hijriDates({ dates: wanted }: Kind<'hijri'>, today: Date): Generator<Date> {
  for (let ahead = 0; ahead <= DAYS_IN_HIJRI_YEAR; ahead++) {
    const date = midnightAfter(today, ahead);
    const [day, month] = [hijriPart(date, 'day'), hijriPart(date, 'month')];
    if (wanted.some(([inMonth, month0]) => inMonth === day && month0 + 1 === month)) yield date;
  }
}

/** The last working day: Friday in London, Thursday in Cairo. */
function endOfWeek(start: Date): Date {
  const weekend = weekendDays();
  const days = Array.from({ length: DAYS_IN_WEEK }, (_, day) => midnightAfter(start, day));
  const free = days.findIndex((day) => weekend.includes(day.getDay()));
  return days[free - 1] ?? midnightAfter(start, DAYS_IN_WEEK - 1);
}

function edgeOf({ edge, period }: Kind<'edge'>, today: Date, ahead: number): Date {
  const isStart = edge === 'start';
  if (period === 'week') return isStart ? startOfWeek(today, ahead) : endOfWeek(startOfWeek(today, ahead));
  const months = period === 'year' ? MONTHS_IN_YEAR : 1;
  const first = period === 'year' ? 0 : today.getMonth();
  return new Date(today.getFullYear(), first + (ahead + (isStart ? 0 : 1)) * months, isStart ? 1 : 0);
}

/** "The end of the month" is that of the next one once this one's is over. */
function* edges(day: Kind<'edge'>, today: Date): Generator<Date> {
  yield edgeOf(day, today, day.ahead);
  yield edgeOf(day, today, day.ahead + 1);
}

function* weekends({ ahead, over }: Kind<'weekend'>, today: Date): Generator<Date> {
  const weekend = weekendDays();
  const isFree = (day: Date) => weekend.includes(day.getDay());
  for (const day of everyDay(ahead ? startOfWeek(today, ahead) : today))
    if (over ? isFree(midnightAfter(day, -1)) && !isFree(day) && day > today : isFree(day)) yield day;
}

/** The days of a week, month or year. */
function daysOf(
  period: Period,
  today: Date,
  ahead: number,
  { month = today.getMonth(), year = today.getFullYear() }: Pick<Kind<'placed'>, 'month' | 'year'> = {},
): Date[] {
  const [first, end] =
    period === 'week'
      ? [startOfWeek(today, ahead), startOfWeek(today, ahead + 1)]
      : period === 'month'
        ? [new Date(year, month + ahead, 1), new Date(year, month + ahead + 1, 1)]
        : [new Date(year + ahead, 0, 1), new Date(year + ahead + 1, 0, 1)];
  const days: Date[] = [];
  for (let day = first; day < end; day = midnightAfter(day, 1)) days.push(day);
  return days;
}

/** Of this week, month or year, and once that is over of the next. */
function* placedDays(
  { place, weekday, period, ahead, ...named }: Kind<'placed'>,
  today: Date,
): Generator<Date> {
  const weekend = weekendDays();
  const isMeant = (day: Date) =>
    weekday === 'workday' ? !weekend.includes(day.getDay()) : day.getDay() === weekday;
  const step = named.month === undefined ? 1 : MONTHS_IN_YEAR;
  const periods = period
    ? [ahead, ...(named.year === undefined ? [ahead + step] : [])].map((to) =>
        daysOf(period, today, to, named),
      )
    : [Array.from({ length: 2 * DAYS_IN_WEEK }, (_, days) => midnightAfter(today, days + 1))];
  for (const days of periods) {
    const day = days.filter(isMeant).at(place < 0 ? place : place - 1);
    if (day) yield day;
  }
}

/** None for a day that is over. With `clamp`, "the 31st" of a shorter month is its last day. */
export function* possibleDays(day: Day, today: Date, clamp = false): Generator<Date> {
  switch (day.kind) {
    case 'ahead':
      return yield midnightAfter(today, day.days);
    case 'weekday':
      return yield* weekdays(day, today);
    case 'date':
      return yield* dates(day, today, clamp);
    case 'hijri':
      return yield* hijriDates(day, today);
    case 'edge':
      return yield* edges(day, today);
    case 'weekend':
      return yield* weekends(day, today);
    case 'placed':
      return yield* placedDays(day, today);
    case 'gone':
  }
}
