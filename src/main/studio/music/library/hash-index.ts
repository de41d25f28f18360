// A track's hashes, packed so that hundreds of tracks fit into memory, and how well a recording lines up with them.
import type { Landmarks } from './fingerprint.ts';

/** A hash for each that occurs, in the order of its first occurrence, with the frames at which it does. */
export interface HashIndex {
  hashes: Int32Array;
  counts: Uint16Array | Uint32Array;
  /** Those of the first hash, then those of the second, and so on. */
  frames: Uint16Array | Uint32Array;
}

export interface Alignment {
  /** How many hashes agree on how far into the track the recording begins. */
  votes: number;
  /** That place, in frames. */
  offset: number;
}

const SHORT_LIMIT = 0xffff;

export function compact(values: ArrayLike<number>): Uint16Array | Uint32Array {
  for (let index = 0; index < values.length; index++)
    if ((values[index] ?? 0) > SHORT_LIMIT) return new Uint32Array(values);
  return new Uint16Array(values);
}

/** Finds the place of a hash among the distinct ones, in the order in which they were first asked for. */
class HashTable {
  readonly #places: Int32Array;
  readonly #mask: number;
  readonly distinct: Int32Array;
  size = 0;

  constructor(most: number) {
    const slots = 1 << Math.max(4, Math.ceil(Math.log2(most * 4 + 1)));
    this.#places = new Int32Array(slots);
    this.#mask = slots - 1;
    this.distinct = new Int32Array(most);
  }

  #slotOf(hash: number): number {
    let slot = (Math.imul(hash, 0x9e3779b1) >>> 7) & this.#mask;
    for (;;) {
      const place = this.#places[slot] ?? 0;
      if (place === 0 || this.distinct[place - 1] === hash) return slot;
      slot = (slot + 1) & this.#mask;
    }
  }

  /** -1 for one that is not there. */
  find(hash: number): number {
    return (this.#places[this.#slotOf(hash)] ?? 0) - 1;
  }

  add(hash: number): number {
    const slot = this.#slotOf(hash);
    const place = this.#places[slot] ?? 0;
    if (place > 0) return place - 1;
    this.distinct[this.size] = hash;
    this.#places[slot] = ++this.size;
    return this.size - 1;
  }
}

interface Filed {
  table: HashTable;
  /** Where the frames of each distinct hash begin. One more ends the last. */
  starts: Int32Array;
  frames: Int32Array;
}

function file({ hashes, frames }: Landmarks): Filed {
  const table = new HashTable(hashes.length);
  const places = hashes.map((hash) => table.add(hash));
  const starts = new Int32Array(table.size + 1);
  for (const place of places) starts[place + 1] = (starts[place + 1] ?? 0) + 1;
  for (let place = 0; place < table.size; place++)
    starts[place + 1] = (starts[place + 1] ?? 0) + (starts[place] ?? 0);
  const next = starts.slice();
  const filed = new Int32Array(hashes.length);
  for (const [index, place] of places.entries()) {
    const at = next[place] ?? 0;
    filed[at] = frames[index] ?? 0;
    next[place] = at + 1;
  }
  return { table, starts, frames: filed };
}

export function indexHashes(landmarks: Landmarks): HashIndex {
  const { table, starts, frames } = file(landmarks);
  const hashes = table.distinct.slice(0, table.size);
  const counts = hashes.map((_, place) => (starts[place + 1] ?? 0) - (starts[place] ?? 0));
  return { hashes, counts: compact(counts), frames: compact(frames) };
}

/** A recording that is compared with many tracks. */
export class Query {
  readonly #filed: Filed;
  readonly #lastFrame: number;

  constructor(landmarks: Landmarks) {
    this.#filed = file(landmarks);
    this.#lastFrame = landmarks.frames.at(-1) ?? 0;
  }

  /** `longest` is the track's last frame, or any later one. */
  align({ hashes, counts, frames }: HashIndex, longest: number): Alignment {
    const { table, starts, frames: asked } = this.#filed;
    const shift = this.#lastFrame;
    const votes = new Uint32Array(shift + longest + 1);
    for (let place = 0, next = 0; place < hashes.length; place++) {
      const begin = next;
      next += counts[place] ?? 0;
      const found = table.find(hashes[place] ?? 0);
      if (found < 0) continue;
      const end = starts[found + 1] ?? 0;
      for (let mine = starts[found] ?? 0; mine < end; mine++) {
        const base = shift - (asked[mine] ?? 0);
        // The innermost loop runs a million times for a track, so it only counts.
        for (let stored = begin; stored < next; stored++) {
          const at = base + (frames[stored] ?? 0);
          votes[at] = (votes[at] ?? 0) + 1;
        }
      }
    }
    return mostVotes(votes, shift);
  }
}

function mostVotes(votes: Uint32Array, shift: number): Alignment {
  let best = 0;
  let offset = 0;
  for (let at = 0; at < votes.length; at++) {
    const count = votes[at] ?? 0;
    if (count <= best) continue;
    best = count;
    offset = at - shift;
  }
  return { votes: best, offset };
}
