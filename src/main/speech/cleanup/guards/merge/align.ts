// Finds the words of an answer that stand for those that were said, by the cheapest way through both texts.
import { Likeness } from './alike.ts';
import type { Unit } from './units.ts';

/** Words of both texts that stand for each other, each from one index up to another. */
export interface Pair {
  said: readonly [from: number, to: number];
  answer: readonly [from: number, to: number];
  /** They differ in marks and capitals at most, or say the same number. */
  isSame: boolean;
}

/** How far the two texts may run apart, beyond what their lengths differ by. */
const BAND = 20;
/** Opening a difference costs, so that differences stay together and no "the" stands alone between two. */
const COST = { opened: 1, skipped: 1, alike: 0.6, joined: 0.7 };
/** A way that costs this much more than the best so far never becomes the best. */
const HOPELESS = 8;
const MOST_JOINED = 3;
const MOST_NUMBERS = 12;

/** How many words of each text stand for each other, and what that costs. */
type Match = readonly [said: number, answer: number, cost: number];

const NONE: readonly Match[] = [];
const SAME: readonly Match[] = [[1, 1, 0]];

/** "Zero one two" and "012", "ten fifteen" and "10:15": as many numbers as have the same digits together. */
function sameDigits(
  said: readonly Unit[],
  answer: readonly Unit[],
  row: number,
  column: number,
): Match | null {
  let [left, right] = [said[row]?.digits ?? '', answer[column]?.digits ?? ''];
  // "Twelve ninety nine" and "$12.99", but not "twenty five" and "2.5"
  const [, whole, part = ''] = /^(\d+)\.(\d\d?)$/.exec(right) ?? [];
  if (whole && left === whole && said[row + 1]?.digits === part.padEnd(2, '0')) return [2, 1, 0];
  let [saidCount, answerCount] = [1, 1];
  while (left !== right && left && right && saidCount < MOST_NUMBERS && answerCount < MOST_NUMBERS) {
    const isShorter = left.length < right.length;
    const more = isShorter ? said[row + saidCount++] : answer[column + answerCount++];
    if (!more?.digits) return null;
    if (isShorter) left += more.digits;
    else right += more.digits;
  }
  return left && left === right ? [saidCount, answerCount, 0] : null;
}

/** "A b 7 9" and "AB79": letters and digits that were read out one by one. */
function spelledOut(said: readonly Unit[], { key, digits }: Unit, row: number): Match | null {
  let [read, count] = ['', 0];
  while (read.length < key.length) {
    const next = said[row + count++];
    if (!next || (!next.digits && next.letters.length !== 1)) return null;
    read += next.digits || next.letters;
  }
  return count > 1 && !digits && read === key ? [count, 1, 0] : null;
}

/** Finds what can match at a place of the two texts. */
function matcher(
  said: readonly Unit[],
  answer: readonly Unit[],
  isTyped: boolean,
): (row: number, column: number) => readonly Match[] {
  const [saidKeys, answerKeys] = [new Set(said.map(({ key }) => key)), new Set(answer.map(({ key }) => key))];
  const isAnswered = said.map(({ key }) => answerKeys.has(key));
  const wasSaid = answer.map(({ key }) => saidKeys.has(key));
  const likeness = new Likeness(isTyped);

  return (row, column) => {
    const [one, other] = [said[row], answer[column]];
    if (!one || !other) return NONE;
    if (one.key === other.key) return SAME;
    const number = one.digits && other.digits ? sameDigits(said, answer, row, column) : null;
    const same = number ?? spelledOut(said, other, row);
    if (same) return [same];
    // What stands in both texts has its partner elsewhere.
    if (isAnswered[row] && wasSaid[column]) return NONE;
    const matches: Match[] = likeness.isAlike(one, other) ? [[1, 1, COST.alike]] : [];
    for (let count = 2; count <= MOST_JOINED; count++) {
      if (!wasSaid[column] && likeness.areOneWord(said.slice(row, row + count), other))
        matches.push([count, 1, COST.joined]);
      if (!isAnswered[row] && likeness.areOneWord(answer.slice(column, column + count), one))
        matches.push([1, count, COST.joined]);
    }
    return matches;
  };
}

/** The cheapest cost of each place of the two texts within the band, and where it was reached from. */
class Costs {
  readonly rows: number;
  readonly columns: number;
  readonly #reach: number;
  readonly #width: number;
  /** Each place has two cells: behind a match, and within a difference. */
  readonly costs: Float32Array;
  readonly origins: Int32Array;

  constructor(saidCount: number, answerCount: number) {
    this.rows = saidCount + 1;
    this.columns = answerCount + 1;
    this.#reach = BAND + Math.abs(saidCount - answerCount);
    this.#width = 2 * this.#reach + 1;
    this.costs = new Float32Array(2 * this.rows * this.#width).fill(Infinity);
    this.origins = new Int32Array(this.costs.length);
  }

  #firstColumn(row: number): number {
    return Math.round((row * this.columns) / this.rows) - this.#reach;
  }

  /** The columns of a row that lie in the band. */
  band(row: number): [from: number, to: number] {
    const first = this.#firstColumn(row);
    return [Math.max(0, first), Math.min(this.columns, first + this.#width)];
  }

  /** Of a place behind a match. That within a difference is the next. */
  cellAt(row: number, column: number): number {
    return 2 * (row * this.#width + column - this.#firstColumn(row));
  }

  placeOf(cell: number): [row: number, column: number] {
    const place = Math.floor(cell / 2);
    const row = Math.floor(place / this.#width);
    return [row, place - row * this.#width + this.#firstColumn(row)];
  }

  reach(row: number, column: number, isApart: boolean, cost: number, origin: number): void {
    const [from, to] = row < this.rows ? this.band(row) : [0, 0];
    if (column < from || column >= to) return;
    const cell = this.cellAt(row, column) + Number(isApart);
    if (cost >= (this.costs[cell] ?? 0)) return;
    this.costs[cell] = cost;
    this.origins[cell] = origin;
  }
}

function findCosts(said: readonly Unit[], answer: readonly Unit[], isTyped: boolean): Costs {
  const table = new Costs(said.length, answer.length);
  const { rows, columns, costs } = table;
  const matchesAt = matcher(said, answer, isTyped);
  costs[table.cellAt(0, 0)] = 0;
  let least = 0;
  for (let row = 0; row < rows; row++) {
    const worthwhile = row < rows - 1 ? least + HOPELESS : Infinity;
    least = Infinity;
    const [from, to] = table.band(row);
    let cell = table.cellAt(row, from);
    for (let column = from; column < to; column++, cell += 2) {
      const matched = costs[cell] ?? Infinity;
      const apart = Math.min(matched + COST.opened, costs[cell + 1] ?? Infinity);
      if (Math.min(matched, apart) > worthwhile || apart === Infinity) continue;
      least = Math.min(least, matched, apart);
      const origin = apart < (costs[cell + 1] ?? Infinity) ? cell : cell + 1;
      if (row < rows - 1) table.reach(row + 1, column, true, apart + COST.skipped, origin);
      if (column < columns - 1) table.reach(row, column + 1, true, apart + COST.skipped, origin);
      const [best, bestOrigin] = matched <= apart ? [matched, cell] : [apart, origin];
      for (const [saidCount, answerCount, cost] of matchesAt(row, column))
        table.reach(row + saidCount, column + answerCount, false, best + cost, bestOrigin);
    }
  }
  return table;
}

export function alignUnits(said: readonly Unit[], answer: readonly Unit[], isTyped: boolean): Pair[] {
  const table = findCosts(said, answer, isTyped);
  const pairs: Pair[] = [];
  const end = table.cellAt(said.length, answer.length);
  const start = table.cellAt(0, 0);
  let cell = (table.costs[end] ?? 0) <= (table.costs[end + 1] ?? 0) ? end : end + 1;
  while (cell !== start) {
    const origin = table.origins[cell] ?? start;
    if (cell % 2 === 0) {
      const [[row, column], [toRow, toColumn]] = [table.placeOf(origin), table.placeOf(cell)];
      const [one, other] = [said[row], answer[column]];
      const isSame = one?.key === other?.key || Boolean(one?.digits && other?.digits);
      pairs.push({ said: [row, toRow], answer: [column, toColumn], isSame });
    }
    cell = origin;
  }
  return pairs.toReversed();
}
