// How a lower module reaches a higher one: it offers a slot, and the higher feature fills it when it registers.
// An empty slot is a true state of the program, so its reader always has something sensible to do without it.
import type { Unsubscribe } from './emitter.ts';

/** A place for one collaborator. */
export class Slot<T> {
  #value: T | undefined;

  fill(value: T): Unsubscribe {
    this.#value = value;
    return () => {
      if (this.#value === value) this.#value = undefined;
    };
  }

  get current(): T | undefined {
    return this.#value;
  }
}

/** Named places in an order that the owner fixes, whatever order they are filled in. */
export class OrderedSlots<Name extends string, T> {
  readonly #order: readonly Name[];
  readonly #values = new Map<Name, T>();

  constructor(order: readonly Name[]) {
    this.#order = order;
  }

  fill(name: Name, value: T): Unsubscribe {
    this.#values.set(name, value);
    return () => {
      if (this.#values.get(name) === value) this.#values.delete(name);
    };
  }

  get(name: Name): T | undefined {
    return this.#values.get(name);
  }

  /** The filled places, in order. */
  filled(): T[] {
    return this.#order.map((name) => this.#values.get(name)).filter((value) => value !== undefined);
  }
}
