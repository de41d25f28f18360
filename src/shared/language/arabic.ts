// Folds the variant forms of Arabic letters, digits and punctuation, so that two phrases compare equal
// however the recogniser happened to write them. Latin text is only lower-cased.
import { collapseSpaces } from '../text/strings.ts';

/** Any character of the main Arabic block: its digits and punctuation too, unlike `hasArabic`. */
export const ARABIC_CHARACTER = /[\u0600-\u06FF]/;

/** Holds nothing to fold. */
const ONLY_ASCII = /^[\u0000-\u007F]*$/;
const ARABIC_LETTER = /[\u0621-\u064A]/;
const DIACRITICS_AND_TATWEEL = /[\u0610-\u061A\u064B-\u065F\u0670\u06D6-\u06ED]|\u0640/g;
const PUNCTUATION_AND_SYMBOLS = /[\p{P}\p{S}]+/gu;

type Folds = readonly (readonly [variants: RegExp, plain: string])[];

const LETTERS: Folds = [
  [/[\u0622\u0623\u0625\u0671]/g, '\u0627'], // alef with madda, hamza or wasla
  [/\u0649/g, '\u064A'], // alef maksura
  [/\u0629/g, '\u0647'], // teh marbuta
];
const HAMZAS: Folds = [
  [/\u0626/g, '\u064A'], // yeh with hamza
  [/\u0624/g, '\u0648'], // waw with hamza
];
const PUNCTUATION: Folds = [
  [/\u061F/g, '?'],
  [/\u060C/g, ','],
  [/\u061B/g, ';'],
];

const SEPARATORS: Readonly<Record<string, string>> = { '٫': '.', '٬': ',' };
/** Arabic-Indic and Persian digits, whose rows both start at a multiple of 16, and what parts them. */
const EASTERN_NUMERAL = /[\u0660-\u0669\u06F0-\u06F9\u066B\u066C]/g;

function withFolds(text: string, folds: Folds): string {
  return folds.reduce((folded, [variants, plain]) => folded.replace(variants, plain), text);
}

/** Arabic digits and their separators as Western ones. Every character keeps its place. */
export function westernDigits(text: string): string {
  return text.replace(EASTERN_NUMERAL, (sign) => SEPARATORS[sign] ?? String(sign.charCodeAt(0) % 16));
}

/** Without diacritics, and with one form for the letters that are often written for each other. */
export function foldLetters(text: string): string {
  // Composition comes first: a combining hamza must join its letter before the loose marks are removed.
  return withFolds(text.normalize('NFC').replace(DIACRITICS_AND_TATWEEL, ''), LETTERS);
}

export function hasArabic(text: string): boolean {
  return ARABIC_LETTER.test(text);
}

export function normalizeArabic(text: string): string {
  if (ONLY_ASCII.test(text)) return collapseSpaces(text.toLowerCase());
  const folded = withFolds(foldLetters(text), [...HAMZAS, ...PUNCTUATION]);
  return collapseSpaces(westernDigits(folded).toLowerCase());
}

const SPELLINGS: Readonly<Record<string, string>> = { ا: '[اأإآٱ]', ي: '[يىئ]', ه: '[هة]', و: '[وؤ]' };
const ANY_MARKS = String.raw`[\u064B-\u0652\u0640]*`;

/** The source of a pattern without sets of letters, made to find its Arabic words in any spelling. */
export function anySpelling(pattern: string): string {
  return withFolds(foldLetters(pattern), HAMZAS).replace(
    /\p{Script=Arabic}/gu,
    (letter) => `(?:${SPELLINGS[letter] ?? letter}${ANY_MARKS})`,
  );
}

/** The article, alone or with what is joined in front of it. */
const ARTICLE = /^(?:[وبفك]ال|لل|ال)(?=..)/u;

/** "المشروع" and "بالمشروع" as "مشروع". */
export function withoutArticle(word: string): string {
  return word.replace(ARTICLE, '');
}

/** Arabic writes "and to Sara" as one word, which may hold "to Sara" or only the name. */
export function wordsWithin(word: string): string[] {
  const withoutAnd = word.replace(/^و(?=\p{L}{3})/u, '');
  return [...new Set([word, withoutAnd, withoutAnd.replace(/^ل(?=\p{L}{3})/u, '')])];
}

/** The forms in which a folded word of a search may stand in what is searched. */
export function joinedForms(word: string): string[] {
  if (!hasArabic(word)) return [word];
  return wordsWithin(word).flatMap((alone) => ['', 'ل', 'ب', 'و'].map((before) => before + alone));
}

const JOINED_IN_FRONT = /^(?:[وبفكل]?ال|لل)(?=..)/u;

/**
 * The ways in which people write an Arabic word or a number, for searches of other programs, which know only the one that
 * they are given.
 */
export function writingsOf(word: string): string[] {
  const digits = westernDigits(word);
  if (/^\d+$/.test(digits))
    return [digits, digits.replace(/\d/g, (digit) => String.fromCharCode(0x0660 + Number(digit)))];
  if (!hasArabic(word)) return [word];
  const folded = foldLetters(word);
  const front = JOINED_IN_FRONT.exec(folded)?.[0] ?? '';
  const stem = folded.slice(front.length);
  const within = Array.from(
    stem.slice(1).matchAll(/ا/g),
    ({ index }) => `${stem.slice(0, index + 1)}أ${stem.slice(index + 2)}`,
  );
  const begun = stem.startsWith('ا') ? ['أ', 'إ', 'آ'].map((alef) => alef + stem.slice(1)) : [];
  const whole = [stem, ...begun, ...within].flatMap((each) => [
    each,
    each.replace(/ه$/u, 'ة').replace(/ي$/u, 'ى'),
  ]);
  return [...new Set([word, ...whole.map((each) => front + each)])];
}

/** The key by which phrases are matched: folded, and without punctuation or symbols. */
export function normalizeForMatch(text: string): string {
  return collapseSpaces(normalizeArabic(text).replace(PUNCTUATION_AND_SYMBOLS, ' '));
}

/** The same for one word, which stays one when it had punctuation inside. */
export function wordForMatch(word: string): string {
  return normalizeForMatch(word).replaceAll(' ', '');
}
