// When two words or phrases count as the same: by spelling, by form, by sound, or as a term of the speaker's.
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { normalizePhrase } from '../../../language/text/words/normalize.ts';
import { soundKey } from '../../../language/text/words/phonetics.ts';
import { tokensOf } from './tokens.ts';

const WORD_EDIT_SHARE = 0.34;

/** Consonants that a recogniser takes for one another. */
const CONSONANT_FOLDS: Readonly<Record<string, string>> = {
  b: 'p',
  d: 't',
  g: 'k',
  j: 'k',
  q: 'k',
  v: 'f',
  z: 's',
  x: 'ks',
};
const WORD_CHARACTER = String.raw`[\p{L}\p{N}]`;
const BETWEEN_WORDS = String.raw`[^\p{L}\p{N}]+`;

export function withoutSpaces(text: string): string {
  return text.replaceAll(' ', '');
}

export function withinEdits(first: string, second: string, edits: number): boolean {
  return Math.abs(first.length - second.length) <= edits && editDistance(first, second) <= edits;
}

export function withinALetterOrTwo(first: string, second: string): boolean {
  const longer = Math.max(first.length, second.length);
  return withinEdits(first, second, Math.max(1, Math.floor(WORD_EDIT_SHARE * longer)));
}

/** The consonants that survive a mis-hearing. */
export function soundSkeleton(phrase: string): string {
  return soundKey(phrase.replace(/[^\p{L}\p{N}]/gu, ''))
    .replace(/[bdgjqvzx]/g, (letter) => CONSONANT_FOLDS[letter] ?? letter)
    .replace(/[aeiouwyh]/g, '')
    .replace(/(.)\1+/g, '$1');
}

/** How many letters of both stand in the same order. */
function commonLetters(first: string, second: string): number {
  let above = new Uint16Array(second.length + 1);
  for (const letter of first) {
    const row = new Uint16Array(above.length);
    for (let at = 1; at < row.length; at++) {
      row[at] =
        letter === second[at - 1] ? (above[at - 1] ?? 0) + 1 : Math.max(above[at] ?? 0, row[at - 1] ?? 0);
    }
    above = row;
  }
  return above.at(-1) ?? 0;
}

/** From 0, nothing in common, to 1. */
export function soundsAlike(first: string, second: string): number {
  const [one, other] = [soundSkeleton(first), soundSkeleton(second)];
  return one && other ? commonLetters(one, other) / Math.max(one.length, other.length) : 0;
}

/** Finds every occurrence of the phrase, word by word, whatever its case and the marks between its words. */
export function phrasePattern(phrase: string): RegExp | null {
  const words = tokensOf(phrase).map(({ text }) => text.replace(/['’ʼ]/g, "['’ʼ]"));
  if (words.length === 0) return null;
  return new RegExp(`(?<!${WORD_CHARACTER})${words.join(BETWEEN_WORDS)}(?!${WORD_CHARACTER})`, 'giu');
}

export function countPhrase(text: string, phrase: string): number {
  const pattern = phrasePattern(phrase);
  return (pattern && text.match(pattern)?.length) ?? 0;
}

/** The term that the phrase stands for: itself, its singular or plural, or the same letters spaced differently. */
export function vocabularyTerm(phrase: string, vocabulary: readonly string[]): string | null {
  const wanted = normalizePhrase(phrase);
  if (!wanted) return null;
  const found = vocabulary.find((term) => {
    const form = normalizePhrase(term);
    return `${form}s` === wanted || form === `${wanted}s` || withoutSpaces(form) === withoutSpaces(wanted);
  });
  return found ?? null;
}
