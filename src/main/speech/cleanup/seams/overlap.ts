// Finds the words that the end of one piece and the start of the next have both heard. Only the sound that they share
// can be heard twice: sentences that are merely alike are longer than that, and both stay.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { normalizeArabic, westernDigits } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { ENGLISH_NUMBERS } from '../../../../shared/language/english-numbers.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { withinEdits } from '../guards/likeness.ts';

/** The most sound that the recorder has two pieces share. */
const LONGEST_OVERLAP_MS = 2 * SECOND_MS;
/** Of somebody who speaks fast. Most say 13 to 16. */
const LETTERS_PER_SECOND = 20;
/** Word for word the same may be more: some speak fast, and a recogniser finishes the phrase in which its sound ends. */
const LETTERS_PER_SECOND_IF_EXACT = 30;
/** "310" is said as a word for each digit, or more. */
const LETTERS_PER_DIGIT = 4;
const SLOW_WORDS_PER_SECOND = 2;
const MIN_OVERLAP_WORDS = 2;
const REALIGN_MIN_RUN = 2;
const MAX_SKEW_WORDS = 3;
/** The longer a run, the less likely it is chance, and the more the two readings may differ. */
const FUZZY_NEAR_MISS_FROM = 3;
const FUZZY_ANY_MISS_FROM = 6;
const FUZZY_MISMATCH_RATIO = 0.25;
const SHORT_FINAL_WORDS = 2;
const NEAR_SAME_CHARS = { oneEdit: 4, twoEdits: 8 };
const DIGIT = /\p{N}/u;

export interface SeamOptions {
  /** How much of the audio the two pieces share. When it is not known, as much as they ever do. */
  overlapMs?: number;
  /** The right side is the last piece, which may be nothing but the overlap. */
  final?: boolean;
  /** That of the dictation, once it is known. */
  language?: string | null;
}

export interface Overlap {
  /** How many words at the start of the right side the left has already. */
  words: number;
  /** The left side's last word was cut off, and is whole on the right. */
  cutOff: 0 | 1;
  /** The run was found a few words away from the edges. */
  realigned: boolean;
}

type Forms = readonly string[];
/** How many words lie between a run and the seam, on either side. */
type Skew = readonly [left: number, right: number];

const AT_THE_EDGES: Skew = [0, 0];
const SKEW_STEPS = Array.from({ length: MAX_SKEW_WORDS + 1 }, (_, step) => step);
/** Nearest first. */
const SKEWS = SKEW_STEPS.flatMap((left) => SKEW_STEPS.map((right): Skew => [left, right]))
  .toSorted((first, second) => first[0] + first[1] - (second[0] + second[1]))
  .slice(1);

/** A recogniser spells a word in two ways, but hears one number. */
function areTwoNumbers(first: string, second: string): boolean {
  return DIGIT.test(first) && DIGIT.test(second);
}

function isNearSame(first: string, second: string): boolean {
  const longer = Math.max(first.length, second.length);
  return (
    !areTwoNumbers(first, second) &&
    longer >= NEAR_SAME_CHARS.oneEdit &&
    withinEdits(first, second, longer >= NEAR_SAME_CHARS.twoEdits ? 2 : 1)
  );
}

/** In how many words two runs differ; null when they are not the same words. */
function missesIn(left: Forms, right: Forms, nearMissFrom: number): number | null {
  const takesAnyMiss = left.length >= FUZZY_ANY_MISS_FROM;
  const most = takesAnyMiss
    ? Math.floor(left.length * FUZZY_MISMATCH_RATIO)
    : Number(left.length >= nearMissFrom);
  let misses = 0;
  for (const [at, first] of left.entries()) {
    const second = right[at] ?? '';
    if (first === second) continue;
    const mayBeMisheard = takesAnyMiss ? !areTwoNumbers(first, second) : isNearSame(first, second);
    if (++misses > most || !mayBeMisheard) return null;
  }
  return misses;
}

function lettersSaid(form: string): number {
  if (!DIGIT.test(form)) return form.length;
  return sum(Array.from(form, (character) => (DIGIT.test(character) ? LETTERS_PER_DIGIT : 1)));
}

/** The last word need only begin in it: of one that is cut off, a recogniser makes a whole word. */
function fitsInto(overlapMs: number, said: Forms, lettersPerSecond: number): boolean {
  return sum(said.slice(0, -1).map(lettersSaid)) < (overlapMs / SECOND_MS) * lettersPerSecond;
}

/** No longer run fits into the sound that is shared. */
function longestRun(left: Forms, right: Forms, overlapMs = LONGEST_OVERLAP_MS): number {
  const mostLetters = (overlapMs / SECOND_MS) * LETTERS_PER_SECOND_IF_EXACT;
  let letters = 0;
  const tooLong = right.findIndex((form) => {
    const isFull = letters >= mostLetters;
    letters += lettersSaid(form);
    return isFull;
  });
  return Math.min(left.length, tooLong < 0 ? right.length : tooLong);
}

/** Whether a run of so many words was heard by both sides. What lies between it and the seam was said in there too. */
function isHeardTwice(
  left: Forms,
  right: Forms,
  length: number,
  [leftSkew, rightSkew]: Skew,
  { overlapMs = LONGEST_OVERLAP_MS, nearMissFrom = FUZZY_NEAR_MISS_FROM } = {},
): boolean {
  const leftEnd = left.length - leftSkew;
  const rightEnd = rightSkew + length;
  if (leftEnd < length || rightEnd > right.length) return false;
  const misses = missesIn(
    left.slice(leftEnd - length, leftEnd),
    right.slice(rightSkew, rightEnd),
    nearMissFrom,
  );
  if (misses === null) return false;
  const isExact = misses + leftSkew + rightSkew === 0;
  const said = [...right.slice(0, rightEnd), ...left.slice(leftEnd)];
  return fitsInto(overlapMs, said, isExact ? LETTERS_PER_SECOND_IF_EXACT : LETTERS_PER_SECOND);
}

function runAtTheEdges(left: Forms, right: Forms, { overlapMs, final }: SeamOptions): number {
  const slowWords = ((overlapMs ?? LONGEST_OVERLAP_MS) / SECOND_MS) * SLOW_WORDS_PER_SECOND;
  const shortest = slowWords < MIN_OVERLAP_WORDS ? 1 : MIN_OVERLAP_WORDS;
  for (let length = longestRun(left, right, overlapMs); length >= shortest; length--) {
    if (isHeardTwice(left, right, length, AT_THE_EDGES, { overlapMs })) return length;
  }
  const isShortFinal = final && right.length <= SHORT_FINAL_WORDS;
  const nearMissFrom = SHORT_FINAL_WORDS;
  return isShortFinal && isHeardTwice(left, right, right.length, AT_THE_EDGES, { overlapMs, nearMissFrom })
    ? right.length
    : 0;
}

/** How many words it takes to spell those, as "data base" is one: 0 when they say something else. */
function wordsSpelling(said: Forms, words: Forms): number {
  const counts = words.slice(0, MAX_SKEW_WORDS).map((_, at) => at + 1);
  return counts.find((count) => isNearSame(said.join(''), words.slice(0, count).join(''))) ?? 0;
}

function runNearTheEdges(left: Forms, right: Forms, overlapMs: number): Overlap | null {
  for (let length = longestRun(left, right, overlapMs); length >= REALIGN_MIN_RUN; length--) {
    for (const skew of SKEWS) {
      if (!isHeardTwice(left, right, length, skew, { overlapMs })) continue;
      const [leftSkew, rightSkew] = skew;
      const words = rightSkew + length;
      const echoed = wordsSpelling(left.slice(left.length - leftSkew), right.slice(words));
      if (leftSkew === 0 || echoed > 0) return { words: words + echoed, cutOff: 0, realigned: true };
      // The end of the sound cuts off one word, not more.
      const isCutOff = leftSkew === 1 && !areTwoNumbers(left.at(-1) ?? '', right[words] ?? '');
      if (isCutOff) return { words, cutOff: 1, realigned: true };
    }
  }
  return null;
}

/** "Two," and "2" are the same word, and so are «إليه» and «اليه». */
function comparable(word: string): string {
  const form = normalizeArabic(lettersAndDigits(westernDigits(word)));
  return String(ENGLISH_NUMBERS.get(form) ?? ARABIC_NUMBERS.get(form) ?? form);
}

/** The most words at the end of the left side that can matter. */
export function searchWindow(rightWords: number, { overlapMs = LONGEST_OVERLAP_MS }: SeamOptions): number {
  const letters = Math.ceil((overlapMs / SECOND_MS) * LETTERS_PER_SECOND_IF_EXACT);
  return clamp(letters, 1, rightWords + MAX_SKEW_WORDS);
}

/** `leftEnd` is the left side's last `searchWindow` words. */
export function findOverlap(
  leftEnd: readonly string[],
  rightWords: readonly string[],
  options: SeamOptions,
): Overlap | null {
  const { overlapMs } = options;
  if (overlapMs === 0) return null;
  const left = leftEnd.map(comparable);
  const right = rightWords.map(comparable);
  const exact = runAtTheEdges(left, right, options);
  if (exact > 0) return { words: exact, cutOff: 0, realigned: false };
  return isFiniteNumber(overlapMs) ? runNearTheEdges(left, right, overlapMs) : null;
}
