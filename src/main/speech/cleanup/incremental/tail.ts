// What is left to do at the key release, when the start of the dictation was cleaned while the user spoke.
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { needsCleanup } from '../needs-cleanup.ts';
import { MIN_PREFIX_CHARS, SEAM_CONTEXT_CHARS } from './slices.ts';

/** The most that the release waits for the tail's clean-up, before scaling for its script. */
export const TAIL_BUDGET_MAX_MS = 900;
const LOCAL_TAIL_MAX_WORDS = 30;

const CLAUSE_END = /[.!?:;…؟]["'”’)\]]?$/;
const CAPITALISED_WORD = /^\p{Lu}\p{Ll}*(?!\p{L})/u;

/** Never names, so a capital on one of them is only the recogniser's guess at a sentence start. */
const SEAM_WORDS = wordSet(`
  the and but so or it that this these those we you they he she to of in on for with because then if when a an is was
  are were just like my our your not there what which who how as at by from be have has had do does did can could
  would should will also even maybe all some one its their his her them me us now still only about into than too very
  really more most no any every`);

export interface TailPlan {
  /** The text that was cleaned early; delivered as it is. */
  keep: string;
  /** Its end, for the model. Empty when there is no tail. */
  context: string;
  /** The raw text after it. */
  tail: string;
}

/** Why `planTail` has no plan, or null when it has one. */
export function planTailWhyNot(
  cleanedPrefix: string,
  alignedPrefix: string,
  finalText: string,
): string | null {
  const prefix = alignedPrefix.trim();
  const text = finalText.trim();
  if (!cleanedPrefix.trim()) return 'the early pass returned nothing';
  if (!prefix || !text) return 'no text';
  if (prefix.length < MIN_PREFIX_CHARS) return `the cleaned prefix is only ${prefix.length} chars`;
  return text.startsWith(prefix) ? null : 'the prefix is not a prefix of the release text';
}

export function planTail(cleanedPrefix: string, alignedPrefix: string, finalText: string): TailPlan | null {
  if (planTailWhyNot(cleanedPrefix, alignedPrefix, finalText)) return null;
  const keep = cleanedPrefix.trim();
  const tail = finalText.trim().slice(alignedPrefix.trim().length).trim();
  return { keep, context: tail ? keep.slice(-SEAM_CONTEXT_CHARS) : '', tail };
}

/** Whether the tail can be finished without a request. */
export function decideTail(tail: string, lacksStop = false): { local: boolean; why: string } {
  const words = splitWords(tail).length;
  if (words === 0) return { local: true, why: 'nothing is left' };
  if (words > LOCAL_TAIL_MAX_WORDS) return { local: false, why: `${words} words are left` };
  const { needed, why } = needsCleanup(tail, lacksStop);
  return needed ? { local: false, why } : { local: true, why: `the last ${words} words read clean` };
}

/** The tail, ready to append: in mid-sentence it loses a capital that is not a name's. */
export function finishTailLocally(keep: string, tail: string): string {
  const before = keep.trimEnd();
  if (!before || CLAUSE_END.test(before)) return tail.trim();
  return tail
    .trim()
    .replace(CAPITALISED_WORD, (word) => (SEAM_WORDS.has(word.toLowerCase()) ? word.toLowerCase() : word));
}

/** Tells the model that its text is the middle of a dictation. */
export function continuationNote(passage: string): string {
  if (!passage.trim()) return '';
  return [
    'This text continues directly from the passage below. It is the middle of a dictation, not the start of one.',
    'Do not repeat the passage, and do not treat the first words as the start of a sentence unless they are.',
    '',
    `…${passage.trim()}`,
  ].join('\n');
}
