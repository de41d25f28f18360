// Reads when something is to happen from what the user said: "tomorrow at 9", "every weekday", "in 10 minutes". All
// times are those of the computer's time zone.
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../basics/time.ts';
import { hasArabic, normalizeArabic } from '../../language/arabic.ts';
import { NUMBERS_BELOW_HUNDRED } from '../../language/english-numbers.ts';
import { collapseSpaces } from '../../text/strings.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { isWeekend, type Repeat } from '../repeat.ts';
import { arabicTime } from './arabic-time.ts';
import { calendarDate, momentOn } from './calendar-date.ts';
import { whole } from './pieces.ts';

export interface SpokenTime {
  at: number;
  repeat: Repeat;
  /** The words that gave the time. */
  phrases: string[];
}

export interface WhenOptions {
  /** The reading for alarms: an hour without "am" or "pm" is the next one on the clock's face. */
  soonest?: boolean;
}

type Suffix = 'am' | 'pm' | undefined;

const WEEKDAYS = ['sunday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday', 'saturday'];
const WEEKDAY = WEEKDAYS.join('|');

const REPEAT_CUES: readonly { cue: RegExp; repeat: Repeat }[] = [
  { cue: whole('every week ?day|every working day|on week ?days'), repeat: 'weekdays' },
  { cue: whole('every month'), repeat: 'monthly' },
  { cue: whole('monthly'), repeat: 'monthly' },
  { cue: whole('every week'), repeat: 'weekly' },
  { cue: whole('weekly'), repeat: 'weekly' },
  { cue: whole(`every (?:${WEEKDAY})`), repeat: 'weekly' },
  { cue: whole('every (?:day|morning|afternoon|evening|night)'), repeat: 'daily' },
  { cue: whole('each (?:day|morning|afternoon|evening|night)'), repeat: 'daily' },
  { cue: whole('daily'), repeat: 'daily' },
];

const COUNTS = new Map([
  ...NUMBERS_BELOW_HUNDRED,
  ...Object.entries({ a: 1, an: 1, 'a couple': 2, 'a couple of': 2, 'a few': 3 }),
]);
const SPACE_OR_HYPHEN = '[ -]';

function numberOf(said: string): number {
  return COUNTS.get(said.replace('-', ' ')) ?? Number(said);
}

/** The words for the numbers that are wanted. */
function wordsFor(isWanted: (value: number) => boolean): string {
  const wanted = [...NUMBERS_BELOW_HUNDRED].flatMap(([words, value]) => (isWanted(value) ? [words] : []));
  return anyPhrase(wanted, SPACE_OR_HYPHEN);
}

const UNIT_MS = new Map(
  Object.entries({
    second: SECOND_MS,
    sec: SECOND_MS,
    minute: MINUTE_MS,
    min: MINUTE_MS,
    hour: HOUR_MS,
    hr: HOUR_MS,
    day: DAY_MS,
    week: 7 * DAY_MS,
    fortnight: 14 * DAY_MS,
  }),
);
const UNIT_MONTHS = new Map([
  ['month', 1],
  ['year', 12],
]);
const UNIT = `(?:${[...UNIT_MS.keys(), ...UNIT_MONTHS.keys()].join('|')})s?`;
const COUNT = String.raw`(?<count>${anyPhrase(COUNTS.keys(), SPACE_OR_HYPHEN)}|\d{1,4}(?:\.\d)?)`;
const PARTS = new Map([
  ['half', 0.5],
  ['quarter', 0.25],
  ['three quarters', 0.75],
]);
/** "Half an hour", "two and a half hours", "an hour and a half", "1 hour and 20 minutes". */
const AMOUNT = [
  `(?:(?:an? )?(?<part>${anyPhrase(PARTS.keys())})(?: of)?(?: an?)? hour`,
  `|${COUNT}(?<half> and a half)? (?<unit>${UNIT})`,
  String.raw`(?:(?: and)? a (?<more>half|quarter)(?! (?:an?|of) )`,
  String.raw`|(?: and)? (?<minutes>\d{1,2}|${wordsFor((value) => value > 0)}) min(?:ute)?s?)?)`,
].join('');
const IN_A_WHILE = [whole(`in ${AMOUNT}(?: from now)?`), whole(`${AMOUNT} from now`)];
const FOR_A_WHILE = whole(`for ${AMOUNT}`);

const HOUR = `(?<hour>${wordsFor((value) => value >= 1 && value <= 12)}|\\d{1,2})`;
const FIVES = (value: number) => value >= 10 && value < 60 && value % 5 === 0;
const MINUTE = String.raw`(?:[:.](?<minute>[0-5]\d)| (?<minuteWord>${wordsFor(FIVES)}|oh five))?`;
const SUFFIX = String.raw`(?<suffix>[ap]\.m\.|[ap]\.?m)`;
const O_CLOCK = String.raw`(?: ?o['’]?clock)?`;
/** A time ends before anything but a letter, a digit, or a colon or point with a digit behind it. */
const TIME_END = String.raw`(?![\p{L}\p{N}]|[:.]\d)`;
const NOT_A_TIME = String.raw`(?!\s*(?:${UNIT}|months?|years?|people|of)(?!\p{L}))`;

function clockForm(pattern: string): RegExp {
  return new RegExp(String.raw`(?<![\p{L}\p{N}:.])${pattern}${TIME_END}`, 'u');
}

/** Before or after the hour. */
const MINUTES_ASIDE = String.raw`5|10|20|25|five|ten|twenty(?:[ -]five)?`;
/** The first that gives an hour counts. */
const CLOCK_FORMS = [
  clockForm(`(?:at )?(?:a )?(?<part>half|quarter) (?<side>past|to) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at (?<part>${MINUTES_ASIDE})(?: minutes)? (?<side>past|to) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at (?<part>half) ${HOUR}(?: ?${SUFFIX})?`),
  clockForm(`at ${HOUR}${MINUTE}${O_CLOCK}(?: ?${SUFFIX})?`),
  clockForm(String.raw`(?<hour>\d{1,2})${MINUTE} ?${SUFFIX}`),
];
const FOR_CLOCK = clockForm(`for ${HOUR}${MINUTE}${O_CLOCK}(?: ?${SUFFIX})?${TIME_END}${NOT_A_TIME}`);

const PARTS_OF_DAY = new Map([
  ['morning', 9],
  ['afternoon', 14],
  ['evening', 18],
  ['noon', 12],
  ['midday', 12],
  ['midnight', 0],
]);
const TONIGHT_HOUR = 20;
const DEFAULT_HOUR = 9;
/** "Night" is a time only beside its day. */
const PART_OF_DAY = whole(
  `(?:this )?(?<part>${[...PARTS_OF_DAY.keys()].join('|')})|(?<=(?:today|tomorrow|${WEEKDAY}) )(?<night>night)`,
);

const DAY_WORD = whole('(?:the )?day after tomorrow|tomorrow|tonight|today');
const WEEKDAY_WORD = whole(`(?:next |this |on )?(?<day>${WEEKDAY})`);
const NEXT_WEEKDAY = whole(`next (?<day>${WEEKDAY})`);
const EVERY_WEEKDAY = whole(`every (?<day>${WEEKDAY})`);

/** What may stand between a clock time and the part of the day that it belongs to. */
const BETWEEN = String.raw`(?:[\s,]|\b(?:in|at|on|the|this|next|every|each|today|tomorrow|${WEEKDAY}|please|remind me|wake me(?: up)?)\b)*`;
const NEAR_BEFORE = new RegExp(`\\b(morning|afternoon|evening|tonight|night)${BETWEEN}$`);
const NEAR_AFTER = new RegExp(`^${BETWEEN}\\b(morning|afternoon|evening|tonight|night)\\b`);

interface Clock {
  hour: number;
  minute: number;
  suffix: Suffix;
  phrases: string[];
}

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

const minutesAside = (part: string) => 60 * (PARTS.get(part) ?? 0) || numberOf(part);

function readClock(text: string, soonest: boolean): Clock | null {
  for (const form of soonest ? [...CLOCK_FORMS, FOR_CLOCK] : CLOCK_FORMS) {
    const match = form.exec(text);
    if (!match) continue;
    const { hour: said = '', minute = '0', minuteWord, suffix, part, side } = match.groups ?? {};
    let hour = numberOf(said);
    if (hour > 24) continue;
    let minutes = part ? minutesAside(part) : numberOf(minuteWord?.replace('oh ', '') ?? minute);
    if (side === 'to') {
      minutes = 60 - minutes;
      hour = hour === 1 ? 12 : (hour + 23) % 24;
    }
    if (suffix) {
      const half = suffix.startsWith('a') ? 'am' : 'pm';
      return { hour, minute: minutes, suffix: half, phrases: [match[0]] };
    }
    const half = halfOfDay(text.slice(0, match.index), text.slice(match.index + match[0].length), hour);
    return { hour, minute: minutes, suffix: half.suffix, phrases: [match[0], ...half.phrases] };
  }
  return null;
}

function timeOn(day: Date, hour: number, minute: number): number {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour, minute).getTime();
}

function daysOn(day: Date, days: number): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate() + days);
}

interface ClockContext {
  now: number;
  soonest: boolean;
  /** The day was named, so that the hour need not be ahead today. */
  isFixedDay: boolean;
}

/** The hour of the day that is meant. */
function clockToHour({ hour, minute, suffix }: Clock, { now, soonest, isFixedDay }: ClockContext): number {
  if (suffix === 'am') return hour % 24 === 12 ? 0 : hour % 24;
  if (suffix === 'pm') return hour < 12 ? hour + 12 : hour % 24;
  if (hour === 0 || hour > 12) return hour % 24;
  const isAhead = (candidate: number) => timeOn(new Date(now), candidate, minute) > now;
  if (soonest) {
    const morning = hour % 12;
    return !isFixedDay && !isAhead(morning) && isAhead(morning + 12) ? morning + 12 : morning;
  }
  if (hour === 12) return 12;
  return hour >= 7 && (isFixedDay || isAhead(hour)) ? hour : hour + 12;
}

/** For a day that is named without a clock time. */
function hourOfPart(part: RegExpExecArray | null, dayWord: string | undefined): number {
  const { part: name = '', night } = part?.groups ?? {};
  return PARTS_OF_DAY.get(name) ?? (dayWord === 'tonight' || night ? TONIGHT_HOUR : DEFAULT_HOUR);
}

function weekdayFrom(date: Date, name: string): Date {
  return daysOn(date, (WEEKDAYS.indexOf(name) - date.getDay() + 7) % 7);
}

/** The first of the dates, `step` days apart, that is not out of the question. */
function firstDate(from: Date, step: number, isOut: (date: Date) => boolean): Date {
  let date = from;
  while (isOut(date)) date = daysOn(date, step);
  return date;
}

/** A month from now is the same day of the next one. */
function laterBy(count: number, unit: string, now: number): number {
  const months = UNIT_MONTHS.get(unit);
  if (months) return new Date(now).setMonth(new Date(now).getMonth() + Math.round(count * months));
  return now + count * (UNIT_MS.get(unit) ?? 0);
}

function afterAWhile(text: string, now: number, soonest: boolean): SpokenTime | null {
  const forms = soonest ? [...IN_A_WHILE, FOR_A_WHILE] : IN_A_WHILE;
  const match = forms.map((form) => form.exec(text)).find(Boolean);
  if (!match) return null;
  const { part = '', count = '', half = '', unit = 'hour', more = '', minutes = '0' } = match.groups ?? {};
  const amount = part ? (PARTS.get(part) ?? 0) : numberOf(count) + (half ? 0.5 : 0) + (PARTS.get(more) ?? 0);
  const at = laterBy(amount, unit.replace(/s$/, ''), now) + numberOf(minutes) * MINUTE_MS;
  return { at, repeat: 'none', phrases: [match[0]] };
}

export function repeatCue(text: string): { repeat: Repeat; phrase: string } | null {
  for (const { cue, repeat } of REPEAT_CUES) {
    const phrase = cue.exec(text)?.[0];
    if (phrase) return { repeat, phrase };
  }
  return null;
}

/** "Monday the 12th" is one day, and "on Monday about the bill of 20 March" is not that of the bill. */
function isOn(weekday: string | undefined, at: number): boolean {
  return !weekday || WEEKDAYS[new Date(at).getDay()] === weekday;
}

/** "In two days at six" */
function atItsClock(time: SpokenTime, text: string, now: number): SpokenTime {
  const [words = ''] = time.phrases;
  const clock = readClock(text.replace(words, ' '), false);
  if (!clock) return time;
  const hour = clockToHour(clock, { now, soonest: false, isFixedDay: true });
  const at = timeOn(new Date(time.at), hour, clock.minute);
  return { ...time, at, phrases: [words, ...clock.phrases] };
}

function readEnglish(said: string, now: number, soonest: boolean): SpokenTime | null {
  const text = collapseSpaces(said.toLowerCase());
  const repeated = repeatCue(text);
  const repeat = repeated?.repeat ?? 'none';
  const relative = repeat === 'none' ? afterAWhile(text, now, soonest) : null;
  if (relative) return relative.at - now < DAY_MS ? relative : atItsClock(relative, text, now);

  const clock = readClock(text, soonest);
  const part = PART_OF_DAY.exec(text);
  const dayWord = DAY_WORD.exec(text)?.[0];
  const everyDay = EVERY_WEEKDAY.exec(text);
  const nextDay = NEXT_WEEKDAY.exec(text);
  const weekday = nextDay ?? WEEKDAY_WORD.exec(text);
  const canHaveDate = repeat === 'none' || repeat === 'monthly';
  const date = canHaveDate && !dayWord ? calendarDate(text) : null;
  const hasMore = Boolean(clock ?? part ?? dayWord ?? weekday ?? repeated);
  if (!hasMore && !date) return null;

  const isLater = dayWord?.endsWith('tomorrow') === true;
  const isFixedDay = repeated !== null || weekday !== null || date !== null || isLater;
  const hour = clock ? clockToHour(clock, { now, soonest, isFixedDay }) : hourOfPart(part, dayWord);
  const timeOf = (date: Date) => timeOn(date, hour, clock?.minute ?? 0);
  const hourWords = clock?.phrases ?? [part?.[0]];
  const phrases = [repeated?.phrase, ...hourWords, dayWord].filter((phrase) => phrase !== undefined);

  const onDate = date && momentOn(date, hour, clock?.minute ?? 0, now);
  if (date && onDate && isOn(weekday?.groups?.day, onDate))
    return { at: onDate, repeat, phrases: [...phrases, date.phrase, ...(weekday?.slice(0, 1) ?? [])] };
  // "On 30 February"
  if (!hasMore) return null;

  const today = new Date(now);
  const base = daysOn(today, isLater ? (dayWord === 'tomorrow' ? 1 : 2) : 0);
  const day = (everyDay ?? weekday)?.groups?.day;
  if (day) {
    if (!everyDay && weekday) phrases.push(weekday[0]);
    // "Next Friday" is at least a week away.
    const inAWeek = new Date(now).setDate(today.getDate() + 7);
    const isTooSoon = (date: Date) => (nextDay ? timeOf(date) < inAWeek : timeOf(date) <= now);
    return { at: timeOf(firstDate(weekdayFrom(base, day), 7, isTooSoon)), repeat, phrases };
  }
  const isOut = (date: Date) => timeOf(date) <= now || (repeat === 'weekdays' && isWeekend(date));
  return { at: timeOf(firstDate(base, 1, isOut)), repeat, phrases };
}

/** Null when the text names no time. */
export function parseWhen(
  text: string,
  now = Date.now(),
  { soonest = false }: WhenOptions = {},
): SpokenTime | null {
  const arabic = hasArabic(text) ? arabicTime(normalizeArabic(text)) : null;
  if (!arabic) return readEnglish(text, now, soonest);
  const time = readEnglish(arabic.english, now, soonest);
  return time && { ...time, phrases: arabic.consumed };
}
