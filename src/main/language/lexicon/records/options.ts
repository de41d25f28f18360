// How readily the dictionary learns and guesses.

export interface LexiconOptions {
  /** The sightings that an inferred rule needs before it acts. */
  threshold: number;
  /** Whether words that only sound like an entry are matched. */
  fuzzy: boolean;
  /** Leaves a word that is only written in another case. */
  keepsCase?: boolean;
}

export const DEFAULT_OPTIONS: LexiconOptions = { threshold: 2, fuzzy: true };

/** One sighting is never evidence, whatever the setting says. */
const MIN_INFERRED_HITS = 2;

export function inferredBar(threshold: number): number {
  return Math.max(threshold, MIN_INFERRED_HITS);
}
