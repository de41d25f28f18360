// Works out which moment was meant. All times are those of the computer's time zone.
import { DAY_MS, HOUR_MS, MINUTE_MS, midnightAfter } from '../basics/time.ts';
import { calendarDistance } from '../notes/due-text.ts';
import type { Repeat } from '../notes/repeat.ts';
import type { Clock } from './grammar/clock.ts';
import { daysFromNow, isGone, isWeekday } from './grammar/calendar.ts';
import { lengthOf, shifted, UNITS } from './grammar/length.ts';
import type { Rhythm } from './grammar/repeat.ts';
import type { SaidTime } from './grammar/said-time.ts';
import { weekendDays } from './home.ts';
import { prayerOn } from './prayer-hours.ts';
import { daysToCome, isRamadan } from './spans.ts';
import type { PartOfDay, Prayer } from './words/time-words.ts';

export interface Moment {
  at: number;
  repeat: Repeat;
  /** The day of a monthly repeat, which a shorter month does not have. */
  monthDay?: number;
  /** A repeat was asked for that no reminder can hold. */
  onlyOnce?: true;
  /** It was to end some day, which no reminder does by itself. */
  endless?: true;
  /** After so many minutes or hours, whatever the clock shows by then. */
  fromNow?: true;
}

export interface Reading {
  now: number;
  /** For an alarm, an hour without its half of the day is the next one on the clock's face. */
  alarm?: boolean;
  /** An hour at which somebody is to be woken is one of the morning, unless it comes soon. */
  wakes?: boolean;
  /** The time that "an hour before" and "quarter past" belong to. */
  anchor?: number;
  /** What was asked for in the same breath comes then: "wake me up at six and remind me at seven". */
  follows?: number;
}

const USUAL_HOUR = 9;
/** A shorter month has it on its last day. */
const LAST_OF_MONTH = 31;
const HOURS: Record<PartOfDay, number> = {
  dawn: 5,
  morning: 9,
  noon: 12,
  afternoon: 14,
  closing: 17,
  evening: 18,
  night: 20,
  midnight: 24,
  breakfast: 8,
  iftar: 8,
  afterIftar: 9,
  dinner: 19,
  bedtime: 22,
};
const PART_OF_PRAYER: Record<Prayer, PartOfDay> = {
  fajr: 'dawn',
  sunrise: 'morning',
  dhuhr: 'noon',
  asr: 'afternoon',
  maghrib: 'evening',
  isha: 'night',
};

/** Nobody gets up before this hour. */
const NIGHT_ENDS = 4;
/** Who has not slept by now still means the coming morning by "tomorrow". From this hour on the first are up again. */
const FIRST_ARE_UP = 3;
const NOON = 12;
/** Between these hours an hour without its half of the day is expected, … */
const WAKING = { from: 7, to: 24 };
/** … or when it comes this soon. */
const SOON_MS = 3 * HOUR_MS;

interface TimeOfDay {
  hour: number;
  minute: number;
}

/** The hour may be 24 or more, for the night that follows. */
function momentOn(day: Date, { hour, minute }: TimeOfDay): number {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute).getTime();
}

/** "At 2 tonight" is after midnight; "at 11 at noon" before it. */
function hourInPart(hour: number, part: PartOfDay): number {
  const face = hour % 12;
  switch (part) {
    case 'dawn':
    case 'breakfast':
    case 'iftar':
    case 'afterIftar':
    case 'morning':
      return hour === 12 && part === 'morning' ? 12 : face;
    case 'noon':
      return face >= 10 ? face : face + 12;
    case 'night':
    case 'midnight':
      return face < 5 ? face + 24 : face + 12;
    case 'evening':
      return face === 0 ? 24 : face + 12;
    default:
      return face + 12;
  }
}

/** The hour that is certain from what was said, or null. */
function certainHour({ hour, half, hasZero }: Clock, part?: PartOfDay): number | null {
  if (half) return (hour % 12) + (half === 'pm' ? 12 : 0);
  if (hour === 0 || hour > 12) return hour;
  if (part) return hourInPart(hour, part);
  return hasZero ? hour : null;
}

/** «بعد الفطار»: in Ramadan that meal is at sunset. */
function withMealOn(day: Date, said: SaidTime): SaidTime {
  const { part, ...rest } = said;
  const isMeal = part?.part === 'iftar' || part?.part === 'afterIftar';
  return isMeal && isRamadan(day) ? { ...rest, prayer: { prayer: 'maghrib' } } : said;
}

/** When on the day, where its hour is certain or was left to what is usual. */
function certainTimeOn(day: Date, said: SaidTime): number | null {
  const { clock, part, prayer } = withMealOn(day, said);
  const told = part?.part ?? (prayer && PART_OF_PRAYER[prayer.prayer]);
  if (clock) {
    const hour = certainHour(clock, told);
    return hour === null ? null : momentOn(day, { hour, minute: clock.minute });
  }
  if (!prayer) return momentOn(day, { hour: told ? HOURS[told] : USUAL_HOUR, minute: 0 });
  const called = prayerOn(day, prayer.prayer);
  return prayer.shift ? shifted(called, prayer.shift.length, prayer.shift.side) : called;
}

/** On a day that was named: "Friday at 5" is in the afternoon, and an alarm for Friday at 5 before sunrise. */
export function usualTimeOn(day: Date, said: SaidTime, alarm = false): number {
  const certain = certainTimeOn(day, said);
  if (certain !== null || !said.clock) return certain ?? day.getTime();
  const { hour, minute } = said.clock;
  const isAfternoon = !alarm && hour < WAKING.from;
  return momentOn(day, { hour: isAfternoon ? hour + 12 : hour, minute });
}

/** The next time that the clock's face shows this, and that one expects to hear of. */
function nextOnFace({ hour, minute }: Clock, { now, alarm, wakes, follows = now }: Reading): number {
  const today = new Date(now);
  const times = [0, 12, 24, 36]
    .map((more) => momentOn(today, { hour: (hour % 12) + more, minute }))
    .filter((time) => time > now);
  const isExpected = (time: number) => {
    if (time - now <= SOON_MS) return true;
    const hourThen = new Date(time).getHours();
    return wakes ? hourThen >= NIGHT_ENDS && hourThen < NOON : alarm || hourThen >= WAKING.from;
  };
  const soonAfter = follows > now && times.find((time) => time > follows && time - follows <= SOON_MS);
  if (soonAfter) return soonAfter;
  // Nobody gets up at two in the night.
  return times.find(isExpected) ?? times[0] ?? now;
}

/** Today is not over yet, but its usual hour is. */
function laterToday(now: number): number {
  return Math.min(now + HOUR_MS, midnightAfter(new Date(now), 1).getTime() - MINUTE_MS);
}

function isToday({ day, part }: SaidTime): boolean {
  return daysFromNow(day) === 0 || (!day && part?.today === true);
}

/** Today, or for who has not slept yet, the day that is about to end. */
function startOfToday(now: number, { day }: SaidTime): Date {
  const isLate = new Date(now).getHours() < FIRST_ARE_UP && (daysFromNow(day) ?? 0) > 0;
  return midnightAfter(new Date(now), isLate ? -1 : 0);
}

/** The repeats that a reminder can hold; null for any other. */
function repeatOf({ every, count, weekdays }: Rhythm): Repeat | null {
  if (count === 2 && every === 'week' && (weekdays?.length ?? 1) === 1) return 'fortnightly';
  if (count !== 1) return null;
  if (weekdays) {
    if (weekdays.length === 1) return 'weekly';
    if (weekdays.length === 7) return 'daily';
    const weekend = weekendDays();
    const isWork = weekdays.length === 7 - weekend.length && weekdays.every((day) => !weekend.includes(day));
    return isWork ? 'weekdays' : null;
  }
  const held: Partial<Record<Rhythm['every'], Repeat>> = {
    day: 'daily',
    workday: 'weekdays',
    week: 'weekly',
    month: 'monthly',
  };
  return held[every] ?? null;
}

function* daysOf(said: SaidTime, now: number): Generator<Date> {
  const today = startOfToday(now, said);
  const { every, weekdays } = said.rhythm ?? {};
  const days = said.day && daysToCome(said.day, today, every === 'month');
  const isStart = !isWeekday(said.day) && (weekdays !== undefined || every === 'workday');
  if (days && !isStart) return yield* days;
  const weekend = every === 'workday' ? weekendDays() : [];
  // "Every Thursday starting next week". Else from yesterday, whose night may not be over.
  const first = days?.next().value ?? midnightAfter(today, -1);
  for (let ahead = 0; ahead <= 8; ahead++) {
    const day = midnightAfter(first, ahead);
    const weekday = day.getDay();
    if (weekdays ? weekdays.includes(weekday) : !weekend.includes(weekday)) yield day;
  }
}

/** "Every two hours" begins in two hours, and "every other week" in two weeks when no day was said. */
function firstOfSeveral(said: SaidTime, { now, alarm = false }: Reading): number | null {
  const { every, count = 1, weekdays } = said.rhythm ?? {};
  if (!every || every === 'workday' || weekdays || said.day) return null;
  const isWithinDay = every === 'hour' || every === 'minute' || every === 'second';
  // "Every eight hours starting at two"
  if (isWithinDay ? said.clock : count === 1) return null;
  const first = shifted(now, lengthOf(count, UNITS[every]));
  return first - now < DAY_MS ? first : usualTimeOn(new Date(first), said, alarm);
}

/** It has several days, or ends with this one. */
function isLong(day: SaidTime['day']): boolean {
  return (
    day !== undefined &&
    (day.kind !== 'part' || day.place < 0 || day.part === 'weekend' || day.part === 'month')
  );
}

/** Null for an hour of today that is past. */
function firstTime(said: SaidTime, reading: Reading): number | null {
  const { now, alarm = false } = reading;
  const today = isToday(said);
  const hasHour = Boolean(said.clock ?? said.prayer) || said.part?.part === 'noon';
  if (said.clock && (today || !(said.day ?? said.rhythm)) && certainTimeOn(new Date(now), said) === null) {
    const next = nextOnFace(said.clock, reading);
    return today && calendarDistance(next, now) !== 0 ? null : next;
  }
  for (const day of daysOf(said, now)) {
    const time = usualTimeOn(day, said, alarm);
    if (time > now) return today && calendarDistance(day.getTime(), now) > 0 ? null : time;
    const isLoose = !hasHour && (today || isLong(said.day));
    if (isLoose && calendarDistance(time, now) === 0) return laterToday(now);
  }
  return today && !hasHour ? laterToday(now) : null;
}

function afterLength(said: SaidTime, { now, alarm = false }: Reading): number | null {
  if (!said.length) return null;
  const at = shifted(now, said.length);
  return (said.clock ?? said.part ?? said.prayer) && at - now >= DAY_MS
    ? usualTimeOn(new Date(at), said, alarm)
    : at;
}

/** "In three hours" is a length of time; "in two days" is this hour of that day. */
function isFromNow(at: number, { offset, length }: SaidTime, now: number): boolean {
  return !offset && length !== undefined && !length.days && !length.months && at === shifted(now, length);
}

/** "An hour before", of a time that stands beside it or elsewhere. One that is over comes at once. */
function beforeAnother({ offset, ...own }: SaidTime, reading: Reading): number | null {
  const isOnlyClock = !own.day && !own.prayer && offset?.length.minutes === 0;
  const hasOwn = Object.keys(own).length > 0 && !isOnlyClock;
  // "An hour before the party tomorrow" does not say when that is.
  const isVague = hasOwn && !(own.clock ?? own.part ?? own.prayer ?? own.length);
  if (isVague && offset?.length.minutes) return null;
  const anchor = hasOwn ? momentOf(own, reading)?.at : reading.anchor;
  if (!offset || anchor === undefined) return null;
  const at = shifted(anchor, offset.length, offset.side);
  return Math.max(
    (own.clock ?? own.part) && isOnlyClock ? usualTimeOn(new Date(at), own, false) : at,
    reading.now + MINUTE_MS,
  );
}

/** "At quarter past". "It is at three, remind me at quarter to" comes before it. */
function nextPastHour(minute: number, { now, anchor = now }: Reading): number {
  const inHour = new Date(anchor).setMinutes(minute, 0, 0);
  const isBefore = minute > 30 && inHour - HOUR_MS > now;
  if (anchor !== now && isBefore) return inHour - HOUR_MS;
  return inHour > anchor ? inHour : inHour + HOUR_MS;
}

/** "This time tomorrow", "this time next week" */
function withTimeOfNow({ sameTime, ...said }: SaidTime, now: number): SaidTime {
  if (!sameTime) return said;
  const { day, ...rest } = said;
  if (day?.kind === 'period' && day.unit !== 'day')
    return { ...rest, length: lengthOf(day.ahead ?? 0, UNITS[day.unit]) };
  const date = new Date(now);
  const hour = date.getHours();
  const half = hour < 12 ? 'am' : 'pm';
  return { ...said, clock: { hour: hour % 12 || 12, minute: date.getMinutes(), half, doubt: 'none' } };
}

function timeOf(said: SaidTime, reading: Reading): number | null {
  if (said.offset) return beforeAnother(said, reading);
  if (said.pastHour !== undefined) return nextPastHour(said.pastHour, reading);
  return afterLength(said, reading) ?? firstOfSeveral(said, reading) ?? firstTime(said, reading);
}

/** One for each of several weekdays, since a reminder comes again on one of them, on all working days or every day. */
export function momentsOf(said: SaidTime, reading: Reading): Moment[] {
  const { rhythm } = said;
  const { weekdays = [] } = rhythm ?? {};
  const isHeld = !rhythm || weekdays.length < 2 || rhythm.count > 2 || repeatOf(rhythm) !== null;
  const each = isHeld ? [said] : weekdays.map((day) => ({ ...said, rhythm: { ...rhythm, weekdays: [day] } }));
  return each
    .flatMap((time) => momentOf(time, reading) ?? [])
    .toSorted((first, second) => first.at - second.at);
}

/** Null when the words name no time to come. */
export function momentOf(said: SaidTime, reading: Reading): Moment | null {
  if (isGone(said.day)) return null;
  if (said.sameTime && !(said.day ?? said.rhythm ?? said.length)) return null;
  const at = timeOf(withTimeOfNow(said, reading.now), reading);
  if (at === null) return null;
  const { day, rhythm } = said;
  const date = day?.kind === 'part' && day.part === 'day' ? day.place : undefined;
  // "The first Monday of every month" is no date.
  const isHeld = rhythm?.every !== 'month' || !day || date !== undefined || isWeekday(day);
  const repeat = rhythm ? (isHeld ? repeatOf(rhythm) : null) : 'none';
  const monthDay = repeat === 'monthly' && date !== undefined ? (date < 0 ? LAST_OF_MONTH : date) : undefined;
  return {
    at,
    repeat: repeat ?? 'none',
    ...(monthDay !== undefined && { monthDay }),
    ...(repeat === null && { onlyOnce: true }),
    ...(repeat !== null && said.rhythm?.ends && { endless: true }),
    ...(isFromNow(at, said, reading.now) && { fromNow: true }),
  };
}
