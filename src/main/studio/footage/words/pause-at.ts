// Where a time that somebody names cuts a recording: in the pause there, and not through a word.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';

/** Transcripts and people round to whole seconds. */
const REACH_MS = 600;
/** What is kept of a pause beside the words. */
const BREATH_MS = 250;
/** Of what is kept up to an exact time. */
const LEAST_BREATH_MS = 200;
/** In a longer pause, as before the first word and after the last, something is shown, and the time itself is meant. */
export const LONG_PAUSE_MS = 2500;

/** How near to a word a cut may be that is asked for in a pause. */
const NEAREST_MS = 100;

/** A recogniser tells late when a word begins, but not so late that it is nearly over. */
const LATE_MS = 400;
const BESIDE_WORD_MS = 200;

/** An exact time, such as 12.4 s, is taken as it is, unless it lies just inside a word, or leaves one no breath. */
function besideWord(
  ms: number,
  words: readonly Pick<TranscriptWord, 's' | 'e'>[],
  durationMs: number,
): number {
  const word = words.find(({ s, e }) => s < ms && ms < e);
  const isInside = word && ms - word.s > LATE_MS && word.e - ms > BESIDE_WORD_MS;
  if (isInside) return ms;
  const isOver = word && word.e - ms < (word.e - word.s) / 4;
  const edge = word ? (ms - word.s <= LATE_MS && !isOver ? word.s : word.e) : ms;
  const next = words.find(({ s }) => s >= edge);
  const before = words.findLast(({ e }) => e <= edge);
  const [from, to] = [before?.e ?? 0, next?.s ?? durationMs];
  // What is between two words, such as a cough, can be named exactly.
  if (!word && ms - from >= NEAREST_MS && to - ms >= NEAREST_MS) return ms;
  const breath = Math.max(0, Math.min(LEAST_BREATH_MS, (to - from) / 2));
  return Math.round(clamp(edge, before ? from + breath : 0, next ? to - breath : durationMs));
}

/** `keeps` tells what stays: the words before the cut or those after it. */
export function pauseAt(
  ms: number,
  keeps: 'before' | 'after',
  words: readonly Pick<TranscriptWord, 's' | 'e'>[],
  durationMs: number,
): number {
  if (ms <= 0 || ms >= durationMs) return ms;
  if (ms % SECOND_MS !== 0) return besideWord(ms, words, durationMs);
  const pauses = Array.from({ length: words.length + 1 }, (_, next) => {
    const from = words[next - 1]?.e ?? 0;
    const isBetween = next > 0 && next < words.length;
    return { from, to: Math.max(from, words[next]?.s ?? durationMs), isBetween };
  });
  const lengthOf = ({ from, to }: { from: number; to: number }) => to - from;
  const [longest] = pauses
    .filter(({ from, to }) => from <= ms + REACH_MS && to >= ms - REACH_MS)
    .toSorted((one, other) => lengthOf(other) - lengthOf(one));
  if (!longest) return ms;
  const breath = Math.min(BREATH_MS, lengthOf(longest) / 2);
  const [first, last] = [longest.from + breath, longest.to - breath];
  if (!longest.isBetween || lengthOf(longest) > LONG_PAUSE_MS) return clamp(ms, first, last);
  return Math.round(keeps === 'before' ? first : last);
}
