// Tells words that were said twice by accident from those that were said twice on purpose.
import { isStutter } from '../../../../language/text/tidy/repeats.ts';
import { fillersAt } from './fillers.ts';
import type { Unit } from './units.ts';

const LONGEST_REPEAT = 20;

export class Repeats {
  readonly #said: readonly Unit[];
  /** Whether the answer has the word. */
  readonly #isKept: readonly boolean[];
  /** The indices of the words that fill no pause. A word that was said twice stands beside its copy there. */
  readonly meant: readonly number[];
  readonly #places: ReadonlyMap<number, number>;

  constructor(said: readonly Unit[], isKept: readonly boolean[]) {
    this.#said = said;
    this.#isKept = isKept;
    const meant: number[] = [];
    for (let at = 0; at < said.length;) {
      const fillers = fillersAt(said, at);
      if (fillers === 0) meant.push(at);
      at += fillers || 1;
    }
    this.meant = meant;
    this.#places = new Map(meant.map((at, place) => [at, place]));
  }

  #keyAt(place: number): string | undefined {
    return this.#said[this.meant[place] ?? -1]?.key;
  }

  /**
   * Whether a word that the answer left out, among `count` that went together, has its copy beside them: "I went to the,
   * I went to the bank", but not "right, left, then right again".
   */
  isCopied(at: number, count: number): boolean {
    const unit = this.#said[at];
    const place = this.#places.get(at);
    if (!unit || place === undefined || count > LONGEST_REPEAT || (unit.digits && count === 1)) return false;
    const farthest = count === 1 ? 1 : count + 1;
    for (let other = place - farthest; other <= place + farthest; other++) {
      const copy = this.meant[other] ?? -1;
      if (other === place || this.#keyAt(other) !== unit.key || !this.#isKept[copy]) continue;
      const isBeside = Math.abs(other - place) === 1;
      const sharesNeighbour =
        this.#keyAt(other + 1) === this.#keyAt(place + 1) ||
        this.#keyAt(other - 1) === this.#keyAt(place - 1);
      // "Not sick and not tired" says two things.
      if (unit.negates ? isBeside || sharesNeighbour : !isBeside || this.#isStutter(unit, at, copy))
        return true;
    }
    return false;
  }

  #isStutter(unit: Unit, at: number, copy: number): boolean {
    const hesitated = Math.abs(copy - at) > 1;
    return hesitated || (!unit.isName && isStutter(unit.key));
  }
}
