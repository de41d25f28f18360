// Reads a time of day as it is said: "at 7:30 p.m.", "half past 4", "ten to five".
import { DAY_NAMES } from '../../basics/time.ts';
import { NUMBERS_BELOW_HUNDRED, spokenNumber } from '../../language/english-numbers.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { UNIT } from './in-a-while.ts';
import { SPACE_OR_HYPHEN, whole } from './pieces.ts';

type Suffix = 'am' | 'pm' | undefined;

export interface Clock {
  /** As it was said, up to 24. */
  hour: number;
  minute: number;
  suffix: Suffix;
  phrases: string[];
}

export interface ClockContext {
  now: number;
  /** The reading for alarms: an hour without "am" or "pm" is the next one on the clock's face. */
  soonest: boolean;
  /** The day was named, so that the hour need not be ahead today. */
  isFixedDay: boolean;
}

/** The words for the numbers that are wanted. */
function wordsFor(isWanted: (value: number) => boolean): string {
  const wanted = [...NUMBERS_BELOW_HUNDRED].filter(([, value]) => isWanted(value));
  return anyPhrase(
    wanted.map(([words]) => words),
    SPACE_OR_HYPHEN,
  );
}

const HOUR = String.raw`(?<hour>${wordsFor((value) => value >= 1 && value <= 12)}|\d{1,2})`;
const MINUTE_WORD = wordsFor((value) => value >= 10 && value < 60 && value % 5 === 0);
const MINUTE = String.raw`(?:[:.](?<minute>[0-5]\d)| (?<minuteWord>${MINUTE_WORD}|oh five))?`;
const O_CLOCK = String.raw`(?: ?o['’]?clock)?`;
const SUFFIX = String.raw`(?<suffix>[ap]\.m\.|[ap]\.?m)`;
const NOT_A_TIME = String.raw`(?!\s*(?:${UNIT}|people|of)(?!\p{L}))`;

/** A time ends before anything but a letter, a digit, or a colon or point with a digit behind it. */
function clockForm(pattern: string): RegExp {
  return new RegExp(String.raw`(?<![\p{L}\p{N}:.])${pattern}(?![\p{L}\p{N}]|[:.]\d)`, 'u');
}

const FRACTIONS = new Map([
  ['half', 30],
  ['quarter', 15],
]);
const MINUTES_ASIDE = String.raw`5|10|20|25|five|ten|twenty(?:[ -]five)?`;
/** The first that gives an hour counts. */
const CLOCK_FORMS = [
  clockForm(`(?:at )?(?:a )?(?<aside>half|quarter) (?<side>past|to) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at (?<aside>${MINUTES_ASIDE})(?: minutes)? (?<side>past|to) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at (?<aside>half) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at ${HOUR}${MINUTE}${O_CLOCK}(?: ?${SUFFIX})?`),
  clockForm(String.raw`(?<hour>\d{1,2})${MINUTE} ?${SUFFIX}`),
];
const FOR_CLOCK = clockForm(`for ${HOUR}${MINUTE}${O_CLOCK}(?: ?${SUFFIX})?${NOT_A_TIME}`);

const PART_OF_DAY = String.raw`\b(morning|afternoon|evening|tonight|night)`;
/** What may stand between a clock time and the part of the day that it belongs to. */
const BETWEEN = String.raw`(?:[\s,]|\b(?:in|at|on|the|this|next|every|each|today|tomorrow|${DAY_NAMES.join('|')}|please|remind me|wake me(?: up)?)\b)*`;
const NEAR_BEFORE = new RegExp(`${PART_OF_DAY}${BETWEEN}$`, 'i');
const NEAR_AFTER = new RegExp(String.raw`^${BETWEEN}${PART_OF_DAY}\b`, 'i');

/** "Tomorrow morning at 6" and "9 tonight" say which half of the day is meant. */
function halfOfDay(before: string, after: string, hour: number): { suffix: Suffix; phrases: string[] } {
  const part = NEAR_BEFORE.exec(before)?.[1] ?? NEAR_AFTER.exec(after)?.[1];
  const isNight = part?.endsWith('night');
  if (!part || hour < 1 || hour > 11 || (isNight && hour < 5)) return { suffix: undefined, phrases: [] };
  const phrases = [`in the ${part}`, `at ${part}`, part].filter((phrase) =>
    whole(phrase).test(before + after),
  );
  return { suffix: part === 'morning' ? 'am' : 'pm', phrases };
}

function minutesOf({ aside, minute = '0', minuteWord }: Record<string, string | undefined>): number {
  if (aside) return FRACTIONS.get(aside) ?? spokenNumber(aside);
  return spokenNumber(minuteWord?.replace('oh ', '') ?? minute);
}

/** The text is in lower case. With `soonest`, "for 7" counts too. */
export function readClock(text: string, soonest: boolean): Clock | null {
  for (const form of soonest ? [...CLOCK_FORMS, FOR_CLOCK] : CLOCK_FORMS) {
    const match = form.exec(text);
    if (!match) continue;
    const { hour: said = '', side, suffix } = match.groups ?? {};
    let hour = spokenNumber(said);
    if (hour > 24) continue;
    let minute = minutesOf(match.groups ?? {});
    if (side === 'to') {
      minute = 60 - minute;
      hour = hour === 1 ? 12 : (hour + 23) % 24;
    }
    const [phrase] = match;
    if (suffix) return { hour, minute, suffix: suffix.startsWith('a') ? 'am' : 'pm', phrases: [phrase] };
    const half = halfOfDay(text.slice(0, match.index), text.slice(match.index + phrase.length), hour);
    return { hour, minute, suffix: half.suffix, phrases: [phrase, ...half.phrases] };
  }
  return null;
}

export function timeOn(day: Date, { hour, minute }: { hour: number; minute: number }): number {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute).getTime();
}

/** The hour of the day that is meant. */
export function clockToHour(
  { hour, minute, suffix }: Omit<Clock, 'phrases'>,
  { now, soonest, isFixedDay }: ClockContext,
): number {
  if (suffix === 'am') return hour % 24 === 12 ? 0 : hour % 24;
  if (suffix === 'pm') return hour < 12 ? hour + 12 : hour % 24;
  if (hour === 0 || hour > 12) return hour % 24;
  const isAhead = (candidate: number) => timeOn(new Date(now), { hour: candidate, minute }) > now;
  if (soonest) {
    const morning = hour % 12;
    return !isFixedDay && !isAhead(morning) && isAhead(morning + 12) ? morning + 12 : morning;
  }
  if (hour === 12) return 12;
  return hour >= 7 && (isFixedDay || isAhead(hour)) ? hour : hour + 12;
}
