// The spoken names of punctuation marks, and finding the mark that a misheard name stands for.
import { isCommonWord } from '../words/common-words.ts';
import { isClosedClass } from '../words/word-classes.ts';
import { boundedDistance } from '../words/phonetics.ts';

/** "close" joins the word before, "open" the word after, and "free" stands between two spaces. */
type Hug = 'close' | 'open' | 'free';

export interface SpokenSymbol {
  name: string;
  glyph: string;
  hug: Hug;
  /** Its names are also ordinary words, so it must be asked for. */
  ambiguous: boolean;
}

const SYMBOLS: readonly (readonly [glyph: string, names: string, hug: Hug, ambiguous?: 'ambiguous'])[] = [
  ['.', 'period, full stop, dot, point', 'close', 'ambiguous'],
  [',', 'comma', 'close', 'ambiguous'],
  ['?', 'question mark', 'close'],
  ['!', 'exclamation mark, exclamation point, exclamation', 'close'],
  [':', 'colon', 'close', 'ambiguous'],
  [';', 'semicolon, semi colon', 'close'],
  ['…', 'ellipsis, dot dot dot', 'close'],
  ['—', 'em dash, long dash', 'free'],
  ['-', 'hyphen, dash', 'free', 'ambiguous'],
  ['(', 'open parenthesis, open bracket, open paren, left parenthesis', 'open'],
  [')', 'close parenthesis, close bracket, close paren, right parenthesis', 'close'],
  ['[', 'open square bracket, left square bracket', 'open'],
  [']', 'close square bracket, right square bracket', 'close'],
  ['"', 'quotation mark, double quote', 'free'],
  ["'", 'apostrophe, single quote', 'close'],
  ['/', 'forward slash, slash', 'free', 'ambiguous'],
  ['\\', 'backslash, back slash', 'free'],
  ['&', 'ampersand', 'free'],
  ['@', 'at sign, at symbol, at', 'free', 'ambiguous'],
  ['#', 'hash sign, hash symbol, hashtag, pound sign, number sign, hash', 'open'],
  ['$', 'dollar sign', 'open'],
  ['%', 'percent sign, percentage sign', 'close'],
  ['*', 'asterisk', 'free'],
  ['+', 'plus sign', 'free'],
  ['=', 'equals sign, equal sign', 'free'],
  ['_', 'underscore', 'free'],
  ['|', 'pipe symbol, vertical bar', 'free'],
  ['<', 'less than sign, left angle bracket', 'free'],
  ['>', 'greater than sign, right angle bracket', 'free'],
];

/** A name this long may be two edits off; a shorter one, one. */
const LONG_NAME = 6;

/** One row for each name, longest first. */
export const NAME_INDEX: readonly SpokenSymbol[] = SYMBOLS.flatMap(([glyph, names, hug, ambiguous]) =>
  names.split(', ').map((name) => ({ name, glyph, hug, ambiguous: ambiguous !== undefined })),
).toSorted((first, second) => second.name.length - first.name.length);

function joined(words: string): string {
  return words.toLowerCase().replace(/[\s-]/g, '');
}

const BY_JOINED_NAME = new Map(NAME_INDEX.map((symbol) => [joined(symbol.name), symbol]));

/** The symbol of that name, however its words are spaced. */
export function symbolNamed(name: string): SpokenSymbol | undefined {
  return BY_JOINED_NAME.get(joined(name));
}

export function nearestSymbol(words: readonly string[]): SpokenSymbol | undefined {
  const heard = joined(words.join(''));
  const exact = BY_JOINED_NAME.get(heard);
  // "Put the numbers in a table" goes on after its second word.
  if (exact || isCommonWord(heard) || isClosedClass(words.at(-1) ?? '')) return exact;
  // Two short words are too easily one edit from a short name: "write a to-do list" holds no "at".
  const ordinary = words.every(isCommonWord);
  let nearest: SpokenSymbol | undefined;
  let nearestDistance = Infinity;
  for (const [name, symbol] of BY_JOINED_NAME) {
    if (name.length < LONG_NAME && (ordinary || heard.length < 3)) continue;
    const distance = boundedDistance(heard, name, name.length >= LONG_NAME ? 2 : 1);
    if (distance < 0 || distance >= nearestDistance) continue;
    nearest = symbol;
    nearestDistance = distance;
  }
  return nearest;
}
