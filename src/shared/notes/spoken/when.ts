// Reads when something is to happen from what the user said: "tomorrow at 9", "every weekday", "in 10 minutes". All
// times are those of the computer's time zone.
import { DAY_MS, DAY_NAMES, midnightAfter } from '../../basics/time.ts';
import { hasArabic, normalizeArabic } from '../../language/arabic.ts';
import { collapseSpaces } from '../../text/strings.ts';
import { isWeekend, type Repeat } from '../repeat.ts';
import { arabicTime } from './arabic-time.ts';
import { calendarDate, momentOn } from './calendar-date.ts';
import { type ClockContext, clockToHour, readClock, timeOn } from './clock.ts';
import { inAWhile } from './in-a-while.ts';
import { whole } from './pieces.ts';

export interface SpokenTime {
  at: number;
  repeat: Repeat;
  /** The words that gave the time. */
  phrases: string[];
}

const WEEKDAYS = DAY_NAMES.map((name) => name.toLowerCase());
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
  `(?:this |in the |at |for )?(?<part>${[...PARTS_OF_DAY.keys()].join('|')})|(?<=(?:today|tomorrow|${WEEKDAY}) )(?<night>night)`,
);

const DAY_WORD = whole('(?:the )?day after tomorrow|tomorrow|tonight|today');
const EVERY_WEEKDAY = whole(`every (?<day>${WEEKDAY})`);
const NEXT_WEEKDAY = whole(`next (?<day>${WEEKDAY})`);
const ANY_WEEKDAY = whole(`(?:this |on )?(?<day>${WEEKDAY})`);

export function repeatCue(text: string): { repeat: Repeat; phrase: string } | null {
  for (const { cue, repeat } of REPEAT_CUES) {
    const phrase = cue.exec(text)?.[0];
    if (phrase) return { repeat, phrase };
  }
  return null;
}

interface TimeOfDay {
  hour: number;
  minute: number;
  phrases: string[];
}

function timeOfDay(text: string, dayWord: string | undefined, context: ClockContext): TimeOfDay {
  const clock = readClock(text, context.soonest);
  if (clock) return { ...clock, hour: clockToHour(clock, context) };
  const said = PART_OF_DAY.exec(text);
  const { part = '', night } = said?.groups ?? {};
  const usualHour = dayWord === 'tonight' || night ? TONIGHT_HOUR : DEFAULT_HOUR;
  return { hour: PARTS_OF_DAY.get(part) ?? usualHour, minute: 0, phrases: said ? [said[0]] : [] };
}

interface Weekday {
  /** As `getDay` counts. */
  day: number;
  /** "Next Friday" is at least a week away. */
  isNext: boolean;
  phrases: string[];
}

function weekdayIn(text: string): Weekday | null {
  const every = EVERY_WEEKDAY.exec(text);
  const next = NEXT_WEEKDAY.exec(text);
  const said = every ?? next ?? ANY_WEEKDAY.exec(text);
  if (!said) return null;
  // The words of "every Monday" are those of the repeat.
  const phrases = every ? [] : [said[0]];
  return { day: WEEKDAYS.indexOf(said.groups?.day ?? ''), isNext: next !== null, phrases };
}

function daysAhead(dayWord = ''): number {
  if (dayWord.endsWith('after tomorrow')) return 2;
  return dayWord === 'tomorrow' ? 1 : 0;
}

/** The first of the days, `step` days apart, that is not out of the question. */
function firstDay(from: Date, step: number, isOut: (day: Date) => boolean): Date {
  let day = from;
  while (isOut(day)) day = midnightAfter(day, step);
  return day;
}

/** "In two days", and "in two days at six" */
function fromNow(text: string, now: number, soonest: boolean): SpokenTime | null {
  const found = inAWhile(text, now, soonest);
  if (!found) return null;
  const { at, phrase } = found;
  const clock = at - now < DAY_MS ? null : readClock(text.replace(phrase, ' '), false);
  if (!clock) return { at, repeat: 'none', phrases: [phrase] };
  const hour = clockToHour(clock, { now, soonest: false, isFixedDay: true });
  const atClock = timeOn(new Date(at), { hour, minute: clock.minute });
  return { at: atClock, repeat: 'none', phrases: [phrase, ...clock.phrases] };
}

interface DayRule {
  /** The first day that is possible. */
  from: Date;
  weekday: Weekday | null;
  repeat: Repeat;
}

/** The first day that fits, at its time. */
function nextMoment({ from, weekday, repeat }: DayRule, time: TimeOfDay, now: number): number {
  const isPast = (day: Date) => timeOn(day, time) <= now;
  if (!weekday) {
    const isOut = (day: Date) => isPast(day) || (repeat === 'weekdays' && isWeekend(day));
    return timeOn(firstDay(from, 1, isOut), time);
  }
  const inAWeek = new Date(now).setDate(new Date(now).getDate() + 7);
  const isTooSoon = (day: Date) => timeOn(day, time) < inAWeek;
  const first = midnightAfter(from, (weekday.day - from.getDay() + 7) % 7);
  return timeOn(firstDay(first, 7, weekday.isNext ? isTooSoon : isPast), time);
}

function readEnglish(said: string, now: number, soonest: boolean): SpokenTime | null {
  const text = collapseSpaces(said.toLowerCase());
  const repeated = repeatCue(text);
  const relative = repeated ? null : fromNow(text, now, soonest);
  if (relative) return relative;

  const repeat = repeated?.repeat ?? 'none';
  const dayWord = DAY_WORD.exec(text)?.[0];
  const weekday = weekdayIn(text);
  const canHaveDate = !dayWord && (repeat === 'none' || repeat === 'monthly');
  const date = canHaveDate ? calendarDate(text) : null;
  const isFixedDay = Boolean(repeated ?? weekday ?? date) || daysAhead(dayWord) > 0;
  const time = timeOfDay(text, dayWord, { now, soonest, isFixedDay });
  const phrases = [
    ...(repeated ? [repeated.phrase] : []),
    ...time.phrases,
    ...(dayWord ? [dayWord] : []),
    ...(weekday?.phrases ?? []),
  ];

  const onDate = date && momentOn(date, time.hour, time.minute, now);
  // "Monday the 12th" is one day, and "on Monday about the bill of 20 March" is not that of the bill.
  if (date && onDate && (!weekday || weekday.day === new Date(onDate).getDay()))
    return { at: onDate, repeat, phrases: [...phrases, date.phrase] };
  // Nothing was said, or only "on 30 February".
  if (phrases.length === 0) return null;
  const from = midnightAfter(new Date(now), daysAhead(dayWord));
  return { at: nextMoment({ from, weekday, repeat }, time, now), repeat, phrases };
}

/** Null when the text names no time. With `soonest` it is read as for an alarm. */
export function parseWhen(
  text: string,
  now = Date.now(),
  { soonest = false }: { soonest?: boolean } = {},
): SpokenTime | null {
  const arabic = hasArabic(text) ? arabicTime(normalizeArabic(text)) : null;
  if (!arabic) return readEnglish(text, now, soonest);
  const time = readEnglish(arabic.english, now, soonest);
  return time && { ...time, phrases: arabic.consumed };
}
