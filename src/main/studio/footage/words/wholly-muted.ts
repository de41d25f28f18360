// What is muted is not to be heard at all, such as a name. Words that run into each other have no sure boundary, so a
// little of those beside it goes too. They can still be understood.
import type { TranscriptWord } from '../../../../shared/video/footage/edl.ts';

/** How far a word may be heard beyond its time. */
const UNSURE_MS = 50;
/** What the words beside it may lose of themselves. */
const LOST_SHARE = 0.25;

type Time = Pick<TranscriptWord, 's' | 'e'>;

const lengthOf = ({ s, e }: Time) => LOST_SHARE * (e - s);

/** The stretch reaches beyond the words that it begins and ends with. */
export function whollyMuted(
  [startMs, endMs]: readonly [number, number],
  words: readonly Time[],
): [number, number] {
  const first = words.findIndex(({ s }) => s >= startMs);
  const last = words.findLastIndex(({ e }) => e <= endMs);
  const [before, begins, ends, next] = [words[first - 1], words[first], words[last], words[last + 1]];
  if (first === -1 || last < first || !begins || !ends) return [startMs, endMs];
  const early = before ? Math.min(UNSURE_MS, begins.s - before.e + lengthOf(before)) : 0;
  const late = next ? Math.min(UNSURE_MS, next.s - ends.e + lengthOf(next)) : 0;
  return [Math.round(Math.min(startMs, begins.s - early)), Math.round(Math.max(endMs, ends.e + late))];
}
