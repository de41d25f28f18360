// Decides which track a recording is from, if any.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { LibraryEntry } from './entry.ts';
import type { Landmarks } from './fingerprint.ts';
import { type Alignment, Query } from './hash-index.ts';

const MIN_VOTES = 5;
/** How many times as many votes as chance would give. An unknown tune gets at most 1.3 times. */
const CLEAR_OF_CHANCE = 1.4;
/** Where there are hardly any votes, chance varies by more than its own size. */
const CHANCE_SPREAD = 10;
/** The first look goes by a part of the recording, and picks those that get a full one. */
const SKIM_EVERY = 4;
const LOOKED_AT_FULLY = 24;

const LEAST_CONFIDENCE = 0.55;
const MOST_CONFIDENCE = 0.97;

/**
 * The same sounds at other times: backwards, and much too fast or too slow. How well these line up with a track is how
 * well any music of that kind would.
 */
const WRONG_TIMES: readonly ((frame: number, last: number) => number)[] = [
  (frame, last) => last - frame,
  ...[0.7, 0.78, 1.3, 1.4].map((speed) => (frame: number) => Math.round(frame * speed)),
];

interface RecognisedTrack {
  title: string;
  artist?: string;
  confidence: number;
}

interface Candidate extends Alignment {
  entry: LibraryEntry;
}

function skim({ hashes, frames }: Landmarks): Landmarks {
  const isTaken = (_: number, index: number) => index % SKIM_EVERY === 0;
  return { hashes: hashes.filter(isTaken), frames: frames.filter(isTaken) };
}

function rank(landmarks: Landmarks, entries: readonly LibraryEntry[]): Candidate[] {
  const query = new Query(landmarks);
  return entries
    .map((entry) => ({ entry, ...query.align(entry.index, entry.lastFrame) }))
    .toSorted((one, other) => other.votes - one.votes);
}

function votesByChance({ hashes, frames }: Landmarks, entry: LibraryEntry): number {
  const last = frames.at(-1) ?? 0;
  const votes = WRONG_TIMES.map((wrong) => {
    const shifted = frames.map((frame) => wrong(frame, last));
    return new Query({ hashes, frames: shifted }).align(entry.index, entry.lastFrame).votes;
  });
  return Math.max(...votes);
}

const standsClear = (votes: number, others: number) => votes >= CLEAR_OF_CHANCE * others + CHANCE_SPREAD;

/** A track's own landmarks, from one frame up to another. */
function stretchOf({ index }: LibraryEntry, from: number, to: number): Landmarks {
  const found: { hash: number; frame: number }[] = [];
  let next = 0;
  for (const [place, hash] of index.hashes.entries()) {
    for (const end = next + (index.counts[place] ?? 0); next < end; next++) {
      const frame = index.frames[next] ?? 0;
      if (frame >= from && frame <= to) found.push({ hash, frame: frame - Math.max(0, from) });
    }
  }
  found.sort((one, other) => one.frame - other.frame);
  return {
    hashes: Int32Array.from(found, ({ hash }) => hash),
    frames: Int32Array.from(found, ({ frame }) => frame),
  };
}

/** Whether the folder holds the same recording twice: played from one file, it would be recognised as the other. */
function isSameRecording(best: Candidate, other: LibraryEntry, length: number): boolean {
  const stretch = stretchOf(best.entry, best.offset, best.offset + length);
  const { votes } = new Query(stretch).align(other.index, other.lastFrame);
  return standsClear(votes, votesByChance(stretch, other));
}

/** Null unless one song stands out from all others, and from chance. */
export function recogniseTrack(
  landmarks: Landmarks,
  entries: readonly LibraryEntry[],
): RecognisedTrack | null {
  const likely =
    entries.length > LOOKED_AT_FULLY
      ? rank(skim(landmarks), entries)
          .slice(0, LOOKED_AT_FULLY)
          .map(({ entry }) => entry)
      : entries;
  // In the library's order, which decides between equals.
  const chosen = new Set(likely);
  const [best, ...others] = rank(
    landmarks,
    entries.filter((entry) => chosen.has(entry)),
  );
  if (!best || best.votes < MIN_VOTES) return null;
  if (!standsClear(best.votes, votesByChance(landmarks, best.entry))) return null;

  const length = landmarks.frames.at(-1) ?? 0;
  const rivals = others.filter(({ votes }) => !standsClear(best.votes, votes));
  if (rivals.some(({ entry }) => !isSameRecording(best, entry, length))) return null;

  const { title, artist } = best.entry;
  const runnerUp = others[0]?.votes ?? 0;
  const share = runnerUp > 0 ? best.votes / (best.votes + runnerUp) : 1;
  return { title, ...(artist && { artist }), confidence: clamp(share, LEAST_CONFIDENCE, MOST_CONFIDENCE) };
}
