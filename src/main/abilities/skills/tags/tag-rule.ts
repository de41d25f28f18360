// What a rule of the skill tags is made of. English entries are whole words, Arabic ones begin a word, and every pattern
// is bounded or anchored, since a request can be a whole pasted document.
import { hasArabic, normalizeArabic } from '../../../../shared/language/arabic.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { firstLine } from '../../../../shared/text/cut.ts';

export interface TaggedText {
  text: string;
  firstLine: string;
  /** With the variants of its letters made one; empty when the text has no Arabic. */
  arabic: string;
}

export type Test = (text: TaggedText) => boolean;
export type TagRule = readonly [tag: string, test: Test];

export function textToTag(text: string): TaggedText {
  return { text, firstLine: firstLine(text), arabic: hasArabic(text) ? normalizeArabic(text) : '' };
}

/**
 * Where an Arabic word begins, or what is left of it after "and", "by", "for", "the" and the like, or after what makes a
 * verb "you sort", "he will sort".
 */
const WORD_START = String.raw`(?<![\u0600-\u06FF])[وف]?(?:[بلك]?(?:ال|ل)?|[بهح]?[ايتن])`;

/** An Arabic entry that must stand as a word of its own. */
export const alone = (words: string) => String.raw`(?<![\u0600-\u06FF])(?:${words})(?![\u0600-\u06FF])`;

/** "a ?b": with or without a blank. */
const optionalBlanks = (list: string) => list.replaceAll(' ?', String.raw`\s?`);

export const english = (list: string): Test => {
  const pattern = wholeWords(optionalBlanks(list));
  return ({ text }) => pattern.test(text);
};

/** The list is compared in lower case, which would turn `\S` into its opposite: write `[^\s]`. */
export const arabic = (list: string): Test => {
  const pattern = new RegExp(WORD_START + either(optionalBlanks(normalizeArabic(list))));
  return (request) => request.arabic !== '' && pattern.test(request.arabic);
};

export const says = (englishList: string, arabicList: string): Test =>
  any(english(englishList), arabic(arabicList));

export const any =
  (...tests: readonly Test[]): Test =>
  (text) =>
    tests.some((test) => test(text));

export const all =
  (...tests: readonly Test[]): Test =>
  (text) =>
    tests.every((test) => test(text));

export const not =
  (test: Test): Test =>
  (text) =>
    !test(text);

/** The test sees the first line only: what follows is often a text to work on. */
export const opening =
  (test: Test): Test =>
  (text) =>
    test({ ...text, text: text.firstLine });

/** The second anywhere after the first on one line. Looked for one after the other, so no text makes it slow. */
export function followedBy(first: string, second: string): Test {
  const start = wholeWords(optionalBlanks(first));
  const rest = wholeWords(optionalBlanks(second));
  return ({ text }) =>
    start.test(text) &&
    rest.test(text) &&
    text.split('\n').some((line) => {
      const found = start.exec(line);
      return found !== null && rest.test(line.slice(found.index + found[0].length));
    });
}

/** A row whose English and Arabic entries each tag by themselves. */
export const row = (tag: string, englishList: string, arabicList: string): TagRule => [
  tag,
  says(englishList, arabicList),
];
