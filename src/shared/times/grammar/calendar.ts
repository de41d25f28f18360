// The days of a calendar as they are named: each is a part of a longer time, as the last Friday is of March and March of a year.
// "Friday" is one of any week, so it is a row of days, and which one was meant is not decided here.
import type { HijriDate } from '../words/time-words.ts';

export type Period = 'week' | 'month' | 'year';

interface Choice {
  /** "The coming Friday" is not today, and "last Friday" the latest before today. */
  which?: 'coming' | 'last';
  /** So many days after it: "a week on Friday". */
  later?: number;
  /** The first day behind it: "after the weekend". */
  over?: true;
  /** The weekday that was said with a date. Both must agree. */
  weekday?: number;
}

/** Without `ahead` it is any day, week, month or year. */
interface Counted extends Choice {
  kind: 'period';
  unit: 'day' | Period;
  /** From now: last week is -1. */
  ahead?: number;
}

/** The two halves, three thirds or four quarters of a month or a year. */
export type Share = 'half' | 'third' | 'quarter';

/** The first or second of a longer time, where -1 is the last. A weekday is its number, as `getDay` counts. */
export interface Part extends Choice {
  kind: 'part';
  part: 'day' | 'workday' | 'week' | 'weekend' | 'month' | Share | number;
  place: number;
  of: Day;
  /** "Early in March" means its first days, and the first one where only one can be meant. */
  third?: 1 | 2 | 3;
  /** So many of them: the summer is three months long. */
  count?: number;
}

export type Day =
  | Counted
  | Part
  | ({ kind: 'year'; year: number } & Choice)
  /** The last three days, weeks or months, up to and with today. */
  | ({ kind: 'past'; unit: 'day' | Period; count: number } & Choice)
  /** The nearest of these, or a whole month from there on. */
  | ({ kind: 'hijri'; dates: readonly HijriDate[]; isMonth?: true } & Choice);

export const any = (period: Period): Day => ({ kind: 'period', unit: period });
export const partOf = (of: Day, part: Part['part'], place = 1): Part => ({ kind: 'part', part, place, of });
export const inDays = (ahead: number): Day => ({ kind: 'period', unit: 'day', ahead });
/** From 0 for January */
export const monthOf = (month: number, of = any('year')) => partOf(of, 'month', month + 1);

/** How long what was said is, as far as something can be a part of it. */
export function lengthOf(day: Day): Period | null {
  if (day.kind === 'year') return 'year';
  if (day.kind === 'period') return day.unit === 'day' ? null : day.unit;
  return day.kind === 'part' && (day.part === 'month' || day.part === 'week') ? day.part : null;
}

/** "Friday" "next week", "the first Monday" "in March", "14 April" "2027". Null where the one is no part of the other. */
export function within(day: Day, whole: Day): Day | null {
  if (day.kind !== 'part' || day.which) return null;
  const isOpen = day.of.kind === 'period' && day.of.ahead === undefined;
  if (!isOpen) {
    const outer = within(day.of, whole);
    return outer && { ...day, of: outer };
  }
  return lengthOf(day.of) === lengthOf(whole) ? { ...day, of: whole } : null;
}

/** It is one time, and not one of a row: "next Friday", "14 March 2028", "last week". */
export const isFixed = (day: Day): boolean =>
  day.kind === 'part'
    ? isFixed(day.of)
    : day.kind !== 'hijri' && (day.kind !== 'period' || day.ahead !== undefined);

/** It has a date, as "early in March" and "Eid" have not. */
export function isOneDay(day: Day): boolean {
  if (day.kind !== 'part') return daysFromNow(day) !== undefined;
  const isVague = day.third !== undefined && day.third < 3 && lengthOf(day.of) !== 'week';
  return !isVague && (typeof day.part === 'number' || ['day', 'workday', 'weekend'].includes(day.part));
}

/** So many days from today: 0 is today. */
export const daysFromNow = (day: Day | undefined): number | undefined =>
  day?.kind === 'period' && day.unit === 'day' ? day.ahead : undefined;

/** "Yesterday", "last Friday", "last week" */
export const isGone = (day: Day | undefined): boolean =>
  day !== undefined &&
  (day.which === 'last' || day.kind === 'past' || (day.kind === 'period' && (day.ahead ?? 0) < 0));

/** "The 22nd", and no weekday */
export const isDate = (day: Day): boolean => day.kind === 'part' && day.part === 'day';

export const isWeekday = (day: Day | undefined): boolean =>
  day?.kind === 'part' && typeof day.part === 'number' && lengthOf(day.of) === 'week';
