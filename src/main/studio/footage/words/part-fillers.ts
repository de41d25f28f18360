// Parts fillers from the words beside them. People hardly pause around an "um", and what is cut there must hold all of
// it and nothing of its neighbours. So each of its ends lies where it is quietest, near to where it is expected.
import type { Envelope } from './envelope.ts';

interface Spoken {
  s: number;
  e: number;
  filler?: true;
}

/** Words that are farther apart are parted already. */
const PAUSE_MS = 120;
const REACH_MS = 250;
/** A quiet place that is farther off must be this much quieter, in decibels for each millisecond. */
const DISTANCE_DB = 0.06;
const SILENCE_DB = -90;
/** What a neighbour keeps at the least. */
const LEAST_WORD_MS = 40;

/** Where one of two words may end and the other begin, in hops. */
function rangeBetween(word: Spoken, next: Spoken, hopMs: number) {
  const expected = (word.e + next.s) / 2;
  const earliest = word.filler ? (word.s + word.e) / 2 : word.s + LEAST_WORD_MS;
  const latest = next.filler ? (next.s + next.e) / 2 : next.e - LEAST_WORD_MS;
  return {
    expected: expected / hopMs,
    from: Math.ceil(Math.max(expected - REACH_MS, earliest) / hopMs),
    end: Math.floor(Math.min(expected + REACH_MS, latest) / hopMs),
  };
}

/** The words are in the order in which they are said. */
export function partFillers<Word extends Spoken>(words: readonly Word[], { db, hopMs }: Envelope): Word[] {
  const levelAt = (hop: number) => db[hop] ?? SILENCE_DB;
  const parted = words.map((word) => ({ ...word }));
  for (const [at, next] of parted.entries()) {
    const word = parted[at - 1];
    if (!word || !(word.filler || next.filler) || next.s - word.e >= PAUSE_MS) continue;
    const { expected, from, end } = rangeBetween(word, next, hopMs);
    if (from >= end) continue;
    const costOf = (hop: number) => levelAt(hop) + DISTANCE_DB * hopMs * Math.abs(hop - expected);
    let [quietest, loudest] = [from, from];
    for (let hop = from; hop < end; hop++) {
      if (costOf(hop) < costOf(quietest)) quietest = hop;
      if (levelAt(hop) > levelAt(loudest)) loudest = hop;
    }
    // The pause reaches for as long as it is nearer to the one than to the other.
    const loud = (levelAt(quietest) + levelAt(loudest)) / 2;
    let [first, after] = [quietest, quietest];
    while (first > from && levelAt(first - 1) < loud) first--;
    while (after < end && levelAt(after) < loud) after++;
    if (first === after) continue;
    word.e = first * hopMs;
    next.s = after * hopMs;
  }
  return parted;
}
