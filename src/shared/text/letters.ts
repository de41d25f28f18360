// A text as its letters and digits, of any script: for counting words, and for comparing without punctuation.
const LETTER_OR_DIGIT = /[\p{L}\p{N}]/u;
/** The second is invisible, and parts words in scripts that are written without spaces. */
const BETWEEN_WORDS = /[\s\u200B]+/;
const ANYTHING_ELSE = /[^\p{L}\p{N}]+/gu;

/** One capital and then only small letters, as a name is written. */
export const CAPITALISED = /^\p{Lu}\p{Ll}+$/u;

export function hasLetterOrDigit(text: string): boolean {
  return LETTER_OR_DIGIT.test(text);
}

/** Punctuation that stands alone is not a word. */
export function countWords(text: string): number {
  return text.split(BETWEEN_WORDS).filter(hasLetterOrDigit).length;
}

/** "Wi-Fi 6!" gives "wifi6". */
export function lettersAndDigits(text: string): string {
  return text.toLowerCase().replace(ANYTHING_ELSE, '');
}

/** "Wi-Fi 6!" gives "wi fi 6". */
export function plainWords(text: string): string {
  return text.toLowerCase().replace(ANYTHING_ELSE, ' ').trim();
}

/** Latin and Greek letters with their accents, and an accent that is written apart. */
const ACCENTED = /[\u00C0-\u024F\u0370-\u03FF\u1E00-\u1FFF]|[\u0300-\u036F]/g;
const ACCENT = /[\u0300-\u036F]/g;

/** "Café Nguyễn" gives "Cafe Nguyen". */
export function withoutAccents(text: string): string {
  return text.normalize('NFC').replace(ACCENTED, (letter) => letter.normalize('NFD').replace(ACCENT, ''));
}
