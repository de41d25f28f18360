// Puts in those of a model's proposed fixes that can be shown to be mis-hearings.
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';
import { isCommonWord } from '../../../language/text/words/common-words.ts';
import { countPhrase, phrasePattern, vocabularyTerm } from '../guards/likeness.ts';
import { tokensOf } from '../guards/tokens.ts';
import { vetCorrection } from '../guards/vet-correction.ts';
import type { MisheardFix } from './brief.ts';

const WORDS_PER_FIX = 12;
const LEAST_ALLOWANCE = 3;

const AFTER_SENTENCE = String.raw`[.!?…]["'”’)\]]*\s+`;
const AFTER_LINE_BREAK = String.raw`\n\s*(?:(?:[-*•]|\d+[.)])\s+)?`;
/** Sticky: it looks back from its `lastIndex`. */
const SENTENCE_START = new RegExp(`(?<=^|${AFTER_SENTENCE}|${AFTER_LINE_BREAK})`, 'y');

interface VettedFix extends MisheardFix {
  why: string;
}

export interface MisheardResult {
  text: string;
  applied: VettedFix[];
  refused: VettedFix[];
}

const wordsOf = (phrase: string) => tokensOf(phrase).map(({ text }) => text);

/** The meant words as they are written in mid-sentence: a capital stays only on a name or a term. */
function inMidSentence(meant: string, vocabulary: readonly string[]): string {
  const isOrdinary = wordsOf(meant).every((word) => isCommonWord(word) && !/^\p{Lu}{2,}$/u.test(word));
  if (!isOrdinary || vocabularyTerm(meant, vocabulary)) return meant;
  return meant.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase());
}

function replaceHeard(text: string, { heard, meant }: MisheardFix, vocabulary: readonly string[]): string {
  const pattern = phrasePattern(heard);
  if (!pattern) return text;
  return text.replace(pattern, (_, offset: number) => {
    SENTENCE_START.lastIndex = offset;
    return SENTENCE_START.test(text) ? upperFirst(meant) : inMidSentence(meant, vocabulary);
  });
}

/** Why a fix that is sound in itself cannot go into this text. */
function obstacle(text: string, heard: string, literals: readonly string[]): string | null {
  const words = heard.toLowerCase();
  const touches = (literal: string) => literal !== '' && (literal.includes(words) || words.includes(literal));
  if (literals.some((literal) => touches(literal.toLowerCase())))
    return 'inside something dictated literally';
  const matches = countPhrase(text, heard);
  if (matches === 0) return 'the cleanup already changed those words';
  return matches > 1 && wordsOf(heard).every(isCommonWord)
    ? `said ${matches} times, and not every one need be wrong`
    : null;
}

/** `text` is what will be delivered, and `said` the transcript that the model read. */
export function applyMisheard(
  text: string,
  said: string,
  fixes: readonly MisheardFix[],
  vocabulary: readonly string[],
  literals: readonly string[] = [],
): MisheardResult {
  const result: MisheardResult = { text, applied: [], refused: [] };
  for (const fix of fixes.toSorted((first, second) => second.heard.length - first.heard.length)) {
    const { ok, why } = vetCorrection(fix.heard, fix.meant, { said, vocabulary });
    const refusal = ok ? obstacle(result.text, fix.heard, literals) : why;
    if (refusal) {
      result.refused.push({ ...fix, why: refusal });
    } else {
      result.text = replaceHeard(result.text, fix, vocabulary);
      result.applied.push({ ...fix, why });
    }
  }

  const { applied, refused } = result;
  const words = splitWords(said).length;
  if (applied.length <= Math.max(LEAST_ALLOWANCE, Math.ceil(words / WORDS_PER_FIX))) return result;
  const why = `one of ${applied.length} changes in ${words} words — too many to be mis-hearings`;
  return { text, applied: [], refused: [...refused, ...applied.map((fix) => ({ ...fix, why }))] };
}
