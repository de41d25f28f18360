// Small pieces for reading spoken requests: finding words as wholes, and taking them out of a sentence again.
import { collapseSpaces, escapeRegExp } from '../../text/strings.ts';
import { WORD_END, WORD_START } from '../../text/word-sets.ts';

/** The gap in "forty-five" and "twenty first". */
export const SPACE_OR_HYPHEN = '[ -]';

/** Finds the pattern as whole words of any script, in any letter case. */
export function whole(pattern: string): RegExp {
  return new RegExp(`${WORD_START}(?:${pattern})${WORD_END}`, 'iu');
}

/** The words with which the first of the patterns that occurs was said. */
export function firstFound(text: string, patterns: readonly RegExp[]): string | null {
  for (const pattern of patterns) {
    const words = pattern.exec(text)?.[0].trim();
    if (words) return words;
  }
  return null;
}

/** The sentence without the first occurrence of each phrase, and without the marks that are left at its ends. */
export function withoutPhrases(text: string, phrases: readonly string[]): string {
  let rest = collapseSpaces(text);
  for (const phrase of phrases.filter(Boolean)) rest = rest.replace(whole(escapeRegExp(phrase)), ' ');
  return collapseSpaces(rest)
    .replace(/^[\s,;:.\-—]+/, '')
    .replace(/[\s,;:\-—]+$/, '');
}
