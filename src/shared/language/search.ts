// The one way in which the program looks something up: texts are compared in one form, however each was written, and a
// search finds what holds all of its words. Sent text that is read back is compared exactly, and not here.
import { withoutAccents } from '../text/letters.ts';
import { collapseSpaces, escapeRegExp, splitWords } from '../text/strings.ts';
import { hasArabic, normalizeArabic, withoutArticle, wordsWithin, writingsOf } from './arabic.ts';

const ONLY_ASCII = /^[\0-\x7F]*$/;
/** Marks of direction, joiners, and what makes an emoji of a sign. */
const INVISIBLE = /[\p{Cf}\uFE0F]/gu;

/** What is no accent, but is left out or written otherwise just as often. */
const OTHERWISE: Readonly<Record<string, string>> = {
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ı: 'i',
  ё: 'е',
  ک: 'ك',
  ی: 'ي',
  '٪': '%',
};
const WRITTEN_OTHERWISE = new RegExp(`[${Object.keys(OTHERWISE).join('')}]`, 'g');
const SINGLE_QUOTES = /[\u2018-\u201B]/g;
const DOUBLE_QUOTES = /[\u201C-\u201F«»]/g;
const DASHES = /[\u2010-\u2015\u2212]/g;

/** In lower case and on one line, without accents, with Western digits and one spelling for Arabic. */
export function searchForm(text: string): string {
  if (ONLY_ASCII.test(text)) return collapseSpaces(text.toLowerCase());
  const plain = withoutAccents(text.normalize('NFKC').toLowerCase().replace(INVISIBLE, ''))
    .replace(SINGLE_QUOTES, "'")
    .replace(DOUBLE_QUOTES, '"')
    .replace(DASHES, '-')
    .replace(WRITTEN_OTHERWISE, (sign) => OTHERWISE[sign] ?? sign);
  return normalizeArabic(plain);
}

/** ".pdf" keeps its dot. */
const AROUND_A_WORD = /^[,;:!?"'()]+|[,.;:!?"'()]+$/g;
/** What Arabic writes together with the word after it. */
const JOINED = String.raw`(?<!\p{L})(?:[وبفك]?ال|لل|[وبل])?`;
const BETWEEN_WORDS = String.raw`[^\p{L}\p{N}]+`;
const NOTHING = /(?!)/;

const MARK_WITHIN = /(?<=\p{L})['-](?=\p{L})/gu;

/** "dont" finds "don't" and "wifi" finds "Wi-Fi", and the other way round. */
function exactly(word: string): string {
  return Array.from(word.replace(MARK_WITHIN, ''), escapeRegExp)
    .join('\0')
    .replace(/(?<=\p{L})\0(?=\p{L})/gu, "['-]?")
    .replaceAll('\0', '');
}

/** «للفاتورة» also finds «فاتورة» and «بالفاتورة». */
function patternOf(word: string): string {
  const inside = hasArabic(word) ? [withoutArticle(word), ...wordsWithin(word)] : [];
  const joined = [...new Set(inside)]
    .filter((alone) => alone !== word && alone.length > 2)
    .map((alone) => JOINED + exactly(alone));
  return `(?:${[exactly(word), ...joined].join('|')})`;
}

function wordsOf(query: string): string[] {
  return splitWords(searchForm(query))
    .map((word) => word.replace(AROUND_A_WORD, ''))
    .filter(Boolean);
}

/** Where an offset in a text's search form lies in the text itself. The two are walked together, word by word. */
function placeOf(offset: number, text: string): number {
  let start = 0;
  for (const { 0: word, index } of text.matchAll(/\S+/g)) {
    const { length } = searchForm(word);
    if (length === 0) continue;
    if (offset <= start + length) {
      let inside = 0;
      while (searchForm(word.slice(0, inside)).length < offset - start) inside++;
      return index + inside;
    }
    start += length + 1;
  }
  return text.length;
}

const WRITINGS: Readonly<Record<string, string>> = { ه: '[هة]', ي: '[يىی]', ك: '[كک]' };

/** The source of a pattern for other programs, which finds a word of a search in a text that is decomposed (NFKD). */
export function decomposedPattern(word: string): string {
  const letters = Array.from(word, (letter) =>
    /\d/.test(letter) ? `[${writingsOf(letter).join('')}]` : (WRITINGS[letter] ?? escapeRegExp(letter)),
  );
  return letters.join(String.raw`[\p{M}\u0640]*`);
}

/** The different words of three letters or more, in their search form. */
export function longWords(text: string): Set<string> {
  return new Set(searchForm(text).match(/[\p{L}\p{N}]{3,}/gu));
}

export interface Search {
  /** In their search form. */
  words: readonly string[];
  /** Whether a text in its search form holds all the words, in any order. Without words, every text does. */
  isIn(text: string): boolean;
  /** How many of the words it holds. */
  countIn(text: string): number;
  /** Where in a text as it was written the first of the words stands; 0 when none does. */
  placeIn(text: string): number;
}

/** Finds what holds the words of a query. */
export function searchFor(query: string, mostWords = Infinity): Search {
  const words = wordsOf(query).slice(0, mostWords);
  const patterns = words.map((word) => new RegExp(patternOf(word), 'u'));
  return {
    words,
    isIn: (text) => patterns.every((pattern) => pattern.test(text)),
    countIn: (text) => patterns.filter((pattern) => pattern.test(text)).length,
    placeIn(text) {
      const folded = searchForm(text);
      const places = patterns.map((pattern) => folded.search(pattern)).filter((at) => at >= 0);
      return places.length > 0 ? placeOf(Math.min(...places), text) : 0;
    },
  };
}

export interface Phrase {
  /** Whether it is in a text that is given in its search form. */
  isIn(text: string): boolean;
  /** Where it stands in a text as it was written. */
  spanIn(text: string): { start: number; end: number } | null;
}

/** Finds words that follow each other, whatever parts them. */
export function phraseOf(phrase: string): Phrase {
  const words = wordsOf(phrase);
  const pattern = words.length > 0 ? new RegExp(words.map(patternOf).join(BETWEEN_WORDS), 'u') : NOTHING;
  return {
    isIn: (text) => pattern.test(text),
    spanIn(text) {
      const found = pattern.exec(searchForm(text));
      if (!found) return null;
      const { 0: held, index } = found;
      return { start: placeOf(index, text), end: placeOf(index + held.length, text) };
    },
  };
}

export function holdsPhrase(text: string, phrase: string): boolean {
  return phraseOf(phrase).isIn(searchForm(text));
}
