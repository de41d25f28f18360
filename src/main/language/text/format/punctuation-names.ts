// The spoken names of punctuation marks and of layout, in English and Arabic, and finding the mark that a misheard name
// stands for.
import { anySpelling, hasArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';
import { isCommonWord } from '../words/common-words.ts';
import { isClosedClass } from '../words/word-classes.ts';
import { boundedDistance } from '../words/phonetics.ts';

/** "close" joins the word before, "open" the word after, "free" stands between two spaces, and "break" takes them all. */
type Hug = 'close' | 'open' | 'free' | 'break';

/**
 * How likely the name is meant as the mark, as points that `said-marks.ts` adds to. "Comma" is hardly ever a word of the
 * text, a period is often a time, and a dash often one of salt. "asked" is a mark only where it is asked for: "type a …".
 */
type OwnPoints = 2 | 0 | -1 | 'asked';

export interface SpokenSymbol {
  name: string;
  glyph: string;
  hug: Hug;
  points: OwnPoints;
}

/** Each verb with each of its objects. */
function orders(verbs: string, objects: string): string {
  return verbs
    .split(', ')
    .flatMap((verb) => objects.split(', ').map((object) => `${verb} ${object}`))
    .join(', ');
}

const OPEN = 'افتح, فتح';
const CLOSE = 'اقفل, قفل, أغلق, إغلاق, سكر';
const BRACKET = 'قوس, القوس, أقواس, الأقواس';
const QUOTE = ['تنصيص', 'اقتباس']
  .flatMap((name) => ['', 'علامة ', 'علامات '].flatMap((sign) => [`${sign}${name}`, `${sign}ال${name}`]))
  .join(', ');

const SYMBOLS: readonly (readonly [glyph: string, names: string, hug: Hug, points?: OwnPoints])[] = [
  ['.', 'full stop', 'close'],
  ['.', 'period, نقطة', 'close', 0],
  ['.', 'dot, point', 'close', 'asked'],
  [',', 'comma', 'close'],
  ['،', 'فاصلة, فصلة', 'close'],
  ['?', 'question mark', 'close'],
  ['؟', 'علامة استفهام, علامة سؤال', 'close'],
  ['!', 'exclamation mark, exclamation point, علامة تعجب', 'close'],
  ['!', 'exclamation', 'close', 0],
  [':', 'colon, نقطتين, نقطتان', 'close', 0],
  [':', 'نقطتين رأسيتين, نقطتان رأسيتان, نقطتين فوق بعض', 'close'],
  [';', 'semi colon', 'close'],
  ['؛', 'فاصلة منقوطة', 'close'],
  ['…', 'ellipsis, dot dot dot, نقطة نقطة نقطة', 'close'],
  ['—', 'em dash, long dash', 'free'],
  ['-', 'hyphen, dash', 'free', 0],
  ['(', 'open parenthesis, open bracket, open paren, left parenthesis', 'open'],
  ['(', orders(OPEN, BRACKET), 'open'],
  [')', 'close parenthesis, close bracket, close paren, right parenthesis', 'close'],
  [')', orders(CLOSE, BRACKET), 'close'],
  ['[', 'open square bracket, left square bracket', 'open'],
  [']', 'close square bracket, right square bracket', 'close'],
  ['{', 'open brace', 'open'],
  ['}', 'close brace', 'close'],
  ['"', 'quotation mark, double quote', 'free'],
  ['"', 'open quote, open quotes, open quotation mark', 'open'],
  ['"', 'close quote, close quotes, close quotation mark, end quote, end quotes', 'close'],
  ['"', orders(OPEN, QUOTE), 'open'],
  ['"', orders(CLOSE, QUOTE), 'close'],
  ["'", 'apostrophe, single quote', 'close', 0],
  ['/', 'forward slash, slash', 'free', 'asked'],
  ['\\', 'back slash', 'free', 0],
  ['&', 'ampersand', 'free'],
  ['@', 'at sign, at symbol', 'free'],
  ['@', 'at', 'free', 'asked'],
  ['#', 'hash sign, hash symbol, number sign', 'open'],
  ['#', 'hashtag, pound sign', 'open', 0],
  ['#', 'hash', 'open', 'asked'],
  ['$', 'dollar sign', 'open'],
  ['%', 'percent sign, percentage sign', 'close'],
  ['*', 'asterisk', 'free', 0],
  ['+', 'plus sign', 'free'],
  ['=', 'equals sign, equal sign', 'free'],
  ['_', 'underscore', 'free', 0],
  ['|', 'pipe symbol, vertical bar', 'free'],
  ['<', 'less than sign, left angle bracket', 'free'],
  ['>', 'greater than sign, right angle bracket', 'free'],
  ['\n\n', 'new paragraph, فقرة جديدة', 'break'],
  ['\n', 'new line, line break, سطر جديد', 'break'],
  ['\n- ', 'bullet point', 'break'],
  ['\n- ', 'next point', 'break'],
  ['\n1. ', 'next item', 'break'],
  ['\n1. ', 'number one', 'break', -1],
];

/** A name this long may be two edits off; a shorter one, one. */
const LONG_NAME = 6;

/** One row for each name, longest first. */
const NAME_INDEX: readonly SpokenSymbol[] = SYMBOLS.flatMap(([glyph, names, hug, points = 2]) =>
  names.split(', ').map((name) => ({ name, glyph, hug, points })),
).toSorted((first, second) => second.name.length - first.name.length);

function joined(words: string): string {
  return normalizeForMatch(words).replace(/[\s-]/g, '');
}

const BY_JOINED_NAME = new Map(NAME_INDEX.map((symbol) => [joined(symbol.name), symbol]));
/** Those that English words can be misheard for. */
const ENGLISH_NAMES = [...BY_JOINED_NAME].filter(([name, { hug }]) => !hasArabic(name) && hug !== 'break');

function patternOf(symbols: readonly SpokenSymbol[]): string {
  const names = symbols.map(({ name }) => name);
  // «فصله» is mostly "he dismissed him".
  const arabic = `(?!فصله)${anySpelling(anyPhrase(names.filter(hasArabic)))}`;
  // The recogniser may write "fullstop" as well.
  return `(?:${anyPhrase(
    names.filter((name) => !hasArabic(name)),
    String.raw`[\s-]*`,
  )}|${arabic})`;
}

export const ANY_NAME = patternOf(NAME_INDEX);
/** Those that are marks without being asked for. */
export const MARK_NAME = patternOf(NAME_INDEX.filter(({ points }) => points !== 'asked'));

/** The symbol of that name, however its words are spaced. */
export function symbolNamed(name: string): SpokenSymbol | undefined {
  return BY_JOINED_NAME.get(joined(name));
}

/** Ordinary words are what was said: "write and sign", "a full stock list". */
export function nearestSymbol(words: readonly string[]): SpokenSymbol | undefined {
  const heard = joined(words.join(''));
  const exact = BY_JOINED_NAME.get(heard);
  if (exact || isClosedClass(words.at(-1) ?? '') || words.every(isCommonWord)) return exact;
  let nearest: SpokenSymbol | undefined;
  let nearestDistance = Infinity;
  for (const [name, symbol] of ENGLISH_NAMES) {
    if (name.length < LONG_NAME && heard.length < 3) continue;
    const distance = boundedDistance(heard, name, name.length >= LONG_NAME ? 2 : 1);
    if (distance < 0 || distance >= nearestDistance) continue;
    nearest = symbol;
    nearestDistance = distance;
  }
  return nearest;
}

/** What only code has a name for, or takes for another mark than a letter does */
const IN_CODE = new Map(
  Object.entries({
    '-': 'minus',
    '#': 'pound',
    '+': 'plus',
    '~': 'tilde',
    '*': 'star',
    '%': 'percent',
    $: 'dollar',
    '=': 'equals',
    '^': 'caret',
    '|': 'pipe',
    '[': 'open bracket',
    ']': 'close bracket',
    '"': 'quote',
    '<': 'less than',
    '>': 'greater than',
    ' ': 'space',
  }).map(([glyph, name]) => [name, glyph]),
);
/** Those of several words */
export const LONG_NAME_IN_CODE = anyPhrase(
  [...IN_CODE.keys(), ...NAME_INDEX.map(({ name }) => name)].filter((name) => name.includes(' ')),
);

export function glyphInCode(name: string): string | undefined {
  return IN_CODE.get(name) ?? symbolNamed(name)?.glyph;
}
