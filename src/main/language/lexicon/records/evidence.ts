// Whether a heard form is worth learning from.
import { countMatches, splitWords } from '../../../../shared/text/strings.ts';
import { isCommonWord } from '../../text/words/common-words.ts';
import { normalizeToken } from '../../text/words/normalize.ts';
import { editDistance } from '../../text/words/phonetics.ts';
import { isSilenceArtifact } from '../../../../shared/transcription/short-clips.ts';

/** Small words that a recogniser glues to the front of the next one. The last that fits is the one set aside. */
const GLUED_PREFIXES = ['a', 'i', 'the', 'an'];

const TRIPLED_LETTER = /(\p{L})\1\1/u;
const LOOSE_LETTERS = /^\p{L}(?:\s+\p{L}){2,}$/u;

export function looksLikeMishearing(heardText: string, targetText: string): boolean {
  const heard = normalizeToken(heardText);
  const target = normalizeToken(targetText);
  if (!heard || !target) return false;

  const unglued = GLUED_PREFIXES.filter(
    (prefix) => heard.length > prefix.length + 2 && heard.startsWith(prefix),
  ).map((prefix) => heard.slice(prefix.length));
  if (heard === target || unglued.includes(target)) return true;

  const trimmed = unglued.at(-1) ?? heard;
  const allowance = Math.max(1, Math.floor(Math.max(target.length, trimmed.length) / 4));
  return Math.min(editDistance(heard, target), editDistance(trimmed, target)) <= allowance;
}

/** A stutter ("Sooo") or loose letters ("a b c"). */
export function looksLikeTranscriptionDebris(text: string): boolean {
  return TRIPLED_LETTER.test(text) || LOOSE_LETTERS.test(text.trim());
}

/** False for an edit that rewords rather than respells, or that replaces what a recogniser invents in silence. */
export function editLessonIsSafe(heardText: string, meant: string): boolean {
  const heard = heardText.trim();
  if (countMatches(heard, /[\p{L}\p{N}]/gu) < 2) return false;
  if (isSilenceArtifact(heard) || isSilenceArtifact(`${heard}.`)) return false;
  const heardWords = splitWords(heard);
  return heardWords.length === 1 || ![...heardWords, ...splitWords(meant)].every(isCommonWord);
}
