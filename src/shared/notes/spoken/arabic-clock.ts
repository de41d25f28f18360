// Reads a time of day that is said in Arabic, in the spelling of `normalizeArabic`.
import { ARABIC_NUMBERS } from '../../language/arabic-numbers.ts';
import { anyPhrase } from '../../text/word-sets.ts';
import { type ArabicTime, DAY, EVENING, MORNING, NIGHT, NOON } from './arabic-day-words.ts';
import { whole } from './pieces.ts';

/** "The fifth" hour, and so on. */
const NAMED_HOURS = new Map(
  [
    'الواحده',
    'الثانيه',
    'الثالثه',
    'الرابعه',
    'الخامسه',
    'السادسه',
    'السابعه',
    'الثامنه',
    'التاسعه',
    'العاشره',
    'الحاديه عشره',
    'الثانيه عشره',
  ].map((name, position) => [name, position + 1]),
);

export const FRACTIONS = new Map(
  Object.entries({ 30: 'نص,نصف,النصف,نصفا', 15: 'ربع,الربع,ربعا', 20: 'تلت,ثلث,التلت,الثلث,ثلثا' }).flatMap(
    ([minutes, words]) => words.split(',').map((word): [string, number] => [word, Number(minutes)]),
  ),
);

export const NUMBER = anyPhrase(ARABIC_NUMBERS.keys(), ' ');
const HOUR_WORDS = [...ARABIC_NUMBERS].flatMap(([word, value]) => (value <= 12 ? [word] : []));
const NAMED_HOUR = anyPhrase(NAMED_HOURS.keys(), ' ');
const HOUR = `(?:${NAMED_HOUR}|(?:ال)?${anyPhrase(HOUR_WORDS, ' ')})`;
/**
 * What is added to an hour or taken from it: "ونص", "الا خمسه", "وعشر دقايق", and "ونص وخمسه". Without "and" before it,
 * it may not begin with any of `others`.
 */
export function aroundTheHour(others: string): string {
  const amount = String.raw`${anyPhrase(FRACTIONS.keys())}|\d{1,2}|${NUMBER}`;
  return (
    String.raw`(?:\s(?:(?<less>الا)\s|و\s?|(?!${others}))(?<more>${amount})(?:\s(?:دقيقه|دقايق))?` +
    String.raw`(?:(?<=نصف?)\s(?<five>الا\s|و)(?:5|خمسه|خمس)(?:\sدقايق)?)?)?`
  );
}

const BESIDE_AN_HOUR = [MORNING, EVENING, NOON].map(({ source }) => source).join('|');
export const THE_HOUR = '(?:في تمام |في |علي |ع )?(?:الساعه|ساعه|للساعه|عالساعه)';
const CLOCK_FORMS = [
  whole(String.raw`(?:${THE_HOUR}|علي|منبه)\s(?<hour>\d{1,2})(?::(?<minute>\d{2}))?${aroundTheHour(NUMBER)}`),
  whole(String.raw`${THE_HOUR}\s(?<hour>${HOUR})${aroundTheHour(NUMBER)}`),
  // "In the second" is rather of that unit, and "in the fifth of" of something else.
  whole(
    String.raw`(?:في|علي|عند)\s(?!الثانيه(?! عشره))(?<hour>${NAMED_HOUR})${aroundTheHour(NUMBER)}(?! من )`,
  ),
  // "At seven" is a time at the end, or beside another word for one. "On three contracts" is none.
  whole(
    String.raw`(?:في|علي|ع|مع(?=\sال))\s(?<hour>${HOUR})${aroundTheHour(NUMBER)}` +
      String.raw`(?=[.،,!]?$|\s(?:في )?(?:${BESIDE_AN_HOUR}|${DAY.source}))`,
  ),
  // "8 in the morning"
  whole(
    String.raw`(?<hour>\d{1,2}|${anyPhrase(HOUR_WORDS, ' ')})(?::(?<minute>\d{2}))?${aroundTheHour(NUMBER)}` +
      String.raw`(?=\s(?:${BESIDE_AN_HOUR}))`,
  ),
];

export function numberOf(words: string): number {
  return NAMED_HOURS.get(words) ?? ARABIC_NUMBERS.get(words.replace(/^ال/, '')) ?? Number(words);
}

/** Negative for what is taken from the hour. */
export function minutesAround({ less, more = '', five }: Record<string, string | undefined> = {}): number {
  const minutes = FRACTIONS.get(more) ?? numberOf(more);
  const beside = five ? (five === 'و' ? 5 : -5) : 0;
  return less ? -minutes : minutes + beside;
}

/** Twelve and the small hours "at night" belong to the morning, and so do the last hours before noon. */
function suffixOf(text: string, hour: number): { suffix: string; said: string } | null {
  const morning = MORNING.exec(text)?.[0];
  if (morning) return { suffix: ' am', said: morning };
  const evening = EVENING.exec(text)?.[0];
  const noon = NOON.exec(text)?.[0];
  if (!evening) return noon ? { suffix: hour === 10 || hour === 11 ? ' am' : ' pm', said: noon } : null;
  return { suffix: NIGHT.test(evening) && (hour === 12 || hour < 5) ? ' am' : ' pm', said: evening };
}

/** Undefined without a clock time, null when its hour is none. */
export function clockTime(text: string): ArabicTime | null | undefined {
  const match = CLOCK_FORMS.map((form) => form.exec(text)).find(Boolean);
  if (!match) return undefined;
  const { hour: said = '', minute = '0' } = match.groups ?? {};
  let hour = numberOf(said);
  if (hour > 24) return null;
  let past = minutesAround(match.groups) || Number(minute);
  if (past < 0) {
    past += 60;
    hour = hour === 0 ? 23 : hour === 1 ? 12 : hour - 1;
  }
  const suffix = hour <= 12 ? suffixOf(text, hour) : null;
  return {
    english: `at ${hour}:${String(past).padStart(2, '0')}${suffix?.suffix ?? ''}`,
    consumed: suffix ? [match[0], suffix.said] : [match[0]],
  };
}
