// Reads a schedule, and the steps of an instruction, from English words by fixed rules.
import type { RoutineStep, Schedule } from '../../../../shared/agent/routines/routine.ts';
import { DAY_NAMES } from '../../../../shared/basics/time.ts';
import { blankOut, either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { clockText, parseTime, WEEKDAYS, wholeMinutes } from '../schedule/next-run.ts';
import { DAY_NAME } from './cues.ts';

const DEFAULT_TIME = '09:00';
const MONDAY = 1;
const MINUTES_PER_HOUR = 60;
const NOON = 12;
/** Up to this hour, "at 6 tonight" means the evening. */
const LAST_EVENING_HOUR = 6;

const CLOCK_SUFFIX = "am|pm|o['’]?clock";
const AT_TIME = new RegExp(String.raw`\bat\s+(\d{1,2})(?::(\d{2}))?\s*(${CLOCK_SUFFIX})?\b`, 'i');
const EVENING = wholeWords('evening|night|tonight');
const TIMES_OF_DAY: [RegExp, string][] = [
  [wholeWords('morning'), '09:00'],
  [wholeWords('midday|noon'), '12:00'],
  [wholeWords('afternoon'), '14:00'],
  [wholeWords('evening'), '18:00'],
  [wholeWords('night'), '22:00'],
  [wholeWords('midnight'), '00:00'],
];

const INTERVAL = /\bevery\s+(\d+)\s*(min(?:ute)?|hour)s?\b/i;
const HOURLY = wholeWords('every hour|hourly');
const ON_WEEKDAYS = wholeWords('every (?:weekday|week day|working day)|on week days|weekdays');
const DAILY = wholeWords('(?:every|each) (?:day|morning|evening|night)|daily|nightly');
const WEEKLY = wholeWords('every week|weekly');

const PERIOD = either(
  'weekday|week day|working day|day|morning|evening|night|week|hour',
  String.raw`\d+\s*(?:minute|min|hour)`,
  DAY_NAME,
);
const SCHEDULE_WORDS = [
  openingWords('please'),
  wholeWords(`(?:every|each) (?:single )?${PERIOD}s?`),
  wholeWords('daily|nightly|weekly|hourly|on weekdays'),
  wholeWords(String.raw`at \d{1,2}(?::\d{2})?(?:\s*(?:${CLOCK_SUFFIX}))?`),
];

const STEP_BREAK = new RegExp(
  [
    String.raw`[\r\n]+`,
    String.raw`(?<=^|\s)\d+[.)]\s+`,
    String.raw`\s(?:and\s+)?then\s`,
    String.raw`\.\s+(?=\p{L})`,
    String.raw`;\s`,
    String.raw`\safter\s+that,?\s`,
  ].join('|'),
  'iu',
);

function hourOfDay(hour: number, suffix: string | undefined, text: string): number {
  if (suffix === 'pm') return hour < NOON ? hour + NOON : hour;
  if (suffix === 'am') return hour === NOON ? 0 : hour;
  return !suffix && hour <= LAST_EVENING_HOUR && EVENING.test(text) ? hour + NOON : hour;
}

function spokenTime(text: string): string | null {
  const match = AT_TIME.exec(text);
  if (!match) return TIMES_OF_DAY.find(([words]) => words.test(text))?.[1] ?? null;
  const [, hour, minute = '00', suffix] = match;
  const time = parseTime(`${hourOfDay(Number(hour), suffix?.toLowerCase(), text)}:${minute}`);
  return time && clockText(time);
}

export function parseSpokenSchedule(text: string): Schedule | null {
  const [, count, unit] = INTERVAL.exec(text.toLowerCase()) ?? [];
  if (count) {
    return {
      kind: 'interval',
      everyMinutes: wholeMinutes(Number(count) * (unit === 'hour' ? MINUTES_PER_HOUR : 1)),
    };
  }
  if (HOURLY.test(text)) return { kind: 'interval', everyMinutes: MINUTES_PER_HOUR };

  const time = spokenTime(text) ?? DEFAULT_TIME;
  if (ON_WEEKDAYS.test(text)) return { kind: 'weekly', time, days: [...WEEKDAYS] };
  const days = DAY_NAMES.flatMap((name, day) => (wholeWords(`${name}s?`).test(text) ? day : []));
  if (days.length > 0) return { kind: 'weekly', time, days };
  if (DAILY.test(text)) return { kind: 'daily', time };
  return WEEKLY.test(text) ? { kind: 'weekly', time, days: [MONDAY] } : null;
}

export function stripScheduleWords(text: string): string {
  const whole = text.trim();
  const rest = collapseSpaces(SCHEDULE_WORDS.reduce(blankOut, whole))
    .replace(/ ?, ?/g, ', ')
    .replace(/^[\s,.:;-]+/, '');
  return upperFirst(collapseSpaces(rest) || whole);
}

export function splitSteps(text: string, lane: RoutineStep['lane'] = 'background'): RoutineStep[] {
  const whole = text.trim();
  if (!whole) return [];
  const pieces = whole
    .split(STEP_BREAK)
    .map((piece) =>
      piece
        .trim()
        .replace(/^[-•]\s*/, '')
        .replace(/[.,;]+$/, '')
        .trim(),
    )
    .filter(Boolean);
  return (pieces.length > 0 ? pieces : [whole]).map((piece, index) => ({
    id: `s${index + 1}`,
    text: upperFirst(piece),
    lane,
    enabled: true,
  }));
}
