// When two words or phrases count as the same: by spelling, by form, by sound, or as a term of the speaker's.
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { normalizePhrase } from '../../../language/text/words/normalize.ts';
import { soundKey } from '../../../language/text/words/phonetics.ts';
import { align } from './alignment.ts';
import { tokensOf } from './tokens.ts';

const PHRASE_EDIT_SHARE = 0.4;
const WORD_EDIT_SHARE = 0.34;
const MIN_RESPELLED_CHARS = 3;
const MIN_STEM_CHARS = 4;
const MAX_ENDING_CHARS = 3;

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

function withinShare(first: string, second: string, share: number): boolean {
  return withinEdits(first, second, Math.max(1, Math.floor(share * Math.max(first.length, second.length))));
}

/** "a lot" for "alot", "colour" for "color". */
export function isRespelling(saidKeys: readonly string[], answerKeys: readonly string[]): boolean {
  const said = withoutSpaces(saidKeys.join(''));
  const answer = withoutSpaces(answerKeys.join(''));
  return said !== '' && answer !== '' && withinShare(said, answer, PHRASE_EDIT_SHARE);
}

export function withinALetterOrTwo(first: string, second: string): boolean {
  return withinShare(first, second, WORD_EDIT_SHARE);
}

export function isSameWordRespelled(first: string, second: string): boolean {
  return Math.min(first.length, second.length) >= MIN_RESPELLED_CHARS && withinALetterOrTwo(first, second);
}

function sharesStem(first: string, second: string): boolean {
  const [shorter, longer] = first.length <= second.length ? [first, second] : [second, first];
  return (
    shorter.length >= MIN_STEM_CHARS &&
    longer.length - shorter.length <= MAX_ENDING_CHARS &&
    longer.startsWith(shorter.slice(0, Math.max(MIN_STEM_CHARS, shorter.length - 1)))
  );
}

/** Whether the set holds the word or an inflection of it. */
export function isFormOf(key: string, words: ReadonlySet<string>): boolean {
  return words.has(key) || words.values().some((word) => sharesStem(key, word));
}

/** The consonants that survive a mis-hearing. */
function soundSkeleton(phrase: string): string {
  return soundKey(phrase.replace(/[^\p{L}\p{N}]/gu, ''))
    .replace(/[bdgjqvzx]/g, (letter) => CONSONANT_FOLDS[letter] ?? letter)
    .replace(/[aeiouwyh]/g, '')
    .replace(/(.)\1+/g, '$1');
}

/** From 0, nothing in common, to 1. */
export function soundsAlike(first: string, second: string): number {
  const [one, other] = [soundSkeleton(first), soundSkeleton(second)];
  return one && other ? align(one, other).length / Math.max(one.length, other.length) : 0;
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
