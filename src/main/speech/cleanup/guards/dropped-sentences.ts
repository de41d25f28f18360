// Finds the sentences that an answer left out, and puts them back where they were said.
import { CORRECTING_WORDS } from '../../../language/text/tidy/corrections/cue.ts';
import type { Comparison } from './gaps.ts';
import { FILLERS, keysOf, type Passage } from './tokens.ts';

const MIN_COUNTED_WORDS = 3;
const KEEP_SHARE = 0.5;
const FALSE_START_SHARE = 0.8;
const SUMMARY_MIN_DROPPED = 3;
const SUMMARY_SHARE = 0.4;

const SENTENCE = /[^.!?…؟\n]+(?:[.!?…؟]+["'“”‘’)\]]*|\n+|$)/g;
const ATTACHED_MARKS = /^[^\p{L}\p{N}\s]*/u;

export interface Sentence {
  text: string;
  /** The index of its first token, and of the one after its last. */
  from: number;
  to: number;
}

export interface SentenceAccount {
  dropped: Sentence[];
  /** How many sentences are long enough to be missed. */
  counted: number;
  /** So much is gone from the middle that putting it back would not give the dictation. */
  isSummary: boolean;
}

function sentencesOf({ text, tokens }: Passage): Sentence[] {
  const sentences: Sentence[] = [];
  let to = 0;
  for (const { 0: run, index } of text.matchAll(SENTENCE)) {
    const from = to;
    while ((tokens[to]?.end ?? Infinity) <= index + run.length) to++;
    if (to > from) sentences.push({ text: run.trim(), from, to });
  }
  return sentences;
}

function meaningfulWords({ from, to }: Sentence, { tokens }: Passage): { key: string; index: number }[] {
  const words = tokens.slice(from, to).map(({ key }, offset) => ({ key, index: from + offset }));
  return words.filter(({ key }) => !FILLERS.has(key));
}

function wasDropped(sentence: Sentence, { said, aligned, isReworded }: Comparison): boolean {
  // Of "Monday, no wait, Thursday" a good answer keeps one word.
  const words = meaningfulWords(sentence, said).filter(({ key }) => !CORRECTING_WORDS.has(key));
  const kept = words.filter(({ key, index }) => aligned.has(index) || isReworded(key));
  if (kept.length >= KEEP_SHARE * words.length) return false;
  const { from, to } = sentence;
  const reach = 2 * (to - from);

  // After a false start, the answer's words are paired with the first try, and the second seems to be missing.
  const firstTry = said.tokens.filter(
    (_, index) => index < from && index >= from - reach && aligned.has(index),
  );
  const keptBefore = new Set(keysOf(firstTry));
  if (words.every(({ key, index }) => aligned.has(index) || keptBefore.has(key))) return false;

  const following = new Set(keysOf(said.tokens.slice(to, to + reach)));
  const saidAgain = words.filter(({ key }) => following.has(key));
  return saidAgain.length < Math.ceil(FALSE_START_SHARE * words.length);
}

export function accountForSentences(comparison: Comparison): SentenceAccount {
  const sentences = sentencesOf(comparison.said);
  const counted = sentences.filter(
    (sentence) => meaningfulWords(sentence, comparison.said).length >= MIN_COUNTED_WORDS,
  );
  const dropped = counted.filter((sentence) => wasDropped(sentence, comparison));

  const amongDropped = ({ from }: Sentence) =>
    from > (dropped[0]?.from ?? 0) && from < (dropped.at(-1)?.from ?? 0);
  const keptBetween = sentences.some(
    (sentence) =>
      amongDropped(sentence) &&
      sentence.to - sentence.from >= MIN_COUNTED_WORDS &&
      !dropped.includes(sentence),
  );
  const onlyStoppedEarly = dropped.at(-1) === counted.at(-1) && !keptBetween;
  const droppedMuch =
    dropped.length >= SUMMARY_MIN_DROPPED && dropped.length > SUMMARY_SHARE * counted.length;
  return { dropped, counted: counted.length, isSummary: droppedMuch && !onlyStoppedEarly };
}

function insertionPoint({ from }: Sentence, { answer, pairs }: Comparison): number {
  const before = pairs.findLast(([saidIndex]) => saidIndex < from);
  const end = before && answer.tokens[before[1]]?.end;
  return end === undefined ? 0 : end + (ATTACHED_MARKS.exec(answer.text.slice(end))?.[0].length ?? 0);
}

export function putBack(dropped: readonly Sentence[], comparison: Comparison): string {
  // From the last to the first, so that the points still to be used do not move.
  return dropped.reduceRight((text, sentence) => {
    const at = insertionPoint(sentence, comparison);
    return [text.slice(0, at).trimEnd(), sentence.text, text.slice(at).trimStart()].filter(Boolean).join(' ');
  }, comparison.answer.text);
}
