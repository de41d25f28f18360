// A set of words that stays inside the bytes of the text that lists them. As strings in a `Set`, the English list takes
// five times the memory, and its loading is all work for the garbage collector.
import { EMPTY_HASH, extendHash, fnv1a } from '../../../../shared/text/hash.ts';
import { firstCell, nextCell } from './hash-cells.ts';
import { zeros, type Slices } from './sliced-load.ts';

const WORDS_PER_SLICE = 500;
const BYTES_PER_SLICE = 1 << 16;
const LINE_FEED = 10;
/** A line feed, and on Windows the carriage return before it. */
const LAST_BREAK = 13;
/** Leaves a table at most two thirds full. */
const CELLS_PER_WORD = 1.5;

function* countLines(text: Buffer): Slices<number> {
  let count = 1;
  for (let at = 0; at < text.length; at++) {
    if (text[at] === LINE_FEED) count++;
    if (at % BYTES_PER_SLICE === 0) yield;
  }
  return count;
}

/** A word is known by its offset: where its line begins. */
export class WordList {
  readonly #text: Buffer;
  /** One more than the offset of each word, in or after the cell of its hash. */
  readonly #table: Int32Array;
  #size = 0;

  /** One word a line, each once, in plain letters. */
  static *from(text: Buffer): Slices<WordList> {
    const mostWords = yield* countLines(text);
    const table = yield* zeros(2 ** Math.ceil(Math.log2(mostWords * CELLS_PER_WORD)));
    const list = new WordList(text, table);
    for (const offset of list.offsets()) {
      list.#add(offset);
      if (list.#size % WORDS_PER_SLICE === 0) yield;
    }
    return list;
  }

  private constructor(text: Buffer, table: Int32Array) {
    this.#text = text;
    this.#table = table;
  }

  get size(): number {
    return this.#size;
  }

  has(word: string): boolean {
    for (let cell = firstCell(fnv1a(word), this.#table); ; cell = nextCell(cell, this.#table)) {
      const next = this.#table[cell];
      if (!next) return false;
      if (this.#isAt(next - 1, word)) return true;
    }
  }

  /** Of every word, in the list's order. Found one by one, so that a caller can work in slices. */
  *offsets(): Generator<number> {
    for (let offset = 0; offset < this.#text.length;) {
      const end = this.#endOf(offset);
      if (end > offset) yield offset;
      offset = end + 1;
    }
  }

  wordAt(offset: number): string {
    return this.#text.toString('latin1', offset, this.#endOf(offset));
  }

  #endOf(offset: number): number {
    let end = offset;
    while ((this.#text[end] ?? 0) > LAST_BREAK) end++;
    return end;
  }

  #isAt(offset: number, word: string): boolean {
    for (let at = 0; at < word.length; at++) {
      if (this.#text[offset + at] !== word.charCodeAt(at)) return false;
    }
    return this.#endOf(offset + word.length) === offset + word.length;
  }

  #add(offset: number): void {
    const end = this.#endOf(offset);
    let hash = EMPTY_HASH;
    for (let at = offset; at < end; at++) hash = extendHash(hash, this.#text[at] ?? 0);
    let cell = firstCell(hash, this.#table);
    while (this.#table[cell]) cell = nextCell(cell, this.#table);
    this.#table[cell] = offset + 1;
    this.#size++;
  }
}
