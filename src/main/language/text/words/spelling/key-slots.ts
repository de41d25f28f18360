// Numbers 32-bit hashes in the order that they are first seen. A `Map` would box most of them, one object each.
import { firstCell, nextCell } from '../hash-cells.ts';

export const NO_SLOT = -1;
const PART_BITS = 6;
const FIRST_CELLS = 256;

export class KeySlots {
  /** Each grows by itself: a quarter of a million keys in one table would hold the event loop as it grows. */
  readonly #parts: Part[] = [];
  #size = 0;

  get size(): number {
    return this.#size;
  }

  get(key: number): number {
    return this.#partOf(key).get(key);
  }

  /** The key's slot: the next one, when it had none. */
  take(key: number): number {
    const part = this.#partOf(key);
    const known = part.get(key);
    if (known !== NO_SLOT) return known;
    part.add(key, this.#size);
    return this.#size++;
  }

  #partOf(key: number): Part {
    return (this.#parts[key >>> (32 - PART_BITS)] ??= new Part());
  }
}

class Part {
  #keys = new Int32Array(FIRST_CELLS);
  #slots = new Int32Array(FIRST_CELLS).fill(NO_SLOT);
  #size = 0;

  get(key: number): number {
    return this.#slots[this.#cellFor(key)] ?? NO_SLOT;
  }

  add(key: number, slot: number): void {
    if (this.#size * 2 >= this.#slots.length) this.#grow();
    this.#put(key, slot);
    this.#size++;
  }

  #put(key: number, slot: number): void {
    const cell = this.#cellFor(key);
    this.#keys[cell] = key;
    this.#slots[cell] = slot;
  }

  #cellFor(key: number): number {
    let cell = firstCell(key, this.#slots);
    while (this.#slots[cell] !== NO_SLOT && this.#keys[cell] !== key) cell = nextCell(cell, this.#slots);
    return cell;
  }

  #grow(): void {
    const [keys, slots] = [this.#keys, this.#slots];
    this.#keys = new Int32Array(keys.length * 2);
    this.#slots = new Int32Array(slots.length * 2).fill(NO_SLOT);
    for (let cell = 0; cell < slots.length; cell++) {
      const slot = slots[cell] ?? NO_SLOT;
      if (slot !== NO_SLOT) this.#put(keys[cell] ?? 0, slot);
    }
  }
}
