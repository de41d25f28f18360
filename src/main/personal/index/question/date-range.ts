// The period that a question speaks of, in English or Arabic. Days are moved on the calendar: one with a change of the
// clocks is shorter or longer than the others.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { midnightAfter } from '../../../../shared/basics/time.ts';
import { ARABIC_MONTHS } from '../../../../shared/language/arabic-months.ts';
import { ARABIC_NUMBERS, ARABIC_ORDINALS } from '../../../../shared/language/arabic-numbers.ts';
import { NUMBERS_BELOW_HUNDRED, spokenNumber } from '../../../../shared/language/english-numbers.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import { weekendDays } from '../../../../shared/times/home.ts';
import { startOfWeek } from '../../../../shared/times/possible-days.ts';
import { ARABIC } from '../../../../shared/times/words/arabic.ts';
import { ENGLISH_MONTHS } from '../../../../shared/times/words/english.ts';
import { arabicWords, padded } from './arabic-phrases.ts';
import { asksOfPlans, daysAhead } from './days-ahead.ts';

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

function dayRange(day: Date, label: string): DateRange {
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

/** «الأسبوع الماضي», with every word that says so. */
function gone(...periods: string[]): string[] {
  return periods.flatMap((name) => ARABIC.goneAfter.split(',').map((word) => `${name} ${word}`));
}

const COUNT = String.raw`(\d{1,3}|${anyPhrase(NUMBERS_BELOW_HUNDRED.keys(), '[ -]')}|(?:a )?couple of)`;

const ARABIC_COUNT = String.raw`(\d{1,3}|${anyPhrase(ARABIC_NUMBERS.keys(), ' ')})`;

function numberOf(said: string): number {
  if (/couple/.test(said)) return 2;
  return ARABIC_NUMBERS.get(said) ?? Number(spokenNumber(said));
}

/** "The last 3 days", "the last few days" and "the past week" */
const LAST_PERIODS = new RegExp(
  String.raw`\b(?:(?:last|past)\s+(?:${COUNT}|(few))|past)\s+(day|week|month)s?\b`,
);
const A_FEW = '5';

function lastPeriod(english: string): [count: string, unit: string] | null {
  const [, count, few, unit] = LAST_PERIODS.exec(english) ?? [];
  return unit ? [count ?? (few ? A_FEW : '1'), unit] : null;
}

/** "اخر 3 ايام", "اخر كم يوم", "اخر اسبوعين" and "اخر شهر": the dual says its count itself, and one needs none. */
const LAST_ARABIC_PERIODS = new RegExp(
  ` [وفبل]?اخر (?:${ARABIC_COUNT} |(كم|كام) )?(?:(يوم|ايام)|(اسبوع|اسابيع)|(شهر|شهور|اشهر))(ين)? `,
);

function lastArabicPeriod(arabic: string): [count: string, unit: string] | null {
  const match = LAST_ARABIC_PERIODS.exec(arabic);
  if (!match) return null;
  const [, number, few, day, week, , two] = match;
  const count = number ?? (few && A_FEW);
  // "The last day" is that of something else.
  if (day && !count && !two) return null;
  return [count ?? (two ? '2' : '1'), day ? 'day' : week ? 'week' : 'month'];
}

/** Today is the last day of each. */
const lastPeriods: Rule = ({ english, arabic, now }) => {
  const [said, unit = 'day'] = lastPeriod(english) ?? lastArabicPeriod(arabic) ?? [];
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

function weekRange(now: Date, weeks: number, label: string): DateRange {
  return between(startOfWeek(now, weeks), startOfWeek(now, weeks + 1), label);
}

const AGO = new RegExp(String.raw`\b(?:${COUNT}|an?)\s+(day|week|month)s?\s+ago\b`);
const AGO_IN_ARABIC = new RegExp(
  ` (?:من|قبل|منذ) (?:${ARABIC_COUNT} )?(?:(يوم|ايام)|(اسبوع|اسابيع)|(شهر|شهور|اشهر))(ين)? `,
);

/** "Two weeks ago" is that whole week: nobody means the very day. */
const longAgo: Rule = ({ english, arabic, now }) => {
  const said = AGO.exec(english);
  const [, number, day, week, , two] = (!said && AGO_IN_ARABIC.exec(arabic)) || [];
  const unit = said?.[2] ?? (day ? 'day' : week ? 'week' : 'month');
  // "قبل شهر رمضان" is no time ago, and "من يوم السبت" a day.
  if (!said && !number && !two && (day ?? !week)) return null;
  const count = numberOf(said?.[1] ?? number ?? (two ? '2' : '1')) || 1;
  const label = `${count} ${unit}${count === 1 ? '' : 's'} ago`;
  if (unit === 'day') return dayRange(midnightAfter(now, -count), label);
  return unit === 'week'
    ? weekRange(now, -count, label)
    : monthRange(now.getFullYear(), now.getMonth() - count, label);
};

/** The latest that is over, or with `current` the one that today belongs to. */
function weekendRange(now: Date, current: boolean, label: string): DateRange {
  const free = weekendDays();
  const isFree = (day: Date) => free.includes(day.getDay());
  let last = midnightAfter(now, 0);
  while (!current && isFree(last)) last = midnightAfter(last, -1);
  while (!isFree(last)) last = midnightAfter(last, -1);
  let first = last;
  while (isFree(midnightAfter(first, -1))) first = midnightAfter(first, -1);
  return between(first, midnightAfter(last, 1), label);
}

const EVENING = 18;
const NIGHT_ENDS = 5;

function lastNight(now: Date): DateRange {
  const from = midnightAfter(now, -1).setHours(EVENING);
  return { from, to: midnightAfter(now, 0).setHours(NIGHT_ENDS) - 1, label: 'last night' };
}

/** Without a day beside it, this is rather "father" than "August". */
const ALSO_A_WORD = 'اب';

const ORDINAL = '(?:st|nd|rd|th)?';
const YEAR = String.raw`((?:19|20)\d\d)`;

function monthRule(names: readonly string[], month: number): Rule {
  const name = upperFirst(names[0] ?? '');
  const english = anyPhrase(names);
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

function dayAndMonth(day: Date): string {
  return `${day.getDate()} ${day.toLocaleDateString('en-GB', { month: 'short' })}`;
}

/** The latest such day, which may be today, unless "last" says that it is over. */
function weekdayRule([name, ...arabic]: (typeof WEEKDAYS)[number], weekday: number): Rule {
  const latest = (now: Date) => {
    const day = midnightAfter(now, -((now.getDay() - weekday + 7) % 7));
    return dayRange(day, `on ${name} ${dayAndMonth(day)}`);
  };
  const last = period(`last ${name}`, gone(...arabic), (now) => latest(midnightAfter(now, -1)));
  const any = period(name, arabic, latest);
  return (asked) => last(asked) ?? any(asked);
}

function yearRange(year: number, label: string): DateRange {
  return between(new Date(year, 0, 1), new Date(year + 1, 0, 1), label);
}

const DAY_OF_MONTH = [
  /^ ?(?:on )?(?:the )?(\d{1,2})(?:st|nd|rd|th)? ?$/,
  /\bon the (\d{1,2})(?:st|nd|rd|th)\b(?! \w*(?:meeting|call|floor|page|point|item))/,
  /^ (?:يوم )?(\d{1,2}) $/,
  / يوم (\d{1,2}) /,
];

/** The latest 22nd. */
const dayOfMonth: Rule = ({ english, arabic, now }) => {
  const said = DAY_OF_MONTH.map((pattern) => pattern.exec(english) ?? pattern.exec(arabic)).find(Boolean);
  const date = Number(said?.[1]);
  if (!said || date !== clamp(date, 1, 31)) return null;
  // Some months have no 31st.
  for (let back = date > now.getDate() ? 1 : 0; ; back++) {
    const day = new Date(now.getFullYear(), now.getMonth() - back, date);
    if (day.getDate() === date) return dayRange(day, `on ${dayAndMonth(day)}`);
  }
};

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
  period(
    'last night',
    ['امبارح بالليل', 'مبارح بالليل', 'ليلة امبارح', 'البارحة بالليل', 'ليلة أمس'],
    lastNight,
  ),
  period('yesterday', ['امبارح', 'مبارح', 'أمس', 'الأمس', 'بالأمس', 'البارحة', 'البارح'], (now) =>
    dayRange(midnightAfter(now, -1), 'yesterday'),
  ),
  longAgo,
  lastPeriods,
  period('recently|lately', ['مؤخرا', 'الأيام الأخيرة', ...gone('الأيام')], (now) =>
    between(midnightAfter(now, -13), midnightAfter(now, 1), 'in the last two weeks'),
  ),
  period('(?:last|previous) weekend', gone('الويكند', 'الويك اند', 'نهاية الأسبوع', 'عطلة الأسبوع'), (now) =>
    weekendRange(now, false, 'last weekend'),
  ),
  period('(?:last|previous) week', gone('الأسبوع'), (now) => weekRange(now, -1, 'last week')),
  period('this week', ['الأسبوع ده', 'الاسبوع دا', 'هذا الأسبوع', 'هالأسبوع', 'الأسبوع الحالي'], (now) =>
    weekRange(now, 0, 'this week'),
  ),
  period('(?:last|previous) month', gone('الشهر'), (now) =>
    monthRange(now.getFullYear(), now.getMonth() - 1, 'last month'),
  ),
  period('this month', ['الشهر ده', 'الشهر دا', 'هذا الشهر', 'هالشهر', 'الشهر الحالي'], (now) =>
    monthRange(now.getFullYear(), now.getMonth(), 'this month'),
  ),
  period('(?:last|previous) year', gone('السنة', 'العام'), (now) =>
    yearRange(now.getFullYear() - 1, 'last year'),
  ),
  period('this year', ['السنة دي', 'السنادي', 'هذه السنة', 'هذا العام'], (now) =>
    yearRange(now.getFullYear(), 'this year'),
  ),
];

/** These name a day in the past or one to come. The latest is meant, unless the question is about plans. */
const EITHER_WAY: readonly Rule[] = [
  ...ENGLISH_MONTHS.map(monthRule),
  ...WEEKDAYS.map(weekdayRule),
  period('weekend', ['الويكند', 'الويك اند', 'نهاية الأسبوع', 'عطلة الأسبوع'], (now) =>
    weekendRange(now, true, 'at the weekend'),
  ),
  dayOfMonth,
];

/** Where nothing else says which: "how does my day look tomorrow?" */
const OWN: readonly Rule[] = [
  period('my day', ['يومي'], (now) => dayRange(midnightAfter(now, 0), 'today')),
  period('my week', ['أسبوعي'], (now) => weekRange(now, 0, 'this week')),
];

function firstOf(rules: readonly Rule[], question: string, now: Date): DateRange | null {
  const asked: Asked = { english: question.toLowerCase(), arabic: padded(question), now };
  for (const rule of rules) {
    const range = rule(asked);
    if (range) return range;
  }
  return null;
}

function periodAhead(question: string, now: Date, isSure = false): DateRange | null {
  const days = daysAhead(question, now, isSure);
  if (!days) return null;
  const last = midnightAfter(days.next, -1);
  const until = last > days.first ? ` to ${dayAndMonth(last)}` : '';
  const weekday = days.first.toLocaleDateString('en-GB', { weekday: 'long' });
  return between(days.first, days.next, `on ${weekday} ${dayAndMonth(days.first)}${until}`);
}

function periodIn(question: string, now: Date): DateRange | null {
  return (
    firstOf(RULES, question, now) ??
    (asksOfPlans(question) ? periodAhead(question, now) : null) ??
    firstOf(EITHER_WAY, question, now) ??
    // "Who is coming tomorrow?"
    periodAhead(question, now, true) ??
    firstOf(OWN, question, now)
  );
}

/** "Since Monday" */
function untilToday({ from, label }: DateRange, now: Date): DateRange {
  return between(new Date(from), midnightAfter(now, 1), `since ${label.replace(/^(?:on|in) /, '')}`);
}

const TWO_ENDS = [
  /\b(?:between|from)\s+(?<first>.+?)\s+(?:and|to|until|till|through)\s+(?<last>.+)/i,
  /(?:^|\s)(?:بين|من)\s+(?<first>.+?)\s+(?:و\s?|لحد\s+|لغاية\s+|إلى\s+|الى\s+|ل(?=يوم|\d|ال))(?<last>.+)/,
];
/** No day is named in more words. */
const END_WORDS = 4;

/** The most words from the start on that `read` takes for a period. */
function readOpening(text: string, read: (words: string) => DateRange | null): DateRange | null {
  const words = splitWords(text.replace(/[?؟.!,،][^]*$/, '')).slice(0, END_WORDS);
  while (words.length > 0) {
    const range = read(words.join(' '));
    if (range) return range;
    words.pop();
  }
  return null;
}

/** "Between the 3rd and the 7th", "from Monday to Wednesday". Null unless each end is a day. */
function betweenTwo(question: string, now: Date): DateRange | null {
  const said = TWO_ENDS.map((pattern) => pattern.exec(question)?.groups).find(Boolean);
  const { first = '', last = '' } = said ?? {};
  if (!first || !last || splitWords(first).length > END_WORDS) return null;
  // "Between May and June" names months, which need an "in" elsewhere.
  const inPast = (text: string, today: Date) =>
    firstOf(RULES, text, today) ??
    firstOf(EITHER_WAY, text, today) ??
    firstOf(EITHER_WAY, `in ${text}`, today);
  const isAhead = asksOfPlans(question);
  // The nearer end is sought from today, and the other from there.
  const near = isAhead ? periodAhead(first, now) : readOpening(last, (text) => inPast(text, now));
  if (!near) return null;
  const from = new Date(near.from);
  const far = isAhead ? readOpening(last, (text) => periodAhead(text, from)) : inPast(first, from);
  if (!far) return null;
  const [start, end] = isAhead ? [near, far] : [far, near];
  const plain = ({ label }: DateRange) => label.replace(/^(?:on|in) /, '');
  return { from: start.from, to: end.to, label: `from ${plain(start)} to ${plain(end)}` };
}

export function parseDateRange(question: string, now: Date): DateRange | null {
  const range = betweenTwo(question, now) ?? periodIn(question, now);
  const [before = '', since] = question.split(/\bsince\b/i);
  return range && since !== undefined && !periodIn(before, now) ? untilToday(range, now) : range;
}
