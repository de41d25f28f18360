// The period that a question speaks of, in English or Arabic. Days are moved on the calendar: one with a change of the
// clocks is shorter or longer than the others.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { ARABIC_MONTHS } from '../../../../shared/language/arabic-months.ts';
import { ARABIC_NUMBERS, ARABIC_ORDINALS } from '../../../../shared/language/arabic-numbers.ts';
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

const ARABIC_COUNT = String.raw`(\d{1,3}|${anyPhrase(ARABIC_NUMBERS.keys(), ' ')})`;

function numberOf(said: string): number {
  if (/couple/.test(said)) return 2;
  return ARABIC_NUMBERS.get(said) ?? spokenNumber(said);
}

const LAST_PERIODS = new RegExp(String.raw`\b(?:last|past)\s+${COUNT}\s+(day|week|month)s?\b`);

/** "اخر 3 ايام", "اخر اسبوعين" and "اخر شهر": the dual says its count itself, and one needs none. */
const LAST_ARABIC_PERIODS = new RegExp(
  ` [وفبل]?اخر (?:${ARABIC_COUNT} )?(?:(يوم|ايام)|(اسبوع|اسابيع)|(شهر|شهور|اشهر))(ين)? `,
);

function lastArabicPeriod(arabic: string): [count: string, unit: string] | null {
  const match = LAST_ARABIC_PERIODS.exec(arabic);
  if (!match) return null;
  const [, count, day, week, , two] = match;
  // "The last day" is that of something else.
  if (day && !count && !two) return null;
  return [count ?? (two ? '2' : '1'), day ? 'day' : week ? 'week' : 'month'];
}

/** Today is the last day of each. */
const lastPeriods: Rule = ({ english, arabic, now }) => {
  const [said, unit = 'day'] = LAST_PERIODS.exec(english)?.slice(1) ?? lastArabicPeriod(arabic) ?? [];
  if (!said) return null;
  const count = Math.max(1, numberOf(said));
  const first =
    unit === 'month'
      ? new Date(now.getFullYear(), now.getMonth() - count, now.getDate() + 1)
      : midnightAfter(now, 1 - count * (unit === 'week' ? 7 : 1));
  return between(
    first,
    midnightAfter(now, 1),
    count === 1 && unit !== 'day' ? `the last ${unit}` : `the last ${count} ${unit}s`,
  );
};

const DAYS_AGO = new RegExp(String.raw`\b${COUNT}\s+days\s+ago\b`);
const DAYS_AGO_IN_ARABIC = new RegExp(` (?:من|قبل|منذ) (?:يومين|${ARABIC_COUNT} (?:يوم|ايام)) `);

const daysAgo: Rule = ({ english, arabic, now }) => {
  const inArabic = DAYS_AGO_IN_ARABIC.exec(arabic);
  const said = DAYS_AGO.exec(english)?.[1] ?? (inArabic && (inArabic[1] ?? '2'));
  return said ? dayRange(midnightAfter(now, -numberOf(said)), `${numberOf(said)} days ago`) : null;
};

/** Weeks begin on Monday. */
function weekRange(now: Date, weeks: number, label: string): DateRange {
  const monday = midnightAfter(now, weeks * 7 - ((now.getDay() + 6) % 7));
  return between(monday, midnightAfter(monday, 7), label);
}

const MONTHS: readonly [name: string, short: string][] = [
  ['January', 'jan'],
  ['February', 'feb'],
  ['March', 'mar'],
  ['April', 'apr'],
  ['May', 'may'],
  ['June', 'jun'],
  ['July', 'jul'],
  ['August', 'aug'],
  ['September', 'sept?'],
  ['October', 'oct'],
  ['November', 'nov'],
  ['December', 'dec'],
];
/** Without a day beside it, this is rather "father" than "August". */
const ALSO_A_WORD = 'اب';

const ORDINAL = '(?:st|nd|rd|th)?';
const YEAR = String.raw`((?:19|20)\d\d)`;

function monthRule([name, short]: (typeof MONTHS)[number], month: number): Rule {
  const english = `(?:${name.toLowerCase()}|${short})`;
  const arabicNames = ARABIC_MONTHS[month] ?? [];
  const arabic = `(?:من )?(?:شهر )?${anyPhrase(arabicNames, ' ')}`;
  const arabicMonth = arabicWords(...arabicNames.filter((known) => known !== ALSO_A_WORD));
  const inYear = String.raw`\b(?:,?\s+${YEAR}\b)?`;
  const inYearArabic = `(?:${YEAR} )?`;
  const day = {
    english: [
      new RegExp(String.raw`\b(\d{1,2})${ORDINAL}\s+(?:of\s+)?${english}${inYear}`),
      new RegExp(String.raw`\b${english}\s+(\d{1,2})${ORDINAL}${inYear}`),
    ],
    arabic: [
      new RegExp(` و?(\\d{1,2}|${anyPhrase(ARABIC_ORDINALS.keys(), ' ')}) ${arabic} ${inYearArabic}`),
      new RegExp(` ${arabic} (\\d{1,2}) ${inYearArabic}`),
    ],
  };
  const wholeMonth = {
    english: new RegExp(String.raw`\b(?:in|during)\s+${english}${inYear}`),
    arabic: new RegExp(`${arabicMonth.source}${inYearArabic}`),
  };

  return ({ english: question, arabic: folded, now }) => {
    // Without a year, a month that is still to come was meant of last year.
    const latest = now.getFullYear() - (month > now.getMonth() ? 1 : 0);
    const days = [
      ...day.english.map((pattern) => pattern.exec(question)),
      ...day.arabic.map((pattern) => pattern.exec(folded)),
    ];
    for (const match of days) {
      const date = ARABIC_ORDINALS.get(match?.[1] ?? '') ?? Number(match?.[1]);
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
  ['Tuesday', 'الثلاثاء', 'الثلاثا', 'التلات', 'التلاتا'],
  ['Wednesday', 'الأربعاء', 'الأربعا', 'الاربع'],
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
    ['النهارده', 'النهاردة', 'انهارده', 'اليوم ده', 'اليوم', 'الليلة', 'هذا الصباح', 'هذا المساء'],
    (now) => dayRange(midnightAfter(now, 0), 'today'),
  ),
  period('(?:the )?day before yesterday', ['أول امبارح', 'أول مبارح', 'أول أمس', 'أول من أمس'], (now) =>
    dayRange(midnightAfter(now, -2), 'the day before yesterday'),
  ),
  period('yesterday', ['امبارح', 'مبارح', 'أمس', 'الأمس', 'بالأمس', 'البارحة', 'البارح'], (now) =>
    dayRange(midnightAfter(now, -1), 'yesterday'),
  ),
  daysAgo,
  lastPeriods,
  period(
    '(?:last|previous) week',
    ['الأسبوع اللي فات', 'الاسبوع الي فات', 'الأسبوع الماضي', 'الأسبوع السابق', 'الأسبوع الفائت'],
    (now) => weekRange(now, -1, 'last week'),
  ),
  period('this week', ['الأسبوع ده', 'الاسبوع دا', 'هذا الأسبوع', 'هالأسبوع', 'الأسبوع الحالي'], (now) =>
    weekRange(now, 0, 'this week'),
  ),
  period(
    '(?:last|previous) month',
    ['الشهر اللي فات', 'الشهر الي فات', 'الشهر الماضي', 'الشهر السابق', 'الشهر الفائت'],
    (now) => monthRange(now.getFullYear(), now.getMonth() - 1, 'last month'),
  ),
  period('this month', ['الشهر ده', 'الشهر دا', 'هذا الشهر', 'هالشهر', 'الشهر الحالي'], (now) =>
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
