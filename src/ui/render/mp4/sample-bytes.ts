// Reads the samples of a track in few, large pieces: those that follow the wanted one come along.
import type { ByteReader } from './read-box.ts';

const MOST_SAMPLES = 120;
const MOST_BYTES = 4 * 1024 * 1024;

export interface SamplePlace {
  offset: number;
  size: number;
}

export class RangeCache {
  readonly #read: ByteReader;
  #start = 0;
  #bytes = new Uint8Array();

  constructor(read: ByteReader) {
    this.#read = read;
  }

  /** The bytes of sample `index`, as a view into what was read last. */
  async get(samples: readonly SamplePlace[], index: number): Promise<Uint8Array<ArrayBuffer>> {
    const wanted = samples[index];
    if (!wanted) throw new RangeError(`there is no sample ${index}`);
    if (!this.#holds(wanted)) {
      this.#bytes = await this.#read(wanted.offset, this.#endAfter(samples, index) - wanted.offset);
      this.#start = wanted.offset;
    }
    const from = wanted.offset - this.#start;
    return this.#bytes.subarray(from, from + wanted.size);
  }

  #holds({ offset, size }: SamplePlace): boolean {
    return offset >= this.#start && offset + size <= this.#start + this.#bytes.length;
  }

  #endAfter(samples: readonly SamplePlace[], index: number): number {
    const { offset: start = 0, size = 0 } = samples[index] ?? {};
    let end = start + size;
    for (const next of samples.slice(index + 1, index + MOST_SAMPLES)) {
      const nextEnd = next.offset + next.size;
      if (next.offset < start || nextEnd > start + MOST_BYTES) break;
      end = Math.max(end, nextEnd);
    }
    return end;
  }
}
