// The period that a question speaks of, in English or Arabic. Days are moved on the calendar: one with a change of the
// clocks is shorter or longer than the others.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { NUMBERS_BELOW_HUNDRED, spokenNumber } from '../../../../shared/language/english-numbers.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import { arabicWords, padded } from './arabic-phrases.ts';

/** Both ends belong to it, in ms. */
export interface DateRange {
  from: number;
  to: number;
  label: string;
}

interface Asked {
  /** In lower case. */
  english: string;
  /** Folded, with a blank at each end. */
  arabic: string;
  now: Date;
}

type Rule = (asked: Asked) => DateRange | null;

function between(from: Date, next: Date, label: string): DateRange {
  return { from: from.getTime(), to: next.getTime() - 1, label };
}

export function dayRange(day: Date, label: string): DateRange {
  return between(day, midnightAfter(day, 1), label);
}

function monthRange(year: number, month: number, label: string): DateRange {
  return between(new Date(year, month, 1), new Date(year, month + 1, 1), label);
}

const writtenDate: Rule = ({ english }) => {
  const [written = '', year, month, day] = /\b(\d{4})-(\d\d)-(\d\d)\b/.exec(english) ?? [];
  return written ? dayRange(new Date(Number(year), Number(month) - 1, Number(day)), written) : null;
};

/** A rule for a fixed period, found by its words. */
function period(english: string, arabic: string[], range: (now: Date) => DateRange): Rule {
  const inEnglish = wholeWords(english);
  const inArabic = arabicWords(...arabic);
  return (asked) => (inEnglish.test(asked.english) || inArabic.test(asked.arabic) ? range(asked.now) : null);
}

const COUNT = String.raw`(\d{1,3}|${anyPhrase(NUMBERS_BELOW_HUNDRED.keys(), '[ -]')}|(?:a )?couple of)`;

function numberOf(said: string): number {
  return /couple/.test(said) ? 2 : spokenNumber(said);
}

const LAST_PERIODS = new RegExp(String.raw`\b(?:last|past)\s+${COUNT}\s+(day|week|month)s?\b`);

/** Today is the last day of each. */
const lastPeriods: Rule = ({ english, arabic, now }) => {
  const inArabic = / و?اخر (\d{1,3}) (?:يوم|ايام) /.exec(arabic);
  const [, said, unit = 'day'] = LAST_PERIODS.exec(english) ?? inArabic ?? [];
  if (!said) return null;
  const count = Math.max(1, numberOf(said));
  const first =
    unit === 'month'
      ? new Date(now.getFullYear(), now.getMonth() - count, now.getDate() + 1)
      : midnightAfter(now, 1 - count * (unit === 'week' ? 7 : 1));
  return between(first, midnightAfter(now, 1), `the last ${count} ${unit}s`);
};

const DAYS_AGO = new RegExp(String.raw`\b${COUNT}\s+days\s+ago\b`);

const daysAgo: Rule = ({ english, arabic, now }) => {
  const said =
    DAYS_AGO.exec(english)?.[1] ??
    (/ من يومين /.test(arabic) ? '2' : / من (\d{1,3}) (?:يوم|ايام) /.exec(arabic)?.[1]);
  return said ? dayRange(midnightAfter(now, -numberOf(said)), `${numberOf(said)} days ago`) : null;
};

/** Weeks begin on Monday. */
function weekRange(now: Date, weeks: number, label: string): DateRange {
  const monday = midnightAfter(now, weeks * 7 - ((now.getDay() + 6) % 7));
  return between(monday, midnightAfter(monday, 7), label);
}

const MONTHS: readonly [name: string, short: string, arabic: string][] = [
  ['January', 'jan', 'يناير'],
  ['February', 'feb', 'فبراير'],
  ['March', 'mar', 'مارس'],
  ['April', 'apr', 'أبريل'],
  ['May', 'may', 'مايو'],
  ['June', 'jun', 'يونيو'],
  ['July', 'jul', 'يوليو'],
  ['August', 'aug', 'أغسطس'],
  ['September', 'sept?', 'سبتمبر'],
  ['October', 'oct', 'أكتوبر'],
  ['November', 'nov', 'نوفمبر'],
  ['December', 'dec', 'ديسمبر'],
];

const ORDINAL = '(?:st|nd|rd|th)?';
const YEAR = String.raw`((?:19|20)\d\d)`;

function monthRule([name, short, arabicName]: (typeof MONTHS)[number], month: number): Rule {
  const english = `(?:${name.toLowerCase()}|${short})`;
  const arabic = arabicWords(arabicName).source.trim();
  const inYear = String.raw`\b(?:,?\s+${YEAR}\b)?`;
  const inYearArabic = `(?:${YEAR} )?`;
  const day = {
    english: [
      new RegExp(String.raw`\b(\d{1,2})${ORDINAL}\s+(?:of\s+)?${english}${inYear}`),
      new RegExp(String.raw`\b${english}\s+(\d{1,2})${ORDINAL}${inYear}`),
    ],
    arabic: [
      new RegExp(` و?(\\d{1,2}) ${arabic} ${inYearArabic}`),
      new RegExp(` ${arabic} (\\d{1,2}) ${inYearArabic}`),
    ],
  };
  const wholeMonth = {
    english: new RegExp(String.raw`\b(?:in|during)\s+${english}${inYear}`),
    arabic: new RegExp(`${arabicWords(arabicName).source}${inYearArabic}`),
  };

  return ({ english: question, arabic: folded, now }) => {
    // Without a year, a month that is still to come was meant of last year.
    const latest = now.getFullYear() - (month > now.getMonth() ? 1 : 0);
    const days = [
      ...day.english.map((pattern) => pattern.exec(question)),
      ...day.arabic.map((pattern) => pattern.exec(folded)),
    ];
    for (const match of days) {
      const date = Number(match?.[1]);
      if (match && date === clamp(date, 1, 31))
        return dayRange(new Date(Number(match[2] ?? latest), month, date), match[0].trim());
    }
    const whole = wholeMonth.english.exec(question) ?? wholeMonth.arabic.exec(folded);
    if (!whole) return null;
    const [, year] = whole;
    return monthRange(Number(year ?? latest), month, year ? `in ${name} ${year}` : `in ${name}`);
  };
}

const WEEKDAYS: readonly [name: string, ...arabic: string[]][] = [
  ['Sunday', 'الأحد', 'الحد'],
  ['Monday', 'الاثنين', 'الإثنين', 'الاتنين'],
  ['Tuesday', 'الثلاثاء', 'التلات'],
  ['Wednesday', 'الأربعاء', 'الاربع'],
  ['Thursday', 'الخميس'],
  ['Friday', 'الجمعة'],
  ['Saturday', 'السبت'],
];

/** The latest such day, which may be today. */
function weekdayRule([name, ...arabic]: (typeof WEEKDAYS)[number], weekday: number): Rule {
  return period(name, arabic, (now) => {
    const day = midnightAfter(now, -((now.getDay() - weekday + 7) % 7));
    const month = day.toLocaleDateString('en-GB', { month: 'short' });
    return dayRange(day, `on ${name} ${day.getDate()} ${month}`);
  });
}

/** The first that finds its words decides. */
const RULES: readonly Rule[] = [
  writtenDate,
  period(
    'today|tonight|this morning|this afternoon',
    ['النهارده', 'النهاردة', 'انهارده', 'اليوم ده', 'اليوم'],
    (now) => dayRange(midnightAfter(now, 0), 'today'),
  ),
  period('(?:the )?day before yesterday', ['أول امبارح', 'أول أمس'], (now) =>
    dayRange(midnightAfter(now, -2), 'the day before yesterday'),
  ),
  period('yesterday', ['امبارح', 'أمس', 'البارحة'], (now) => dayRange(midnightAfter(now, -1), 'yesterday')),
  daysAgo,
  lastPeriods,
  period(
    '(?:last|previous) week',
    ['الأسبوع اللي فات', 'الاسبوع الي فات', 'الأسبوع الماضي', 'الأسبوع السابق'],
    (now) => weekRange(now, -1, 'last week'),
  ),
  period('this week', ['الأسبوع ده', 'الاسبوع دا', 'هذا الأسبوع', 'الأسبوع الحالي'], (now) =>
    weekRange(now, 0, 'this week'),
  ),
  period(
    '(?:last|previous) month',
    ['الشهر اللي فات', 'الشهر الي فات', 'الشهر الماضي', 'الشهر السابق'],
    (now) => monthRange(now.getFullYear(), now.getMonth() - 1, 'last month'),
  ),
  period('this month', ['الشهر ده', 'الشهر دا', 'هذا الشهر', 'الشهر الحالي'], (now) =>
    monthRange(now.getFullYear(), now.getMonth(), 'this month'),
  ),
  ...MONTHS.map(monthRule),
  ...WEEKDAYS.map(weekdayRule),
];

function periodIn(question: string, now: Date): DateRange | null {
  const asked: Asked = { english: question.toLowerCase(), arabic: padded(question), now };
  for (const rule of RULES) {
    const range = rule(asked);
    if (range) return range;
  }
  return null;
}

/** "Since Monday" */
function untilToday({ from, label }: DateRange, now: Date): DateRange {
  return between(new Date(from), midnightAfter(now, 1), `since ${label.replace(/^(?:on|in) /, '')}`);
}

export function parseDateRange(question: string, now: Date): DateRange | null {
  const range = periodIn(question, now);
  const [before = '', since] = question.split(/\bsince\b/i);
  return range && since !== undefined && !periodIn(before, now) ? untilToday(range, now) : range;
}
