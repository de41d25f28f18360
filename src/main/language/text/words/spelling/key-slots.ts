// Numbers 32-bit hashes in the order that they are first seen. A `Map` would box most of them, one object each.
import { firstCell, nextCell } from '../hash-cells.ts';

export const NO_SLOT = -1;

/** At most half of its cells are taken, so that a search is short. */
export class KeySlots {
  #keys: Int32Array;
  /** One more than the slot, so that a new table need not be filled. */
  #slots: Int32Array;
  #size = 0;

  /** More keys than expected are taken too, after a pause in which the table grows. */
  constructor(expected: number) {
    const cells = 2 ** Math.ceil(Math.log2(expected * 2));
    this.#keys = new Int32Array(cells);
    this.#slots = new Int32Array(cells);
  }

  get size(): number {
    return this.#size;
  }

  get(key: number): number {
    return (this.#slots[this.#cellFor(key)] ?? 0) - 1;
  }

  /** The key's slot: the next one, when it had none. */
  take(key: number): number {
    const known = this.get(key);
    if (known !== NO_SLOT) return known;
    if (this.#size * 2 >= this.#slots.length) this.#grow();
    this.#put(key, this.#size);
    return this.#size++;
  }

  #put(key: number, slot: number): void {
    const cell = this.#cellFor(key);
    this.#keys[cell] = key;
    this.#slots[cell] = slot + 1;
  }

  #cellFor(key: number): number {
    let cell = firstCell(key, this.#slots);
    while (this.#slots[cell] && this.#keys[cell] !== key) cell = nextCell(cell, this.#slots);
    return cell;
  }

  #grow(): void {
    const [keys, slots] = [this.#keys, this.#slots];
    this.#keys = new Int32Array(keys.length * 2);
    this.#slots = new Int32Array(slots.length * 2);
    for (let cell = 0; cell < slots.length; cell++) {
      const slot = (slots[cell] ?? 0) - 1;
      if (slot !== NO_SLOT) this.#put(keys[cell] ?? 0, slot);
    }
  }
}
