// Lines up words heard through the noise of a room with the words of a song.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { editDistance } from '../../../../shared/text/edit-distance.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

/** What recognisers write for sounds that are no words. */
const NOISE_MARKS =
  /\[(?:music|applause|laughter|inaudible|silence|blank_audio|noise)[^\]]*\]|\((?:music|applause|laughter|inaudible)[^)]*\)|♪/gi;

const MATCH = 2;
const MISMATCH = -1;
const GAP = -1;

const MAX_DISTANCE = 2;

interface WordAlignment {
  /** The summed likeness of the words that line up. */
  matched: number;
  heard: number;
  /** The share of the heard words that line up. */
  coverage: number;
  score: number;
}

interface FuzzyCandidate<Item> {
  item: Item;
  text: string;
}

interface FuzzyResult<Item> {
  item: Item;
  alignment: WordAlignment;
}

export function lyricTokens(text: string): string[] {
  const words = text.replace(NOISE_MARKS, ' ').toLowerCase().normalize('NFKC').replace(/['’`]/g, '');
  return splitWords(plainWords(words));
}

export function wordLikeness(one: string, other: string): 0 | 0.6 | 0.8 | 1 {
  if (one === other) return 1;
  const shorter = Math.min(one.length, other.length);
  if (shorter < 3 || Math.abs(one.length - other.length) > MAX_DISTANCE) return 0;
  const distance = editDistance(one, other);
  if (distance === 1) return shorter >= 4 ? 0.8 : 0.6;
  return distance === MAX_DISTANCE && shorter >= 6 ? 0.6 : 0;
}

interface Cell {
  score: number;
  /** The likeness summed on the way here. */
  weight: number;
}

const START: Cell = { score: 0, weight: 0 };

function better(best: Cell, score: number, weight: number): Cell {
  return score > best.score ? { score, weight } : best;
}

/** The stretch of both texts that lines up best, in order and with gaps. */
export function alignWords(heard: readonly string[], text: readonly string[]): WordAlignment {
  let best = START;
  let above: Cell[] = [];
  for (const heardWord of heard) {
    const row: Cell[] = [];
    let left = START;
    for (const [column, textWord] of text.entries()) {
      const diagonal = above[column - 1] ?? START;
      const up = above[column] ?? START;
      const likeness = wordLikeness(heardWord, textWord);
      let cell = better(
        START,
        diagonal.score + (likeness > 0 ? MATCH * likeness : MISMATCH),
        diagonal.weight + likeness,
      );
      cell = better(cell, up.score + GAP, up.weight);
      cell = better(cell, left.score + GAP, left.weight);
      row.push(cell);
      left = cell;
      if (cell.score > best.score) best = cell;
    }
    above = row;
  }
  const matched = roundTo(best.weight, 1);
  const coverage = heard.length > 0 ? Math.min(1, matched / heard.length) : 0;
  return { matched, heard: heard.length, coverage, score: best.score };
}

/** Null when nothing lines up, or when two songs do so about as well. */
export function bestFuzzyMatch<Item>(
  heardText: string,
  candidates: readonly FuzzyCandidate<Item>[],
  { minMatched = 4, minCoverage = 0.55, margin = 0.15 } = {},
): FuzzyResult<Item> | null {
  const heard = lyricTokens(heardText);
  if (heard.length < minMatched) return null;
  const [first, second] = candidates
    .map(({ item, text }) => ({ item, alignment: alignWords(heard, lyricTokens(text)) }))
    .filter(({ alignment }) => alignment.matched >= minMatched && alignment.coverage >= minCoverage)
    .toSorted(
      ({ alignment: one }, { alignment: other }) => other.coverage - one.coverage || other.score - one.score,
    );
  if (!first) return null;
  if (second && first.alignment.coverage - second.alignment.coverage < margin) return null;
  return first;
}
