// A large table that is built once: in slices between other work when there is time, or on the spot when it is
// needed now. Either way carries on from where the other has got to.
import { nextTurn, pacer } from '../../../core/process/pacer.ts';

/** Builds a `T`, yielding many times a millisecond: how much of it fits into a turn is up to the machine. */
export type Slices<T> = Generator<void, T, void>;

export class SlicedLoad<T> {
  readonly #build: () => Slices<T>;
  #slices: Slices<T> | undefined;
  #built: { value: T } | undefined;

  constructor(build: () => Slices<T>) {
    this.#build = build;
  }

  /** The table when it is complete; starts nothing. */
  get current(): T | undefined {
    return this.#built?.value;
  }

  now(): T {
    while (!this.#built) this.#step();
    return this.#built.value;
  }

  /** Even the first slice waits its turn, so that start-up can begin a load and go on. */
  async inSlices(): Promise<T> {
    if (!this.#built) await nextTurn();
    const pace = pacer();
    while (!this.#built) {
      this.#step();
      await pace();
    }
    return this.#built.value;
  }

  /** A build that throws is dropped, so that the next call starts afresh. */
  #step(): void {
    const slices = this.#slices ?? this.#build();
    this.#slices = undefined;
    const step = slices.next();
    if (step.done) this.#built = { value: step.value };
    else this.#slices = slices;
  }
}

const BYTES_PER_SLICE = 1 << 14;

/** An array of zeros. The first touch of megabytes of new memory at once would hold the event loop. */
export function* zeros(length: number): Slices<Int32Array> {
  const memory = Buffer.allocUnsafeSlow(length * Int32Array.BYTES_PER_ELEMENT);
  for (let at = 0; at < memory.length; at += BYTES_PER_SLICE) {
    memory.subarray(at, at + BYTES_PER_SLICE).fill(0);
    yield;
  }
  return new Int32Array(memory.buffer, memory.byteOffset, length);
}

const LINES_PER_SLICE = 500;

/** Hands every non-empty line of a text to `take`. */
export function* eachLine(text: string, take: (line: string) => void): Slices<void> {
  for (let start = 0, count = 1; start < text.length; count++) {
    const lineFeed = text.indexOf('\n', start);
    const end = lineFeed < 0 ? text.length : lineFeed;
    if (end > start) take(text.slice(start, end));
    start = end + 1;
    if (count % LINES_PER_SLICE === 0) yield;
  }
}
