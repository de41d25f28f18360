// A recogniser sometimes reads its prompt back as if it had been said. These cut it out again.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import type { Stripped } from '../artefacts/stripped.ts';
import { ARABIC_PRIMER } from './context.ts';
import { termKey } from './terms.ts';

const PRIMER_ECHO_MIN_WORDS = 4;
const TAIL_ECHO_MIN_WORDS = 6;
const MIN_KEY_CHARS = 3;
/** How far the length of a garbled term may be from the term's own. */
const GARBLED_LENGTH_SLACK = 4;
const SENTENCE = /[^.!?…\r\n]+[.!?…]*/g;

export interface Echo {
  text: string;
  /** The words that were cut; empty when there were none. */
  removed: string;
}

function wordKey(word: string): string {
  return normalizeForMatch(word).replace(/[^\p{L}\p{N}]/gu, '');
}

/** The first of the longest runs of words that both lists have. A word without a key breaks a run. */
function longestSharedRun(
  first: string[],
  second: string[],
): { inFirst: number; inSecond: number; length: number } {
  const [firstKeys, secondKeys] = [first.map(wordKey), second.map(wordKey)];
  let longest = { inFirst: 0, inSecond: 0, length: 0 };
  for (const inFirst of firstKeys.keys()) {
    for (const inSecond of secondKeys.keys()) {
      let length = 0;
      while (firstKeys[inFirst + length] && firstKeys[inFirst + length] === secondKeys[inSecond + length])
        length++;
      if (length > longest.length) longest = { inFirst, inSecond, length };
    }
  }
  return longest;
}

/** An Arabic article before an English word is written apart, and is no word of its own: "الـ link على الـ". */
function countWithoutArticles(words: readonly string[]): number {
  return words.filter((word) => wordKey(word) !== 'ال').length;
}

export function stripPrimerEcho(text: string): Echo {
  const primer = splitWords(ARABIC_PRIMER);
  const words = splitWords(text);
  const removed: string[] = [];
  for (;;) {
    const { inSecond, length } = longestSharedRun(primer, words);
    const echoed = words.slice(inSecond, inSecond + length);
    if (countWithoutArticles(echoed) < PRIMER_ECHO_MIN_WORDS) break;
    removed.push(...words.splice(inSecond, length));
  }
  return { text: removed.length > 0 ? words.join(' ') : text, removed: removed.join(' ') };
}

/** `tail` is the end of the previous piece, which went out as this piece's prompt. */
export function stripTailEcho(text: string, tail: string): Echo {
  const words = splitWords(text);
  const tailWords = splitWords(tail).filter(wordKey);
  const { inFirst, inSecond, length } = longestSharedRun(words, tailWords);
  // Neighbouring pieces overlap by design, and stitching needs to see that.
  const isOverlap = inFirst === 0 && inSecond + length === tailWords.length;
  if (length < TAIL_ECHO_MIN_WORDS || isOverlap) return { text, removed: '' };
  const removed = words.splice(inFirst, length).join(' ');
  return { text: words.join(' '), removed };
}

function isListOfTerms(sentence: string, termKeys: readonly string[]): boolean {
  const parts = sentence.split(',').filter((part) => part.trim());
  const keys = parts.map((part) => termKey(trimEndOf(part, /[\s.!?…]/)));
  const resemblesATerm = (key: string) =>
    key.length >= MIN_KEY_CHARS &&
    termKeys.some((term) => term[0] === key[0] && Math.abs(term.length - key.length) <= GARBLED_LENGTH_SLACK);
  return keys.length >= 2 && keys.some((key) => termKeys.includes(key)) && keys.every(resemblesATerm);
}

/** Removes the sentences that are nothing but the prompt's terms, some of them perhaps garbled. */
export function stripPromptEcho(text: string, terms: readonly string[]): Stripped {
  const termKeys = terms.map(termKey).filter((key) => key.length >= MIN_KEY_CHARS);
  const removed: string[] = [];
  const rest = text.replace(SENTENCE, (sentence) => {
    if (!isListOfTerms(sentence, termKeys)) return sentence;
    removed.push(sentence.trim());
    return sentence.startsWith(' ') ? ' ' : '';
  });
  return { text: removed.length > 0 ? rest.replace(/[ \t]+/g, ' ').trim() : text, removed };
}
