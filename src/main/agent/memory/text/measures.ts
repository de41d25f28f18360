// How the memory compares texts: by their content words, with plurals folded together.
import { hasArabic, withoutArticle } from '../../../../shared/language/arabic.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { cutAtBlank } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { wordSet as listOf } from '../../../../shared/text/word-sets.ts';

const STOP = listOf(`
  a an the and or but for with that this these those is are was were be been being to of in on at by it its as from
  into about my me i you your we our do does did can will would should could have has had what when where who how why
  please want need get make`);

const WORD = /[\p{L}\p{N}]+/gu;
/** Several times faster, and the same for a text that it covers. */
const ASCII_WORD = /[a-z\d]+/g;
const BEYOND_ASCII = /[^\0-\x7f]/;
const DEFAULT_LINE_CHARS = 160;
/** A line is cut at its last blank, unless that would take more than this share of it away. */
const CUT_AT_WORD_FROM = 0.6;

const counts = (word: string) => word.length >= 2 && !STOP.has(word);

/** Arabic words lose their article instead. */
function singular(word: string): string {
  if (hasArabic(word)) return withoutArticle(word);
  if (word.length <= 3 || !word.endsWith('s') || word.endsWith('ss')) return word;
  if (word.endsWith('ies')) return `${word.slice(0, -3)}y`;
  return word.endsWith('us') ? word : word.slice(0, -1);
}

/** The content words in text order, duplicates kept. All writings of a word are one: "أحمد" and "احمد", "café" and "cafe". */
export function tokenise(text: string): string[] {
  const words = BEYOND_ASCII.test(text) ? searchForm(text).match(WORD) : text.toLowerCase().match(ASCII_WORD);
  return (words ?? []).filter(counts).map(singular).filter(counts);
}

export function wordSet(text: string): Set<string> {
  return new Set(tokenise(text));
}

/** The share of the smaller set that the other holds as well. */
export function overlap(first: ReadonlySet<string>, second: ReadonlySet<string>): number {
  const [small, large] = first.size <= second.size ? [first, second] : [second, first];
  if (small.size === 0) return 0;
  let shared = 0;
  for (const word of small) if (large.has(word)) shared++;
  return shared / small.size;
}

export function similarity(first: string, second: string): number {
  return overlap(wordSet(first), wordSet(second));
}

/** One line of at most `max` characters, with an ellipsis when it was cut. */
export function oneLine(text: string, max = DEFAULT_LINE_CHARS): string {
  const line = collapseSpaces(text);
  if (line.length <= max) return line;
  return `${cutAtBlank(line, max, max * CUT_AT_WORD_FROM).trimEnd()}…`;
}

export type Tokeniser = (text: string) => readonly string[];

/** `tokenise` for one piece of work over many stored texts, each of which it cuts up only once. */
export function tokeniseOnce(): Tokeniser {
  const known = new Map<string, readonly string[]>();
  return (text) => {
    const words = known.get(text) ?? tokenise(text);
    known.set(text, words);
    return words;
  };
}
