// Finds the track whose melody holds a hummed tune.
import type { LibraryEntry } from './entry.ts';
import { unpackMelody } from './melody.ts';

const MIN_INTERVALS = 4;
const SEMITONE_COST = 0.4;
const TOO_FAR = 2.5;
const MIN_FIT = 0.74;
/** By how much the tune has to fit better than its mirror images do. Among 50 songs some fit any short tune. */
const CLEAR_OF_CHANCE = 0.15;

interface HumComparison {
  /** How many tracks have a melody. */
  candidates: number;
  match: { title: string; artist?: string; confidence: number } | null;
  /** How well the nearest track fits, from 0 to 1. */
  closest: number;
  /** Other songs would fit so few notes as well. */
  isTooShort: boolean;
}

function agreement(query: readonly number[], stored: readonly number[], offset: number): number {
  let agreed = 0;
  for (const [index, interval] of query.entries()) {
    const apart = Math.abs(interval - (stored[offset + index] ?? 0));
    if (apart < TOO_FAR) agreed += 1 - SEMITONE_COST * apart;
  }
  return agreed / query.length;
}

/** Where the query fits the stored melody best, from 0 to 1. */
function fitOf(query: readonly number[], stored: readonly number[]): number {
  let best = 0;
  for (let at = 0; at <= stored.length - query.length; at++)
    best = Math.max(best, agreement(query, stored, at));
  return best;
}

/** Backwards and upside down: how well any tune of that length and kind would fit. */
const mirrored = (melody: readonly number[]) => [melody.toReversed(), melody.map((interval) => -interval)];

export function compareHum(melody: readonly number[], entries: readonly LibraryEntry[]): HumComparison {
  const tracks = entries.flatMap(({ title, artist, tune }) =>
    tune ? [{ title, artist, stored: unpackMelody(tune) }] : [],
  );
  const none = { candidates: tracks.length, match: null, closest: 0, isTooShort: false };
  if (melody.length < MIN_INTERVALS) return { ...none, isTooShort: true };
  const fits = tracks.map(({ stored }) => fitOf(melody, stored));
  const closest = Math.max(0, ...fits);
  const best = tracks[fits.indexOf(closest)];
  if (!best || closest < MIN_FIT) return { ...none, closest };
  const byChance = mirrored(melody).flatMap((wrong) => tracks.map(({ stored }) => fitOf(wrong, stored)));
  if (closest - Math.max(...byChance) < CLEAR_OF_CHANCE) return { ...none, closest, isTooShort: true };
  const { title, artist } = best;
  const confidence = 0.3 + (0.32 * (closest - MIN_FIT)) / (1 - MIN_FIT);
  return { ...none, match: { title, ...(artist && { artist }), confidence }, closest };
}
