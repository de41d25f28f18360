// Finds the most alike pair again and again while pairs are joined. Each row remembers its best partner, which makes
// a thousand joins quick.

export interface AlikePair {
  one: number;
  /** Always behind `one`, which stands for both after a join. */
  other: number;
  similarity: number;
}

const NOBODY = -1;

export class AlikePairs {
  readonly #size: number;
  readonly #similarities: Float64Array;
  readonly #isJoined: Uint8Array;
  /** For each row its best partner behind it; of equals the first. */
  readonly #partners: Int32Array;

  constructor(size: number, similarityOf: (one: number, other: number) => number) {
    this.#size = size;
    this.#similarities = new Float64Array(size * size);
    this.#isJoined = new Uint8Array(size);
    this.#partners = new Int32Array(size);
    for (let one = 0; one < size; one++)
      for (let other = one + 1; other < size; other++) this.#set(one, other, similarityOf(one, other));
    for (let row = 0; row < size; row++) this.#findPartner(row);
  }

  between(one: number, other: number): number {
    return this.#similarities[one * this.#size + other] ?? 0;
  }

  /** Of equals the first, by `one` and then by `other`. */
  mostAlike(): AlikePair | null {
    let best: AlikePair | null = null;
    for (let one = 0; one < this.#size; one++) {
      const other = this.#partners[one] ?? NOBODY;
      if (this.#isJoined[one] || other === NOBODY) continue;
      const similarity = this.between(one, other);
      if (!best || similarity > best.similarity) best = { one, other, similarity };
    }
    return best;
  }

  /** `similarityTo` says how like the joined pair each of the others is. */
  join({ one, other }: AlikePair, similarityTo: (row: number) => number): void {
    this.#isJoined[other] = 1;
    for (let row = 0; row < this.#size; row++)
      if (row !== one && !this.#isJoined[row]) this.#set(one, row, similarityTo(row));
    for (let row = 0; row < other; row++) {
      if (this.#isJoined[row]) continue;
      const partner = this.#partners[row];
      if (row === one || partner === one || partner === other) this.#findPartner(row);
      else if (row < one) this.#consider(row, one);
    }
  }

  #set(one: number, other: number, similarity: number): void {
    this.#similarities[one * this.#size + other] = similarity;
    this.#similarities[other * this.#size + one] = similarity;
  }

  #findPartner(row: number): void {
    this.#partners[row] = NOBODY;
    for (let other = row + 1; other < this.#size; other++)
      if (!this.#isJoined[other]) this.#consider(row, other);
  }

  #consider(row: number, candidate: number): void {
    const partner = this.#partners[row] ?? NOBODY;
    const lead = partner === NOBODY ? 1 : this.between(row, candidate) - this.between(row, partner);
    if (lead > 0 || (lead === 0 && candidate < partner)) this.#partners[row] = candidate;
  }
}
