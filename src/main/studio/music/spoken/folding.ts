// Brings Arabic, and the marks of any script, into the one form in which the phrases below are written.
import { foldLetters } from '../../../../shared/language/arabic.ts';

/** Unlike `normalizeArabic`, it leaves case, digits, spacing and the hamza on waw and yeh as they are. */
export function foldArabic(text: string): string {
  return foldLetters(text).replaceAll('؟', '?').replaceAll('،', ',');
}

export function straightenQuotes(text: string): string {
  return text.replace(/[‘’]/g, "'");
}

/** Words alone, with single spaces between them. */
export function normalise(text: string): string {
  return straightenQuotes(foldArabic(text).toLowerCase())
    .replace(/[^\p{L}\p{N}'\s]/gu, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}

/** Takes every match off the start, one after another. */
export function withoutOpeners(text: string, opener: RegExp): string {
  let rest = text;
  for (let length = -1; length !== rest.length;) {
    length = rest.length;
    rest = rest.replace(opener, '');
  }
  return rest;
}
