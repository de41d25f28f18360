// How a lower module reaches a higher one: it offers a slot, and the higher feature fills it when it registers.
// An empty slot is a true state of the program, so its reader always has something sensible to do without it. Only a
// guard has to be there: what it guards is refused while it is missing.
import type { Unsubscribe } from './emitter.ts';

/** Those of every module that is loaded, for the tests that hold the program to filling them. */
export const declaredSlots: Slot<unknown>[] = [];

/** A place for one collaborator. */
export class Slot<T> {
  readonly name: string;
  #filled: { value: T } | undefined;
  #standIn: { value: T } | undefined;

  constructor(name: string) {
    this.name = name;
    declaredSlots.push(this);
  }

  /** Throws when another feature has filled it already. */
  fill(value: T): Unsubscribe {
    if (this.#filled) throw new Error(`The slot ${this.name} is filled already.`);
    const filled = { value };
    this.#filled = filled;
    return () => {
      if (this.#filled === filled) this.#filled = undefined;
    };
  }

  /** For tests: takes the place of whatever fills it, until it is undone. */
  override(value: T): Unsubscribe {
    const before = this.#standIn;
    this.#standIn = { value };
    return () => void (this.#standIn = before);
  }

  get current(): T | undefined {
    return (this.#standIn ?? this.#filled)?.value;
  }

  get isEmpty(): boolean {
    return !this.#filled;
  }

  /** For tests, each of which registers its features anew. */
  clear(): void {
    this.#filled = undefined;
    this.#standIn = undefined;
  }
}

/** A slot for a check that safety rests on. Asking for it while it is missing throws, so nothing goes ahead unchecked. */
export class Guard<T> extends Slot<T> {
  override get current(): T {
    const guard = super.current;
    if (guard === undefined) throw new Error(`Refused: the check ${this.name} is missing.`);
    return guard;
  }
}

/** Named places in an order that the owner fixes, whatever order they are filled in. */
export class OrderedSlots<Name extends string, T> {
  readonly #places: ReadonlyMap<Name, Slot<T>>;

  constructor(name: string, order: readonly Name[]) {
    this.#places = new Map(order.map((place) => [place, new Slot<T>(`${name}.${place}`)]));
  }

  fill(name: Name, value: T): Unsubscribe {
    return this.#place(name).fill(value);
  }

  /** For tests: see `Slot.override`. */
  override(name: Name, value: T): Unsubscribe {
    return this.#place(name).override(value);
  }

  get(name: Name): T | undefined {
    return this.#place(name).current;
  }

  /** The filled places, in order. */
  filled(): T[] {
    return [...this.#places.values()].map((place) => place.current).filter((value) => value !== undefined);
  }

  #place(name: Name): Slot<T> {
    const place = this.#places.get(name);
    if (!place) throw new Error(`There is no place called ${name}.`);
    return place;
  }
}
