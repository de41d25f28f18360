// Finds the words that the end of one piece and the start of the next have both heard.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { lettersAndDigits } from '../../../../shared/text/letters.ts';
import { withinEdits } from '../guards/likeness.ts';

const SEARCH_CEILING_WORDS = 400;
const FAST_WORDS_PER_SECOND = 8;
const SLOW_WORDS_PER_SECOND = 2;
const WINDOW_MARGIN_WORDS = 3;
const MIN_OVERLAP_WORDS = 2;
const REALIGN_MIN_RUN = 2;
const MAX_SKEW_WORDS = 3;
/** The longer a run, the less likely it is chance, and the more the two readings may differ. */
const FUZZY_NEAR_MISS_FROM = 3;
const FUZZY_ANY_MISS_FROM = 6;
const FUZZY_MISMATCH_RATIO = 0.25;
const SHORT_FINAL_WORDS = 2;
const NEAR_SAME_CHARS = { oneEdit: 4, twoEdits: 8 };

export interface SeamOptions {
  /** How much of the audio the two pieces share. */
  overlapMs?: number;
  /** The right side is the last piece, which may be nothing but the overlap. */
  final?: boolean;
}

export interface Overlap {
  /** How many words at the start of the right side repeat the left. */
  words: number;
  /** The run was found a few words away from the edges. */
  realigned: boolean;
}

type Forms = readonly string[];
/** How many words lie between a run and the seam, on either side. */
type Skew = readonly [left: number, right: number];

const SKEW_STEPS = Array.from({ length: MAX_SKEW_WORDS + 1 }, (_, step) => step);
/** Nearest first. */
const SKEWS = SKEW_STEPS.flatMap((left) => SKEW_STEPS.map((right): Skew => [left, right]))
  .toSorted((first, second) => first[0] + first[1] - (second[0] + second[1]))
  .slice(1);

function isNearSame(first = '', second = ''): boolean {
  const longer = Math.max(first.length, second.length);
  return (
    longer >= NEAR_SAME_CHARS.oneEdit &&
    withinEdits(first, second, longer >= NEAR_SAME_CHARS.twoEdits ? 2 : 1)
  );
}

function runMatches(
  left: Forms,
  right: Forms,
  length: number,
  skew: Skew,
  nearMissFrom = FUZZY_NEAR_MISS_FROM,
): boolean {
  const leftStart = left.length - skew[0] - length;
  const rightStart = skew[1];
  if (leftStart < 0 || rightStart + length > right.length) return false;

  const takesAnyMiss = length >= FUZZY_ANY_MISS_FROM;
  let missesLeft = takesAnyMiss ? Math.floor(length * FUZZY_MISMATCH_RATIO) : Number(length >= nearMissFrom);
  let miss = -1;
  for (let offset = 0; offset < length; offset++) {
    if (left[leftStart + offset] === right[rightStart + offset]) continue;
    if (missesLeft-- === 0) return false;
    miss = offset;
  }
  return miss < 0 || takesAnyMiss || isNearSame(left[leftStart + miss], right[rightStart + miss]);
}

function runAtTheEdges(
  left: Forms,
  right: Forms,
  window: number,
  { overlapMs = 0, final }: SeamOptions,
): number {
  const mayHoldOneWord = overlapMs > 0 && (overlapMs / SECOND_MS) * SLOW_WORDS_PER_SECOND < MIN_OVERLAP_WORDS;
  const shortest = mayHoldOneWord ? 1 : MIN_OVERLAP_WORDS;
  for (let length = Math.min(window, SEARCH_CEILING_WORDS); length >= shortest; length--) {
    if (runMatches(left, right, length, [0, 0])) return length;
  }
  const isShortFinal = final && right.length <= SHORT_FINAL_WORDS;
  return isShortFinal && runMatches(left, right, right.length, [0, 0], SHORT_FINAL_WORDS) ? right.length : 0;
}

/** The left side's words after the run were heard on the right too, perhaps split differently: count letters. */
function wordsThroughEcho(left: Forms, right: Forms, length: number, [leftSkew, rightSkew]: Skew): number {
  let letters = left.slice(left.length - leftSkew).join('').length;
  let words = rightSkew + length;
  while (letters > 0 && words < right.length) letters -= right[words++]?.length ?? 0;
  return words;
}

function runNearTheEdges(left: Forms, right: Forms, window: number): number {
  for (let length = Math.min(window, SEARCH_CEILING_WORDS); length >= REALIGN_MIN_RUN; length--) {
    const skew = SKEWS.find(
      (tried) => length + Math.max(tried[0], tried[1]) <= window && runMatches(left, right, length, tried),
    );
    if (skew) return wordsThroughEcho(left, right, length, skew);
  }
  return 0;
}

/** The most words that the overlap can hold. */
export function searchWindow(rightWords: number, { overlapMs }: SeamOptions): number {
  if (!isFiniteNumber(overlapMs)) return rightWords;
  return Math.min(
    rightWords,
    Math.ceil((overlapMs / SECOND_MS) * FAST_WORDS_PER_SECOND) + WINDOW_MARGIN_WORDS,
  );
}

/** `leftEnd` is the left side's last `searchWindow` words. */
export function findOverlap(
  leftEnd: readonly string[],
  rightWords: readonly string[],
  options: SeamOptions,
): Overlap | null {
  const left = leftEnd.map(lettersAndDigits);
  const right = rightWords.map(lettersAndDigits);
  const exact = runAtTheEdges(left, right, left.length, options);
  if (exact > 0) return { words: exact, realigned: false };
  const shifted = isFiniteNumber(options.overlapMs) ? runNearTheEdges(left, right, left.length) : 0;
  return shifted > 0 ? { words: shifted, realigned: true } : null;
}
