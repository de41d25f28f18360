// Turns a time said in Arabic into the English phrase that `parseWhen` understands. The text, and so every word here, is
// in the spelling of `normalizeArabic`.
import { anyOf } from '../../text/word-sets.ts';
import { aroundTheHour, clockTime, FRACTIONS, minutesAround, NUMBER, numberOf } from './arabic-clock.ts';
import { dayOf, HIJRI_DATE, repeatOf } from './arabic-dates.ts';
import { type ArabicTime, partOfDay } from './arabic-day-words.ts';
import { whole } from './pieces.ts';

/** `two` marks the dual forms, which say their count themselves. */
const UNITS: readonly { words: string; unit: string; two?: true }[] = [
  { words: 'دقيقتين', unit: 'minutes', two: true },
  { words: 'دقايق,دقيقه,دقيقا,دقيقي', unit: 'minutes' },
  { words: 'ساعتين', unit: 'hours', two: true },
  { words: 'ساعات,ساعه', unit: 'hours' },
  { words: 'ثانيتين', unit: 'seconds', two: true },
  { words: 'ثواني,ثوان,ثانيه', unit: 'seconds' },
  { words: 'يومين', unit: 'days', two: true },
  { words: 'ايام,يوم', unit: 'days' },
  { words: 'اسبوعين', unit: 'weeks', two: true },
  { words: 'اسابيع,اسبوع', unit: 'weeks' },
  { words: 'شهرين', unit: 'months', two: true },
  { words: 'شهور,اشهر,شهر', unit: 'months' },
];

const UNIT = anyOf(UNITS.map(({ words }) => words).join(','));
const RELATIVE = whole(
  String.raw`(?:في خلال|بعد|كمان|خلال|عقب)\s(?:(?<part>نصف|نص|ربع|تلت|ثلث)\sساعه|` +
    String.raw`(?:(?<count>\d{1,4}|${NUMBER})\s)?(?<unit>${UNIT})${aroundTheHour(String.raw`\d|${NUMBER}`)})`,
);

function relativeTime(text: string): ArabicTime | null | undefined {
  const match = RELATIVE.exec(text);
  if (!match) return undefined;
  const consumed = [match[0]];
  const { part, count, unit: word = '' } = match.groups ?? {};
  if (part) return { english: `in ${FRACTIONS.get(part)} minutes`, consumed };
  const unit = UNITS.find(({ words }) => words.split(',').includes(word));
  const amount = unit?.two ? 2 : count === undefined ? 1 : numberOf(count);
  if (!unit || amount <= 0) return null;
  const more = minutesAround(match.groups);
  if (unit.unit === 'hours' && more) return { english: `in ${amount * 60 + more} minutes`, consumed };
  return { english: `in ${amount} ${unit.unit}`, consumed };
}

export function arabicTime(text: string): ArabicTime | null {
  if (HIJRI_DATE.test(text)) return null;
  const relative = relativeTime(text);
  if (relative !== undefined) return relative;
  const clock = clockTime(text);
  if (clock === null) return null;
  const repeat = repeatOf(text);
  const day = dayOf(text.replace(repeat?.consumed[0] ?? '', ' '));
  const part = clock ? null : partOfDay(text, day !== null);
  const parts = [clock, repeat, day, part].filter((found) => found !== null && found !== undefined);
  if (parts.length === 0) return null;
  return {
    english: parts.map(({ english }) => english).join(' '),
    consumed: parts.flatMap(({ consumed }) => consumed),
  };
}
