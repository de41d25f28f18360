// A set of words that stays inside the text that lists them. As strings in a `Set`, the English list takes five times
// the memory, and its loading is all work for the garbage collector.
import { fnv1a } from '../../../../shared/text/hash.ts';
import type { Slices } from './sliced-load.ts';
import { firstCell, nextCell } from './hash-cells.ts';

const WORDS_PER_SLICE = 5000;
const FREE = -1;
/** Leaves a table at most two thirds full. */
const CELLS_PER_WORD = 1.5;

/** A last line without an end does not count. */
export function countLines(text: string): number {
  let count = 0;
  for (let at = text.indexOf('\n'); at >= 0; at = text.indexOf('\n', at + 1)) count++;
  return count;
}

/** A word is known by its offset: where its line begins. */
export class WordList {
  readonly #text: string;
  /** The offsets, each at or after the cell of its word's hash. */
  readonly #table: Int32Array;
  #size = 0;

  /** One word a line. */
  static *from(lines: string): Slices<WordList> {
    const text = `${lines}\n`.replaceAll('\r', '');
    yield;
    const list = new WordList(text);
    yield;
    for (let offset = 0, count = 1; offset < list.#text.length; count++) {
      const word = list.wordAt(offset);
      if (word) list.#add(word, offset);
      offset += word.length + 1;
      if (count % WORDS_PER_SLICE === 0) yield;
    }
    return list;
  }

  private constructor(text: string) {
    this.#text = text;
    this.#table = new Int32Array(2 ** Math.ceil(Math.log2(countLines(text) * CELLS_PER_WORD))).fill(FREE);
  }

  get size(): number {
    return this.#size;
  }

  has(word: string): boolean {
    return this.#table[this.#cellFor(word)] !== FREE;
  }

  /** Of every word, in the list's order. Found one by one, so that a caller can work in slices. */
  *offsets(): Generator<number> {
    for (let offset = 0; offset < this.#text.length;) {
      const word = this.wordAt(offset);
      if (this.#table[this.#cellFor(word)] === offset) yield offset;
      offset += word.length + 1;
    }
  }

  wordAt(offset: number): string {
    return this.#text.slice(offset, this.#text.indexOf('\n', offset));
  }

  #add(word: string, offset: number): void {
    const cell = this.#cellFor(word);
    if (this.#table[cell] !== FREE) return;
    this.#table[cell] = offset;
    this.#size++;
  }

  /** The cell that holds the word, or else the free one that would. */
  #cellFor(word: string): number {
    for (let cell = firstCell(fnv1a(word), this.#table); ; cell = nextCell(cell, this.#table)) {
      const offset = this.#table[cell] ?? FREE;
      if (offset === FREE || this.wordAt(offset) === word) return cell;
    }
  }
}
