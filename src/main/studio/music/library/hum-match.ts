// Finds the track whose melody holds a hummed tune.
import type { LibraryEntry } from './entry.ts';
import { bestAlignment, type MelodyAlignment, unpackMelody } from './melody.ts';

export interface HumComparison {
  /** How many tracks have a melody. */
  candidates: number;
  best: { title: string; artist?: string; alignment: MelodyAlignment } | null;
}

export function compareHum(melody: readonly number[], entries: readonly LibraryEntry[]): HumComparison {
  const candidates = entries.filter(({ tune }) => tune);
  let best: HumComparison['best'] = null;
  for (const { title, artist, tune = '' } of candidates) {
    const alignment = bestAlignment(melody, unpackMelody(tune));
    if (alignment && alignment.score > (best?.alignment.score ?? -1)) best = { title, artist, alignment };
  }
  return { candidates: candidates.length, best };
}
