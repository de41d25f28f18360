// Days and parts of the day as they are said in Arabic: "tomorrow", "in the morning". All words are in the spelling of
// `normalizeArabic`.
import { anyPhrase } from '../../text/word-sets.ts';
import { whole } from './pieces.ts';

/** What was said of the time, for `parseWhen`. */
export interface ArabicTime {
  /** Such as "at 5:30 pm tomorrow". */
  english: string;
  /** The words that it came from. */
  consumed: string[];
}

const DAYS = new Map([
  ['بعد بكره', 'the day after tomorrow'],
  ['بعد بكرا', 'the day after tomorrow'],
  ['بكره', 'tomorrow'],
  ['بكرا', 'tomorrow'],
  ['باكر', 'tomorrow'],
  ['غدوه', 'tomorrow'],
  ['بعد غد', 'the day after tomorrow'],
  ['بعد الغد', 'the day after tomorrow'],
  ['غدا', 'tomorrow'],
  ['غد', 'tomorrow'],
  ['يوم غد', 'tomorrow'],
  ['الغد', 'tomorrow'],
  ['الليله', 'tonight'],
  ['اليوم', 'today'],
  ['النهارده', 'today'],
  ['انهارده', 'today'],
]);
export const DAY = whole(anyPhrase(DAYS.keys(), ' '));

/** "Good morning" and "good evening" */
const NO_GREETING = '(?! (?:الخير|النور))';
export const MORNING = whole(`الصبح|صباحا|الصباح|صباح${NO_GREETING}|الفجر|فجرا|بدري`);
const NIGHT_WORDS = 'بالليل|بليل|الليل|ليلا';
export const NIGHT = whole(NIGHT_WORDS);
export const NOON = whole('الضهر|الظهر|ظهرا');
const AFTERNOON_WORDS = 'العصر|عصرا|بعد الضهر|بعد الظهر';
export const EVENING = whole(
  [NIGHT_WORDS, AFTERNOON_WORDS, `مساءا|المساء|مساء${NO_GREETING}|بالمسا|المسا|العشيه|المغرب`].join('|'),
);
/** What they are when no hour is said. */
const PARTS_OF_DAY = [
  { said: MORNING, english: 'morning' },
  { said: NIGHT, english: 'night' },
  { said: whole(AFTERNOON_WORDS), english: 'afternoon' },
  { said: EVENING, english: 'evening' },
  { said: NOON, english: 'noon' },
];

export function dayWord(text: string): ArabicTime | null {
  const day = DAY.exec(text)?.[0];
  return day ? { english: DAYS.get(day) ?? '', consumed: [day] } : null;
}

/** "Night" by itself is tonight. */
export function partOfDay(text: string, hasDay: boolean): ArabicTime | null {
  for (const { said, english } of PARTS_OF_DAY) {
    const words = said.exec(text)?.[0];
    if (words) return { english: english === 'night' && !hasDay ? 'tonight' : english, consumed: [words] };
  }
  return null;
}
