// Finds what to cut: silences, filler words and chosen words. All in milliseconds of the recording.
import { type Envelope, levels, silentRuns } from './envelope.ts';
import type { FootageWord } from './align-words.ts';
import { LONG_PAUSE_MS } from './pause-at.ts';

/** A silence that leaves less than this is not worth a cut. */
const LEAST_SILENCE_MS = 250;
/** How far a word may reach into a silence. */
const WORD_OVERLAP_MS = 40;
const LEAST_FILLER_MS = 60;
const LEAST_JOINED_MS = 160;
/** What is cut beside one that the recording begins or ends with. */
const BESIDE_FILLER_MS = 150;
/** What is cut after the last word, whose sound may outlast its time. */
const AFTER_LAST_MS = 300;
/** What stays at most of a usual pause beside chosen words. */
const LONGEST_REST_MS = 500;

export interface FoundCut {
  startMs: number;
  endMs: number;
}

export interface SilenceOptions {
  /** Shorter silences stay. */
  minMs?: number;
  /** What stays of a silence at either side. */
  padMs?: number;
  durationMs?: number;
}

const rounded = ({ startMs, endMs }: FoundCut): FoundCut => ({
  startMs: Math.round(startMs),
  endMs: Math.round(endMs),
});

/** The words are in the order in which they are said. */
export function silenceCuts(
  envelope: Envelope,
  words: readonly FootageWord[],
  { minMs = 600, padMs = 150, durationMs }: SilenceOptions = {},
): FoundCut[] {
  let next = 0;
  // The picture may go on after the sound.
  const soundMs = envelope.db.length * envelope.hopMs;
  return silentRuns(envelope, minMs, levels(envelope)).flatMap(([start, end]) => {
    const reachesEnd = durationMs !== undefined && end >= Math.min(durationMs, soundMs) - envelope.hopMs;
    const cut = { startMs: start === 0 ? 0 : start + padMs, endMs: reachesEnd ? durationMs : end - padMs };
    if (cut.endMs - cut.startMs < Math.min(minMs, LEAST_SILENCE_MS)) return [];
    while ((words[next]?.e ?? Infinity) <= cut.startMs + WORD_OVERLAP_MS) next++;
    const isSpoken = (words[next]?.s ?? Infinity) < cut.endMs - WORD_OVERLAP_MS;
    return isSpoken ? [] : [rounded(cut)];
  });
}

/** What stays of a pause between a filler that is cut and the word beside it. */
const restByFiller = (pauseMs: number, guardMs: number) => Math.max(guardMs, pauseMs / 2);

/**
 * The same beside chosen words: what stays at both sides is together one pause, as people speak. At most
 * `LONG_PAUSE_MS` of it goes, as something may be shown in a longer one.
 */
const restByWords = (pauseMs: number, guardMs: number) =>
  Math.max(guardMs, Math.min(pauseMs / 2, LONGEST_REST_MS), pauseMs - LONG_PAUSE_MS);

/**
 * One that runs into the words beside it has to be timed by its own sound, and to be as long as people take for it. Less
 * would be the end of a word.
 */
const isCuttable = ({ joined, exact, s, e }: FootageWord) =>
  !joined || (exact === true && e - s >= LEAST_JOINED_MS);

export function fillerCuts(words: readonly FootageWord[], usualGuardMs = 40): FoundCut[] {
  return words.flatMap((word, at) => {
    if (!word.filler || !isCuttable(word)) return [];
    const guardMs = word.exact ? 0 : usualGuardMs;
    const [before, next] = [words[at - 1], words[at + 1]];
    // Its sound may begin before its time, and outlast it.
    const startMs = before
      ? before.e + restByFiller(word.s - before.e, guardMs)
      : Math.max(0, word.s - BESIDE_FILLER_MS);
    const endMs = next ? next.s - restByFiller(next.s - word.e, guardMs) : word.e + BESIDE_FILLER_MS;
    return endMs - startMs >= LEAST_FILLER_MS ? [rounded({ startMs, endMs })] : [];
  });
}

/** `indices` are those that the words carry. Words that follow each other are cut as one. */
export function wordCuts(
  words: readonly FootageWord[],
  indices: readonly number[],
  guardMs = 30,
): FoundCut[] {
  const chosen = new Set(indices);
  const cuts: FoundCut[] = [];
  for (let from = 0, at = 0; at < words.length; at++) {
    const [first, last, next] = [words[from], words[at], words[at + 1]];
    if (!first || !last || !chosen.has(last.i)) {
      from = at + 1;
      continue;
    }
    if (next && chosen.has(next.i)) continue;
    const before = words[from - 1];
    const startMs = before
      ? before.e + restByWords(first.s - before.e, guardMs)
      : Math.max(0, first.s - LONG_PAUSE_MS);
    const endMs = next ? next.s - restByWords(next.s - last.e, guardMs) : last.e + AFTER_LAST_MS;
    if (endMs > startMs) cuts.push(rounded({ startMs, endMs }));
  }
  return cuts;
}
