// What a library term is, and which terms may steer the recogniser.
import { collapseSpaces } from '../../../../shared/text/strings.ts';

export const TIERS = ['core', 'tools', 'wider'] as const;

export type LibraryTier = (typeof TIERS)[number];

export interface LibraryEntry {
  readonly term: string;
  readonly tier: LibraryTier;
  /** Goes into the recogniser's prompt whatever its shape. */
  readonly prompt?: 'always';
}

export type WordTest = (word: string) => boolean;

const UNMISTAKABLE = /[@./\\\s]|[a-z][A-Z]/;

export function termKey(term: string): string {
  return collapseSpaces(term).toLowerCase();
}

/** Such as a file extension, which reads as punctuation in a list. */
export function beginsWithMark(term: string): boolean {
  return term.startsWith('.') || term.startsWith(',');
}

/** A plain English word in the prompt makes the recogniser hear it, capitalised, where it was not said. */
export function isPromptSafeShape(text: string, isCommonWord: WordTest): boolean {
  const term = text.trim();
  if (term.length < 2 || beginsWithMark(term)) return false;
  return UNMISTAKABLE.test(term) || !isCommonWord(term);
}
