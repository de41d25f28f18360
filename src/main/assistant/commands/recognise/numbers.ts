// Numbers and lengths of time as they are said.
import { sum } from '../../../../shared/basics/numbers.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';

const NUMBER_WORDS = new Map([
  ...ENGLISH_NUMBERS,
  ...Object.entries({ hundred: 100, a: 1, an: 1, couple: 2, few: 3 }),
]);
const DIGITS = /^\d+(?:\.\d+)?$/;

const UNIT_SECONDS = new Map(
  Object.entries({ hour: 3600, hr: 3600, minute: 60, min: 60, second: 1, sec: 1 }),
);
const PARTS = new Map(Object.entries({ half: 0.5, quarter: 0.25, 'three quarters': 0.75 }));
/** With the articles beside it, which would otherwise count as one more. */
const PART = /\b(?:a\s+)?(half|quarter|three quarters)\b(?:\s+of)?(?:\s+an?\b)?/;
/** A unit, what was said before it, and the half of "a minute and a half". */
const LENGTH = new RegExp(
  String.raw`(.*?)(?<![a-z])(${[...UNIT_SECONDS.keys()].join('|')})s?\b(?:\s+a\s+(half|quarter)\b)?`,
  'g',
);
const ARTICLE_OF_A_FEW = /\ba\s+(?=(?:couple|few)\b)/;

const wordsOf = (text: string) => text.replace(ARTICLE_OF_A_FEW, '').match(/[^\s-]+/g) ?? [];

/** Reads up to the first word that is no number. Null when that is the first. */
function numberOf(words: readonly string[]): number | null {
  const [only = ''] = words;
  if (words.length === 1 && DIGITS.test(only)) return Number(only);
  let total: number | null = null;
  for (const word of words) {
    const value = NUMBER_WORDS.get(word);
    if (value === undefined) break;
    total = word === 'hundred' ? (total ?? 1) * value : (total ?? 0) + value;
  }
  return total;
}

/** "Two", "about two", "two and a half". A unit without a number is one. */
function countIn(said: string): number {
  const part = PARTS.get(PART.exec(said)?.[1] ?? '') ?? 0;
  const words = wordsOf(said.replace(PART, ' ')).filter((word) => word !== 'of');
  const endsInDigits = DIGITS.test(words.at(-1) ?? '');
  const start = endsInDigits ? -1 : words.findLastIndex((word) => !NUMBER_WORDS.has(word)) + 1;
  return (numberOf(words.slice(start)) ?? (part ? 0 : 1)) + part;
}

const ARABIC_LENGTHS = new Map(
  Object.entries({
    ثانيه: 'second',
    ثواني: 'seconds',
    ثانيتين: '2 seconds',
    دقيقه: 'minute',
    دقايق: 'minutes',
    دقيقتين: '2 minutes',
    ساعه: 'hour',
    نص: 'a half',
    نصف: 'a half',
    ربع: 'a quarter',
  }),
);

/** A length of time in Arabic words as English ones: «دقيقه ونص» is "minute and a half". Other words stay. */
export function englishLength(words: string): string {
  const inEnglish = (word: string) =>
    ARABIC_LENGTHS.get(word) ?? ARABIC_NUMBERS.get(word)?.toString() ?? word;
  return words
    .replace(/(?<!\S)و(?=\S)/g, 'and ')
    .split(' ')
    .map(inEnglish)
    .join(' ');
}

/** In whole seconds. A bare number counts as seconds. */
export function spokenDuration(words: string): number | null {
  const text = words
    .toLowerCase()
    .replace(/\band\b/g, ' ')
    .replace(/\s+/g, ' ');
  const lengths = Array.from(
    text.matchAll(LENGTH),
    ([, said = '', unit = '', more = '']) =>
      (countIn(said) + (PARTS.get(more) ?? 0)) * (UNIT_SECONDS.get(unit) ?? 0),
  );
  const seconds = lengths.length > 0 ? sum(lengths) : numberOf(wordsOf(text));
  return seconds === null ? null : Math.round(seconds);
}
