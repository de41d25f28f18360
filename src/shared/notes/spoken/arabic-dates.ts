// Reads a day that is said in Arabic, and how often it comes again, in the spelling of `normalizeArabic`.
import { ARABIC_MONTHS, HIJRI_MONTHS } from '../../language/arabic-months.ts';
import { ARABIC_NUMBERS, ARABIC_ORDINALS } from '../../language/arabic-numbers.ts';
import { splitWords } from '../../text/strings.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { numberOf, THE_HOUR } from './arabic-clock.ts';
import { type ArabicTime, dayWord, EVENING, MORNING } from './arabic-day-words.ts';
import { whole } from './pieces.ts';

const WEEKDAYS = new Map(
  Object.entries({
    sunday: 'الاحد,الحد',
    monday: 'الاتنين,الاثنين',
    tuesday: 'التلات,التلاتا,الثلاثاء,الثلاثا',
    wednesday: 'الاربع,الاربعا,الاربعاء',
    thursday: 'الخميس',
    friday: 'الجمعه',
    saturday: 'السبت',
  }).flatMap(([english, words]) => words.split(',').map((word): [string, string] => [word, english])),
);

const COMING = ' (?:الجاي|اللي جاي|القادم|المقبل|الجايه|القادمه|المقبله)';
/** Days whose names are numbers too: "الاتنين" is also "both". */
const NUMBER_DAYS = 'الاتنين|الاثنين|التلات|الاربع';
const WEEKDAY = whole(
  [
    `يوم (?<day>${anyPhrase(WEEKDAYS.keys())})(?:${COMING})?`,
    `(?<clear>الاحد|الحد(?! الا(?:قصي|دني))|الثلاثاء?|التلاتا|الاربعاء?|الخميس|الجمعه|السبت)(?:${COMING})?`,
    `(?<timed>${NUMBER_DAYS})(?:${COMING}|(?= (?:${THE_HOUR}|${MORNING.source}|${EVENING.source})))`,
  ].join('|'),
);
/** Without "day", "every two" is no Monday. */
const EVERY_WEEKDAY = whole(
  [
    'كل (?:يوم )?(?:ال)?(?<day>جمعه|خميس|سبت|احد|حد|اثنين(?! (?:دق|ساع|ايام))|ثلاثاء|اربعاء)',
    'كل يوم (?:ال)?(?<named>احد|اتنين|اثنين|تلات|اربع)',
  ].join('|'),
);
const REPEATS = new Map([
  ['كل يوم', 'every day'],
  ['يوميا', 'every day'],
  ['كل صباح', 'every morning'],
  ['كل اسبوع', 'every week'],
  ['اسبوعيا', 'every week'],
  ['كل شهر', 'every month'],
  ['شهريا', 'every month'],
]);
const REPEAT = whole(anyPhrase(REPEATS.keys(), ' '));

const ENGLISH_MONTHS = splitWords(
  'january february march april may june july august september october november december',
);
const MONTHS = new Map(
  ARABIC_MONTHS.flatMap((names, month) =>
    names.map((name): [string, string] => [name, ENGLISH_MONTHS[month] ?? '']),
  ),
);
const MONTH_DAY = String.raw`(?<date>\d{1,2}|${anyPhrase([...ARABIC_ORDINALS.keys(), ...ARABIC_NUMBERS.keys()], ' ')})`;
const DATE = whole(
  [
    String.raw`(?:يوم |في )*${MONTH_DAY}(?: من)?(?: شهر)? (?<month>${anyPhrase(MONTHS.keys(), ' ')})(?: (?<year>20\d\d))?`,
    String.raw`يوم (?<first>\d{1,2})/(?<second>\d{1,2})(?:/(?<full>20\d\d))?`,
    String.raw`يوم (?<day>\d{1,2})(?!/)`,
  ].join('|'),
);
export const HIJRI_DATE = whole(String.raw`\d{1,2}(?: من)?(?: شهر)? ${anyPhrase(HIJRI_MONTHS, ' ')}`);

export function repeatOf(text: string): ArabicTime | null {
  const weekday = EVERY_WEEKDAY.exec(text);
  const { day, named = day } = weekday?.groups ?? {};
  if (weekday) return { english: `every ${WEEKDAYS.get(`ال${named}`)}`, consumed: [weekday[0]] };
  const repeat = REPEAT.exec(text)?.[0];
  return repeat ? { english: REPEATS.get(repeat) ?? '', consumed: [repeat] } : null;
}

export function dayOf(text: string): ArabicTime | null {
  const day = dayWord(text);
  if (day) return day;
  const date = DATE.exec(text);
  if (date) return { english: dateInEnglish(date.groups), consumed: [date[0]] };
  const weekday = WEEKDAY.exec(text);
  const { day: named, clear, timed } = weekday?.groups ?? {};
  return weekday && { english: `on ${WEEKDAYS.get(named ?? clear ?? timed ?? '')}`, consumed: [weekday[0]] };
}

/** The day comes before the month, as the whole region writes them. */
function dateInEnglish({
  date,
  month,
  year,
  first,
  second,
  full,
  day,
}: Record<string, string | undefined> = {}) {
  const inYear = (year ?? full) ? ` ${year ?? full}` : '';
  if (month)
    return `on ${MONTHS.get(month)} ${ARABIC_ORDINALS.get(date ?? '') ?? numberOf(date ?? '')}${inYear}`;
  if (second) return `on ${ENGLISH_MONTHS[Number(second) - 1]} ${first}${inYear}`;
  return `on the ${day}th`;
}
