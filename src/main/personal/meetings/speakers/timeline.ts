// Finds the few stretches that overlap a moment, among thousands.

export interface Stretch {
  start: number;
  end: number;
}

export class Timeline<Item extends Stretch> {
  readonly #items: readonly Item[];
  /** Places in `#items`, by start. */
  readonly #byStart: number[];
  /** The latest end up to each place of `#byStart`, so it only rises. */
  readonly #latestEnd: number[] = [];

  constructor(items: readonly Item[]) {
    this.#items = items;
    const startOf = (at: number) => items[at]?.start ?? 0;
    this.#byStart = items.map((_, at) => at).sort((one, other) => startOf(one) - startOf(other));
    let latest = -Infinity;
    for (const at of this.#byStart) {
      latest = Math.max(latest, items[at]?.end ?? latest);
      this.#latestEnd.push(latest);
    }
  }

  /** In the order that they were given. Touching is not overlapping. */
  overlapping(start: number, end: number): Item[] {
    const found: Item[] = [];
    const places: number[] = [];
    for (let place = this.#firstEndingAfter(start); place < this.#byStart.length; place++) {
      const at = this.#byStart[place] ?? 0;
      const item = this.#items[at];
      if (!item || item.start >= end) break;
      if (item.end <= start) continue;
      // Most often they were given by start, and this is the end already.
      let before = places.length;
      while (before > 0 && (places[before - 1] ?? 0) > at) before--;
      places.splice(before, 0, at);
      found.splice(before, 0, item);
    }
    return found;
  }

  #firstEndingAfter(time: number): number {
    let [low, high] = [0, this.#latestEnd.length];
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.#latestEnd[middle] ?? 0) > time) high = middle;
      else low = middle + 1;
    }
    return low;
  }
}
