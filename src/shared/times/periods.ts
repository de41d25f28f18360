// Names of times. Only where the rows of a table follow each other in time is there a change from the first to the last.
import { normalizeForMatch } from '../language/arabic.ts';
import { splitWords } from '../text/strings.ts';
import { ARABIC } from './words/arabic.ts';
import { ENGLISH } from './words/english.ts';

const SHORT_NAME = 3;
const NAMES = [ENGLISH, ARABIC].flatMap(({ month, weekday, unit }) => [...month, ...weekday, ...unit]);
/** Also "Mon", and the quarters and halves of a year. */
const PERIOD_WORDS: ReadonlySet<string> = new Set([
  ...NAMES.flatMap(([phrases]) => phrases.split(/[,\s]/)),
  ...ENGLISH.weekday.map(([name]) => name.slice(0, SHORT_NAME)),
  ...splitWords('q quarter h half fy ربع الربع نصف النصف'),
]);
const YEAR = /^(?:1[3-9]|2[01])\d\d$/;

const partsOf = (text: string) => normalizeForMatch(text).match(/\p{L}+|\d+/gu) ?? [];

/** Whether a text names a day, or any other time: "Only on Tuesday", "At 8". */
export const namesTime = (text: string) =>
  partsOf(text).some((part) => /\d/.test(part) || PERIOD_WORDS.has(part));

/** "March", "Q2 2024", "2024-03-01" and "Week 3" are, but not "North" or "17". */
export function isPeriod(label: string): boolean {
  const parts = partsOf(label);
  const words = parts.filter((part) => !/\d/.test(part));
  if (!words.every((word) => PERIOD_WORDS.has(word))) return false;
  return words.length > 0 || parts.length > 1 || YEAR.test(parts[0] ?? '');
}
