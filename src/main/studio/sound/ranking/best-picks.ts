// Judges every sound of the library, of which there may be tens of thousands, and gives way to other work meanwhile.
import { pacer } from '../../../core/process/pacer.ts';
import type { SoundEntry } from '../library/entry.ts';

/** So few that sorting them takes no time. */
const MOST_UNSORTED = 2000;

/** The best first; equal ones in the order of the library. `judge` gives null for a sound that is out of the question. */
export async function bestPicks<Pick extends { score: number }>(
  entries: readonly SoundEntry[],
  limit: number,
  judge: (entry: SoundEntry) => Pick | null,
): Promise<Pick[]> {
  const best = (picks: readonly Pick[]) =>
    picks.toSorted((first, second) => second.score - first.score).slice(0, limit);
  const pause = pacer();
  let picks: Pick[] = [];
  for (const entry of entries) {
    await pause();
    const pick = judge(entry);
    if (pick) picks.push(pick);
    if (picks.length >= limit + MOST_UNSORTED) picks = best(picks);
  }
  return best(picks);
}
