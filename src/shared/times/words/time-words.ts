// What a language needs to say for the grammar of times to read it. English and Arabic each fill in one such table, and
// the grammar reads both at once, so a sentence may mix them.

export type Unit = 'second' | 'minute' | 'hour' | 'day' | 'week' | 'month' | 'year';

export type Prayer = 'fajr' | 'sunrise' | 'dhuhr' | 'asr' | 'maghrib' | 'isha';

export type PartOfDay =
  | 'dawn'
  | 'morning'
  | 'noon'
  | 'afternoon'
  | 'closing'
  | 'evening'
  | 'night'
  | 'midnight'
  | 'breakfast'
  /** «الفطار» is breakfast, and in Ramadan the meal at sunset. */
  | 'iftar'
  | 'afterIftar'
  | 'dinner'
  | 'bedtime';

/** The month counts from 0. */
export type HijriDate = readonly [day: number, month: number];

/** After Ramadan and after the pilgrimage. */
export const EIDS = [
  [1, 9],
  [10, 11],
] as const satisfies HijriDate[];

/** Phrases with one meaning, with commas between them. */
export type Row<Value> = readonly [phrases: string, value: Value];

export interface TimeWords {
  /** Days from today. */
  day: readonly Row<number>[];
  /** 0 is Sunday. */
  weekday: readonly Row<number>[];
  /** Only beside another word for a time, since these are numbers too. */
  weekdayBeside: readonly Row<number>[];
  /** "Mondays", which come again each week. */
  weekdays: readonly Row<number>[];
  /** Only behind "every". */
  weekdayEach: readonly Row<number>[];
  /** From 0. */
  month: readonly Row<number>[];
  number: readonly Row<number>[];
  /** "A" and "a couple of", which count and are no hour. */
  count: readonly Row<number>[];
  /** An hour by a name that no other number has. */
  namedHour: readonly Row<number>[];
  /** A day of the month, or one of several weekdays. */
  ordinal: readonly Row<number>[];
  /** Of an hour, in minutes. */
  fraction: readonly Row<number>[];
  unit: readonly Row<Unit>[];
  /** Of more than one. */
  units: readonly Row<Unit>[];
  /** Words that are a length by themselves. */
  length: readonly Row<readonly [count: number, unit: Unit]>[];
  part: readonly Row<PartOfDay>[];
  /** Only beside another word for a time. */
  partBeside: readonly Row<PartOfDay>[];
  /** Things that are done at their hour. They are a time only behind "at", "before" or "after". */
  partLed: readonly Row<PartOfDay>[];
  /** Of this very day. */
  partToday: readonly Row<PartOfDay>[];
  /** The prayers and sunrise, which are also hours, and "prayer" itself. */
  prayer: readonly Row<Prayer>[];
  praying: string;
  fridayPrayer: string;
  halfOfDay: readonly Row<'am' | 'pm'>[];
  /** Minutes of an hour that was named before: "at quarter past". */
  pastHour: readonly Row<number>[];
  /** The time of day that it is now. */
  sameTime: string;
  /** "Next week" and the like: how many weeks, months or years ahead. */
  period: readonly Row<readonly [unit: 'week' | 'month' | 'year', ahead: number]>[];
  /** A repeat in a word of its own, and parts of the day that come again: "in the mornings". */
  repeat: readonly Row<
    readonly [count: number, every: 'hour' | 'day' | 'workday' | 'week' | 'month' | 'year']
  >[];
  partEach: readonly Row<PartOfDay>[];
  weekends: string;

  /** Before a clock time. */
  at: string;
  /** Before a clock time, and before much else. */
  near: string;
  /** Of those the ones that also stand before what is counted or named: "a table for four", "pages 4 to 9". */
  counting: string;
  /** Nouns whose number is a name: "chapter five", "رقم ٧". */
  numbered: string;
  /** Behind an hour: "o'clock". */
  oClock: string;
  past: string;
  to: string;
  /** "And a quarter", and where only a part of an hour can follow. */
  plus: string;
  plusPart: string;
  less: string;
  half: string;
  /** Between a number and its unit: "five more minutes". */
  more: string;
  /** Behind "before", what parts it from the length: "قبلها بساعه". */
  by: string;
  /** Before a day. */
  on: string;
  the: string;
  of: string;
  /** Before the number of a year: «سنه 2027» */
  yearLead: string;
  /** Hours by the name of their time: "quarter to noon". */
  hourByName: readonly Row<number>[];
  this: string;
  next: string;
  /** Behind a weekday: the next one, and the one after that. */
  coming: string;
  afterNext: string;
  weekend: string;
  end: string;
  start: string;
  mid: string;
  last: string;
  /** Behind what is last. */
  lastAfter: string;
  /** Before a day, a week or a number of them that is over: "last Friday", "the past three days". */
  lastOne: string;
  /** Behind it: "the last few days". */
  few: string;
  /** Behind it, for the one before: "the Tuesday before last". */
  beforeLast: string;
  recently: string;
  /** Before a number that is a day of the month: "يوم 25". */
  dayNumber: string;
  /** By its first month, from 0. */
  season: readonly Row<number>[];
  /** Before two numbers that are a day and a month. */
  monthByNumber: string;
  /** Between them: «عشره علي تلاته» */
  ofMonthByNumber: string;
  /** Before the number of a month: «شهر سبعه» */
  monthNumber: string;
  /** Days with a name, as their day and their month from 0. */
  feast: readonly Row<readonly [day: number, month: number]>[];
  /** Months of the Hijri calendar, from 0, and its feasts. */
  hijriMonth: readonly Row<number>[];
  hijriFeast: readonly Row<readonly HijriDate[]>[];
  /** Before a month without a day: "in March". */
  inMonth: string;
  /** Days that are over: "yesterday", and what stands before or behind a weekday: "last Friday". */
  gone: readonly Row<number>[];
  goneNight: string;
  goneAfter: string;
  /** Behind and before a length: "two days ago", «من يومين» */
  ago: string;
  agoLead: string;
  workday: string;
  /** Before a length that counts from now. */
  in: string;
  fromNow: string;
  /** Before a number that can only mean minutes: "ping me in five". */
  inMinutes: string;
  /** Behind a length: so much longer. */
  extra: string;
  /** Behind a length or a time that is not meant exactly: "or so". */
  roughly: string;
  /** A length that nobody measures, after "in": "a bit". */
  aBit: string;
  before: string;
  after: string;
  /** What "an hour before" may leave unsaid. */
  that: string;
  /** The day before another, and what stands before a part of it: "the previous evening". */
  previous: string;
  previousPart: string;
  /** Before a feast, for the evening before it. */
  eveOf: string;
  /** The day of another time: "on the day at noon". */
  sameDay: string;
  every: string;
  /** Before the names of several days: «ايام الحد و التلات» */
  daysOf: string;
  except: string;
  /** "Once" and "twice", before "a day". */
  times: readonly Row<number>[];
  /** "First" before a weekday, where that differs from the day of a month. */
  place: readonly Row<number>[];
  /** What is rather a pronoun than an hour. */
  one: string;
  timesWord: string;
  per: string;
  other: string;
  from: string;
  /** Before a day from which on something lasted until now. */
  since: string;
  /** Before the day with which a period ends, and whether it still belongs to it. */
  limit: readonly Row<'until' | 'before'>[];
  until: string;
  /** Where it can only be the end of a repeat. */
  untilThen: string;
  between: string;
  /** "Five or ten minutes" */
  or: string;
  and: string;
  /** What follows was said of the past, or of a change: "instead of six". */
  insteadOf: string;
  /** Behind a part of the day that is a greeting. */
  greeting: string;
  /** "No, sorry, …": what follows takes the place of what was said. */
  rather: string;
  /** What a time is followed by when the sentence goes on to say what for. */
  purpose: string;
  /** Behind an ordinal that is no day of the month. */
  noDay: string;
}
