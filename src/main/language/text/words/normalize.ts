// The one form in which English words are compared, and the tokenizer that finds them.

export interface TokenSpan {
  text: string;
  start: number;
  /** Exclusive, in UTF-16 code units. */
  end: number;
}

const FOLDED_TOKEN = /^[a-z0-9]*$/;
const FOLDED_PHRASE = /^[a-z0-9]+(?: [a-z0-9]+)*$/;
/** Of every script: the hamza of «أ» and Arabic vowel signs too. */
const MARKS_AND_APOSTROPHES = /[\p{M}'’`]/gu;
const NOT_ALPHANUMERIC = /[^\p{L}\p{N}]+/gu;
const TOKEN = /[\p{L}\p{N}][\p{L}\p{N}'’]*(?:[._@-][\p{L}\p{N}'’]+)*/gu;

function fold(text: string, separator: string): string {
  const lower = text.toLowerCase();
  if ((separator ? FOLDED_PHRASE : FOLDED_TOKEN).test(lower)) return lower;
  return lower.normalize('NFKD').replace(MARKS_AND_APOSTROPHES, '').replace(NOT_ALPHANUMERIC, separator);
}

/** "Élan-Vital!" gives "elanvital". */
export function normalizeToken(text: string | null | undefined): string {
  return fold(text ?? '', '');
}

/** "Élan-Vital!" gives "elan vital". */
export function normalizePhrase(text: string | null | undefined): string {
  return fold(text ?? '', ' ').trim();
}

/** The words of a text with their offsets. "state-of-the-art", "3.5mm" and an e-mail address are one token each. */
export function tokenize(text: string): TokenSpan[] {
  return Array.from(text.matchAll(TOKEN), ({ 0: token, index }) => ({
    text: token,
    start: index,
    end: index + token.length,
  }));
}
