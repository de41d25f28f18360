// Whether text taken from a PDF is words, or the nonsense that a font with a private encoding gives.
import { trimBothOf } from '../../../shared/text/spacing.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';

const MIN_CHARS = 40;
const MIN_LETTER_RATIO = 0.5;
const MIN_ALNUM_RATIO = 0.6;
const MIN_WORDS = 30;
const MIN_SMALL_WORD_RATIO = 0.04;
/** Words of every Latin language have more, and letters that were mixed up have fewer. */
const MIN_VOWEL_RATIO = 0.27;
/** In any language, and in a program's listing, fewer are. */
const MAX_ODD_WORD_RATIO = 0.15;
/** Only text that is mostly Latin is held to the word test. */
const MOSTLY_LATIN = 0.8;
const BAD_PAGE_SHARE = 0.5;

/** Real prose in any of these languages is full of them, and letter soup is not. Nor is an invoice or a CV. */
const SMALL_WORDS =
  wordSet(`the of and to a in is it that for on was with as be at by this are or from an not but have he she
  they we you i his her their our my your will can if so no all one there what which who when has had do does were been would
  should could le la les de des du un une et est en que qui pas pour dans sur au aux ce il elle nous vous ils sont avec par
  plus el los las del y es por con para una al lo se su como pero o da dos das em um uma não e di che per non sono der die und
  ist nicht zu den mit sich auf ein eine dem von ich er sie het een van ik niet op te ve bir bu için ile yang dan ini itu
  dengan untuk tidak na ya wa kwa ni và của là có không những`);

const BETWEEN_WORDS = /[\s.,:;()[\]{}=<>/_-]+/;
/** No person writes "bRE" or "lÌ3§U": a capital ends it behind a small letter, or a sign stands between its letters. */
const ODD_WORD = /\p{Ll}\p{Lu}(?!\p{Ll})|\p{L}[^\p{L}\p{M}\p{N}\p{Cf}'’&@]+\p{L}/u;

export interface QualityReport {
  /** Other than white space. */
  chars: number;
  letterRatio: number;
  alnumRatio: number;
  latinShare: number;
  smallWordRatio: number;
  vowelRatio: number;
  oddWordRatio: number;
  /** Different ones: a list of parts, sizes or marks says the same few again and again. */
  words: number;
  readable: boolean;
  reason: '' | 'symbols' | 'words';
}

export interface PagesVerdict {
  unreadable: boolean;
  /** How many pages were long enough to judge. */
  judged: number;
  /** Counted from 0. */
  bad: number[];
}

function faultOf(measures: Omit<QualityReport, 'readable' | 'reason'>): QualityReport['reason'] {
  if (measures.chars < MIN_CHARS) return '';
  if (measures.letterRatio < MIN_LETTER_RATIO && measures.alnumRatio < MIN_ALNUM_RATIO) return 'symbols';
  const isLatinProse = measures.latinShare > MOSTLY_LATIN && measures.words >= MIN_WORDS;
  const isSoup = measures.smallWordRatio < MIN_SMALL_WORD_RATIO && measures.vowelRatio < MIN_VOWEL_RATIO;
  return isLatinProse && (isSoup || measures.oddWordRatio > MAX_ODD_WORD_RATIO) ? 'words' : '';
}

/** What no reader takes for a letter: a table's lines, dots or dashes to write on, and what belongs to a number. */
const LINES = /\||([^\p{L}\p{N}\s])(?:\s*\1)+|(?<=\d\s?)[\p{Sc}%.,-]+|[\p{Sc}.,-]+(?=\s?\d)/gu;

export function textQuality(given = ''): QualityReport {
  const text = given.replace(LINES, ' ');
  const count = (pattern: RegExp) => text.match(pattern)?.length ?? 0;
  const chars = count(/\S/gu);
  const letters = count(/\p{L}/gu);
  const latin = text.normalize('NFD').match(/(?=\p{L})\p{Script=Latin}/gu) ?? [];
  const words = text
    .toLowerCase()
    .split(/[^\p{L}\p{M}']+/u)
    .filter((word) => /\p{Script=Latin}/u.test(word));
  const written = text.split(BETWEEN_WORDS).filter((word) => /\p{L}/u.test(word));
  const small = words.filter((word) => SMALL_WORDS.has(trimBothOf(word, /'/)));
  const measures = {
    chars,
    letterRatio: chars > 0 ? letters / chars : 1,
    alnumRatio: chars > 0 ? (letters + count(/\p{N}/gu)) / chars : 1,
    latinShare: letters > 0 ? latin.length / letters : 0,
    smallWordRatio: words.length > 0 ? small.length / words.length : 0,
    vowelRatio: latin.filter((letter) => /[aeiouı]/i.test(letter)).length / Math.max(1, latin.length),
    oddWordRatio: written.filter((word) => ODD_WORD.test(word)).length / Math.max(1, written.length),
    words: new Set(words).size,
  };
  const reason = faultOf(measures);
  return { ...measures, readable: !reason, reason };
}

export function pagesUnreadable(pages: readonly string[]): PagesVerdict {
  const reports = pages.map((page) => textQuality(page));
  const judged = reports.filter(({ chars }) => chars >= MIN_CHARS).length;
  const bad = reports.flatMap(({ readable }, index) => (readable ? [] : [index]));
  return { unreadable: judged > 0 && bad.length >= judged * BAD_PAGE_SHARE, judged, bad };
}

/** A PDF's pages with those of nonsense made empty, and their text together. Null when too many are nonsense. */
export function readablePages(all: readonly string[]): { text: string; pages: string[] } | null {
  const { unreadable, bad } = pagesUnreadable(all);
  const pages = all.map((page, index) => (bad.includes(index) ? '' : page));
  return unreadable ? null : { text: pages.filter(Boolean).join('\n\n'), pages };
}
