// Names of times, such as those by which the columns of a table follow each other.
import { normalizeForMatch } from '../language/arabic.ts';
import { splitWords } from '../text/strings.ts';
import { ARABIC } from './words/arabic.ts';
import { ENGLISH } from './words/english.ts';

const SHORT_NAME = 3;
const LANGUAGES = [ENGLISH, ARABIC];
const phrasesOf = (names: readonly (readonly [string, unknown])[]) =>
  names.flatMap(([phrases]) => phrases.split(','));
/** Also "Mon". */
const DATE_WORDS: readonly string[] = [
  ...LANGUAGES.flatMap(({ month, weekday }) => phrasesOf([...month, ...weekday])).flatMap(splitWords),
  ...ENGLISH.weekday.map(([name]) => name.slice(0, SHORT_NAME)),
];
const UNIT_WORDS = LANGUAGES.flatMap(({ unit }) => phrasesOf(unit)).flatMap(splitWords);
/** Also "tomorrow". A day or a year without a name is no time that anybody could note. */
const TIME_WORDS: ReadonlySet<string> = new Set([
  ...DATE_WORDS.filter((word) => !UNIT_WORDS.includes(word)),
  ...LANGUAGES.flatMap(({ day }) => phrasesOf(day)).filter((phrase) => !phrase.includes(' ')),
]);
/** Also the seasons, quarters and halves of a year. */
const PERIOD_WORDS: ReadonlySet<string> = new Set([
  ...DATE_WORDS,
  ...UNIT_WORDS,
  ...splitWords('spring summer autumn fall winter الربيع الصيف الخريف الشتاء'),
  ...splitWords('q quarter h half fy ربع الربع نصف النصف'),
]);
const YEAR = /^(?:1[3-9]|2[01])\d\d$/;

const partsOf = (text: string) => normalizeForMatch(text).match(/\p{L}+|\d+/gu) ?? [];

/** "For", "in" or "and", which Arabic writes in front of a word. */
const PREFIX = /^[وبل](?=\p{L}{3})/u;

/** Whether a text names a day, or has any other time or figure: "Only on Tuesday", "At 8". */
export const namesTime = (text: string) =>
  partsOf(text).some(
    (part) => /\d/.test(part) || TIME_WORDS.has(part) || TIME_WORDS.has(part.replace(PREFIX, '')),
  );

/** "March", "Q2 2024", "2024-03-01" and "Week 3" are, but not "North" or "17". */
export function isPeriod(label: string): boolean {
  const parts = partsOf(label);
  const words = parts.filter((part) => !/\d/.test(part));
  if (!words.every((word) => PERIOD_WORDS.has(word))) return false;
  return words.length > 0 || parts.length > 1 || YEAR.test(parts[0] ?? '');
}
