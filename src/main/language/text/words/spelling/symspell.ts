// Finds the listed words within two edits of a word, by symmetric deletion: two words that close share a string
// made by deleting letters from each. The index keeps only hashes of those strings; a collision merely adds a
// candidate, and every candidate is verified.
import { EMPTY_HASH, extendHash } from '../../../../../shared/text/hash.ts';
import { logger } from '../../../../core/log/logger.ts';
import { frequencies, frequenciesLoaded, warmFrequencies } from '../frequency.ts';
import { boundedDistance } from '../phonetics.ts';
import { SlicedLoad, zeros, type Slices } from '../sliced-load.ts';
import { KeySlots, NO_SLOT } from './key-slots.ts';

export interface NearWord {
  word: string;
  distance: number;
  count: number;
}

/** The positions of the words under a key are `flat[starts[slot]]` up to `flat[starts[slot + 1]]`. */
interface DeletionIndex {
  slots: KeySlots;
  starts: Int32Array;
  flat: Int32Array;
}

export const MAX_EDIT = 2;
/** Keys cover only a word's first letters, which bounds them at 1 + 6 + 15 a word. */
const PREFIX_LENGTH = 6;
const SLICE = 50;
const BLOCK = 4096;
const LAYOUT_SLICE = 2000;
const NO_LETTER = -1;

const log = logger('symspell');

function hashWithout(word: string, length: number, first: number, second: number): number {
  let hash = EMPTY_HASH;
  for (let at = 0; at < length; at++) {
    if (at !== first && at !== second) hash = extendHash(hash, word.charCodeAt(at));
  }
  return hash;
}

/** Of the word's prefix, and of what is left of it, never nothing, after one or two deletions. No string is made. */
function keyHashes(word: string): number[] {
  const length = Math.min(word.length, PREFIX_LENGTH);
  const hashes: number[] = [];
  const add = (first: number, second: number) => {
    const hash = hashWithout(word, length, first, second);
    if (!hashes.includes(hash)) hashes.push(hash);
  };
  add(NO_LETTER, NO_LETTER);
  for (let first = 0; length > 1 && first < length; first++) {
    add(first, NO_LETTER);
    for (let second = first + 1; length > 2 && second < length; second++) add(first, second);
  }
  return hashes;
}

function* eachKey(words: readonly string[], take: (key: number, position: number) => void): Slices<void> {
  // Counted, since an iterator would make an object for each of so many words.
  for (let position = 0; position < words.length; position++) {
    for (const key of keyHashes(words[position] ?? '')) take(key, position);
    if ((position + 1) % SLICE === 0) yield;
  }
}

/** Counts the postings, lays them out, then fills them in, so that each array is allocated once. */
function* buildIndex(): Slices<DeletionIndex> {
  const started = Date.now();
  const words = frequencies()?.words ?? [];
  const slots = new KeySlots();
  // By the slot's place in its block: one list of them all would hold the event loop whenever it is copied to grow.
  const sizes: Int32Array[] = [];
  yield* eachKey(words, (key) => {
    const slot = slots.take(key);
    const block = (sizes[Math.floor(slot / BLOCK)] ??= new Int32Array(BLOCK));
    block[slot % BLOCK] = (block[slot % BLOCK] ?? 0) + 1;
  });

  const starts = yield* zeros(slots.size + 1);
  let postings = 0;
  for (let slot = 0; slot < slots.size; slot++) {
    postings += sizes[Math.floor(slot / BLOCK)]?.[slot % BLOCK] ?? 0;
    starts[slot + 1] = postings;
    if ((slot + 1) % LAYOUT_SLICE === 0) yield;
  }

  const flat = yield* zeros(postings);
  const cursors = yield* zeros(starts.length);
  cursors.set(starts);
  yield* eachKey(words, (key, position) => {
    const slot = slots.get(key);
    const cursor = cursors[slot] ?? 0;
    flat[cursor] = position;
    cursors[slot] = cursor + 1;
  });
  log.info(`index ready — ${slots.size} keys, ${postings} postings, ${Date.now() - started}ms`);
  return { slots, starts, flat };
}

const deletionIndex = new SlicedLoad(buildIndex);

/** Builds the index between other work. Until it is complete nothing is suggested. */
export async function warmSymspell(): Promise<void> {
  await warmFrequencies();
  if (!frequenciesLoaded()) return log.warn('no frequency list — the index is skipped');
  try {
    await deletionIndex.inSlices();
  } catch (error) {
    log.error('the index build failed — one-edit correction continues:', error);
  }
}

/** Builds the index at once, finishing a build that is under way. */
export function buildSymspellNow(): void {
  if (frequencies()) deletionIndex.now();
}

export function symspellReady(): boolean {
  return deletionIndex.current !== undefined;
}

function positionsSharingAKey({ slots, starts, flat }: DeletionIndex, word: string): Set<number> {
  const positions = new Set<number>();
  for (const key of keyHashes(word)) {
    const slot = slots.get(key);
    if (slot === NO_SLOT) continue;
    for (const position of flat.subarray(starts[slot], starts[slot + 1])) positions.add(position);
  }
  return positions;
}

/** The listed words within `limit` edits, the word itself included: nearest first, then most frequent. */
export function symspellSuggest(word: string, limit = MAX_EDIT): NearWord[] {
  const index = deletionIndex.current;
  const table = index && frequencies();
  if (!index || !table || !word) return [];
  const found: NearWord[] = [];
  for (const position of positionsSharingAKey(index, word)) {
    const listed = table.words[position] ?? '';
    const distance = boundedDistance(word, listed, Math.min(limit, MAX_EDIT));
    if (distance >= 0) found.push({ word: listed, distance, count: table.counts[position] ?? 0 });
  }
  return found.sort(
    (first, second) =>
      first.distance - second.distance || second.count - first.count || first.word.localeCompare(second.word),
  );
}
