// A recogniser sometimes reads its prompt back as if it had been said. These cut it out again.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { boundedDistance } from '../../../language/text/words/phonetics.ts';
import type { Stripped } from '../artefacts/stripped.ts';
import { ARABIC_PRIMER } from './context.ts';
import { termKey } from './terms.ts';

/** The primer is everyday speech, and only its two sentences in a row are nobody's: so many words on either side of where they meet. */
const PRIMER_ECHO_WORDS = 3;
const TAIL_ECHO_MIN_WORDS = 6;
const FEWEST_TERMS = 3;
/** Of the letters of a term, so many may be garbled. */
const GARBLED_SHARE = 1 / 3;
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

export function stripPrimerEcho(text: string): Echo {
  const primer = splitWords(ARABIC_PRIMER);
  const secondSentence = primer.findIndex((word) => word.endsWith('؟')) + 1;
  const words = splitWords(text);
  const removed: string[] = [];
  for (;;) {
    const { inFirst, inSecond, length } = longestSharedRun(primer, words);
    const runsOn =
      inFirst + PRIMER_ECHO_WORDS <= secondSentence && inFirst + length >= secondSentence + PRIMER_ECHO_WORDS;
    if (!runsOn) break;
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

/** "Kubernetes, Graphana, Postgres": nothing but terms, in the order in which they were sent. */
function isListOfTerms(sentence: string, termKeys: readonly string[]): boolean {
  const parts = sentence.split(',').filter((part) => part.trim());
  let sent = 0;
  const isNextTerm = (part: string) => {
    const heard = termKey(trimEndOf(part, /[\s.!?…]/));
    const isHeard = (term: string, at: number) =>
      at >= sent && boundedDistance(heard, term, Math.floor(term.length * GARBLED_SHARE)) >= 0;
    sent = termKeys.findIndex(isHeard) + 1;
    return sent > 0;
  };
  return parts.length >= FEWEST_TERMS && parts.every(isNextTerm);
}

/** Removes the sentences that are nothing but the prompt's terms, some of them perhaps garbled. */
export function stripPromptEcho(text: string, terms: readonly string[]): Stripped {
  const termKeys = terms.map(termKey);
  const removed: string[] = [];
  const rest = text.replace(SENTENCE, (sentence) => {
    if (!isListOfTerms(sentence, termKeys)) return sentence;
    removed.push(sentence.trim());
    return sentence.startsWith(' ') ? ' ' : '';
  });
  return { text: removed.length > 0 ? rest.replace(/[ \t]+/g, ' ').trim() : text, removed };
}
