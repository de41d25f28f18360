// Finding Arabic phrases however they are spelt, and with the "and" that is joined to a word's front.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { anyPhrase } from '../../../../shared/text/word-sets.ts';

/** The folded text with a blank at each end, so that a whole word is one between blanks. */
export function padded(text: string): string {
  return ` ${normalizeForMatch(text)} `;
}

function group(phrases: readonly string[]): string {
  return anyPhrase(phrases.map(normalizeForMatch), ' ');
}

/** Matches any of the phrases as whole words of a padded text. */
export function arabicWords(...phrases: string[]): RegExp {
  return new RegExp(` و?${group(phrases)} `);
}

/** Matches any of the phrases in a folded text, also inside a longer word. */
export function arabicParts(...phrases: string[]): RegExp {
  return new RegExp(group(phrases));
}
