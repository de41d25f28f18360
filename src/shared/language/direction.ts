// Whether a text, a table or a language is to run from right to left.
import { countMatches, splitWords } from '../text/strings.ts';

const RTL_LETTER = /[\p{Script=Arabic}\p{Script=Hebrew}]/u;
const RTL_LETTERS = /(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}]/gu;
const RTL_SHARE = 0.3;
const LINE_WITH_LETTERS = /^.*\p{L}.*$/gmu;
/** ISO codes. */
const RTL_LANGUAGE = /^(?:ar|fa|ur|he|iw|ps|sd|ug|yi|ckb|dv)(?![\p{L}\p{N}_])/iu;

/** By its code, such as "ar-EG". */
export function isRtlLang(code?: string | null): boolean {
  return RTL_LANGUAGE.test(code ?? '');
}

export function isRtl(text: string): boolean {
  // Most texts have none, and counting the letters of a long one takes a while.
  if (!hasRtlLetter(text)) return false;
  const letters = countMatches(text, /\p{L}/gu);
  return letters > 0 && countMatches(text, RTL_LETTERS) / letters >= RTL_SHARE;
}

/** Counts words, since a path or an address has more letters than the Arabic sentence around it. */
function lineIsRtl(line: string): boolean {
  const words = splitWords(line).filter((word) => /\p{L}/u.test(word));
  return words.filter(hasRtlLetter).length >= words.length * RTL_SHARE;
}

/**
 * Somebody's words for an element with `dir="auto"`, which goes by the first letter of each line: "Chrome لا يعمل" would
 * run from left to right. A line that is mostly written the other way begins with a mark for it.
 */
export function ownDirection(text: string): string {
  if (!hasRtlLetter(text)) return text;
  return text.replace(LINE_WITH_LETTERS, (line) => {
    const rtl = lineIsRtl(line);
    const first = /\p{L}/u.exec(line)?.[0] ?? '';
    if (hasRtlLetter(first) === rtl) return line;
    return `${rtl ? '\u200f' : '\u200e'}${line}`;
  });
}

/** The `dir` of an element that holds somebody's words: "auto" where some lines run the one way and some the other. */
export function wordsDirection(text: string): 'auto' | 'ltr' | 'rtl' {
  if (!hasRtlLetter(text)) return 'auto';
  const [first, ...others] = new Set(text.match(LINE_WITH_LETTERS)?.map(lineIsRtl));
  if (others.length > 0) return 'auto';
  return first ? 'rtl' : 'ltr';
}

export function hasRtlLetter(text: string): boolean {
  return RTL_LETTER.test(text);
}

/** A bracket that it did not open closes what stands around it. */
const PATH = String.raw`(?<![^\s"«“(])(?:~|[A-Za-z]:)?[\\/](?:\([^\s"«»“”؟،()]*\)|[^\s"«»“”؟،()])+`;
const PATHS = new RegExp(`(${PATH})`);

/** In pieces, of which every second one is a path: among Arabic words, the marks with which it begins would move to its end. */
export function aroundPaths(text: string): string[] {
  return hasRtlLetter(text) ? text.split(PATHS) : [text];
}

const ARABIC = String.raw`[\p{Script_Extensions=Arabic}\p{Script=Hebrew}]`;
const LATIN = String.raw`\p{Script=Latin}`;
const NEVER = '(?!)';

/**
 * From the first letter to the last one, with the brackets between them whole, and with the marks that its
 * first word begins with. The dot in «تقرير.txt» begins no word, so it stays where the line has it.
 * A path runs from left to right, whatever its letters.
 */
function stretchOf(letter: string, otherLetter: string, path = NEVER): RegExp {
  const wordEnd = String.raw`\s()«»“”"`;
  const marks = String.raw`(?<![^${wordEnd}])(?:(?!${otherLetter})[^${wordEnd}])*`;
  const between = String.raw`(?!${otherLetter})[^()«»“”"]`;
  return new RegExp(
    String.raw`((?:${path}|(?:${marks})?${letter})(?:${path}|\((?:${between})*\)|${between})*(?<=[\p{L}\p{M}\p{N}\\/)+#%]))`,
    'u',
  );
}

const IN_ARABIC = stretchOf(LATIN, ARABIC, PATH);
const IN_ENGLISH = stretchOf(ARABIC, LATIN);

/** A line in pieces, of which every second one runs against it. */
export function aroundOtherDirection(line: string, direction: 'auto' | 'ltr' | 'rtl'): string[] {
  return hasRtlLetter(line) ? line.split(direction === 'rtl' ? IN_ARABIC : IN_ENGLISH) : [line];
}
