// Numbers and lengths of time as they are said.
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';

const NUMBER_WORDS = new Map([
  ...ENGLISH_NUMBERS,
  ...Object.entries({ hundred: 100, a: 1, an: 1, couple: 2, few: 3 }),
]);

const DIGITS = /^-?\d+(?:\.\d+)?$/;
const MINUTES = /([\w\s-]*?)\s*(?<![a-z])(?:minutes?|mins?)\b/;
const SECONDS = /([\w\s-]*?)\s*(?<![a-z])(?:seconds?|secs?)\b/;
// An article beside these would otherwise count as one more.
const HALF = /\b(?:a\s+)?half(?:\s+a)?\b/;
const ARTICLE_OF_A_FEW = /\ba\s+(?=(?:couple|few)\b)/;

/** Reads up to the first word that is no number. */
function spokenNumber(words: string): number | null {
  const text = words.trim().toLowerCase().replace(ARTICLE_OF_A_FEW, '');
  if (DIGITS.test(text)) return Number(text);
  let total: number | null = null;
  for (const word of text.split(/[\s-]+/)) {
    const value = NUMBER_WORDS.get(word);
    if (value === undefined) break;
    total = word === 'hundred' ? (total ?? 1) * value : (total ?? 0) + value;
  }
  return total;
}

function wholeMinutes(words: string): number {
  return spokenNumber(words.replace(HALF, ' ')) ?? (HALF.test(words) ? 0 : 1);
}

/** In whole seconds. A bare number counts as seconds. */
export function spokenDuration(words: string): number | null {
  const text = words
    .toLowerCase()
    .replace(/\band\b/g, ' ')
    .trim();
  const minutes = MINUTES.exec(text);
  const seconds = SECONDS.exec(minutes ? text.slice(minutes.index + minutes[0].length) : text);
  if (!minutes && !seconds) {
    const number = spokenNumber(text);
    return number === null ? null : Math.round(number);
  }
  const fromMinutes = minutes ? 60 * wholeMinutes(minutes[1] ?? '') + (HALF.test(text) ? 30 : 0) : 0;
  return Math.round(fromMinutes + (spokenNumber(seconds?.[1] ?? '') ?? 0));
}
