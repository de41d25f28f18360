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
const HOPELESS = 12;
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

/** Finds what can match at a place of the two texts. */
function matcher(
  said: readonly Unit[],
  answer: readonly Unit[],
): (row: number, column: number) => readonly Match[] {
  const [saidKeys, answerKeys] = [new Set(said.map(({ key }) => key)), new Set(answer.map(({ key }) => key))];
  const isAnswered = said.map(({ key }) => answerKeys.has(key));
  const wasSaid = answer.map(({ key }) => saidKeys.has(key));
  const likeness = new Likeness();

  return (row, column) => {
    const [one, other] = [said[row], answer[column]];
    if (!one || !other) return NONE;
    if (one.key === other.key) return SAME;
    const number = one.digits && other.digits ? sameDigits(said, answer, row, column) : null;
    if (number) return [number];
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

export function alignUnits(said: readonly Unit[], answer: readonly Unit[]): Pair[] {
  const [rows, columns] = [said.length + 1, answer.length + 1];
  const reach = BAND + Math.abs(rows - columns);
  const width = 2 * reach + 1;
  const firstColumn = (row: number) => Math.round((row * columns) / rows) - reach;
  /** Each place has two cells: behind a match, and within a difference. */
  const costs = new Float32Array(2 * rows * width).fill(Infinity);
  const origins = new Int32Array(costs.length);
  const cellAt = (row: number, column: number, isApart: number) => {
    const place = column - firstColumn(row);
    return row < rows && place >= 0 && place < width ? 2 * (row * width + place) + isApart : -1;
  };
  const reachCell = (cell: number, cost: number, origin: number) => {
    if (cell < 0 || cost >= (costs[cell] ?? 0)) return;
    costs[cell] = cost;
    origins[cell] = origin;
  };

  const matchesAt = matcher(said, answer);
  costs[cellAt(0, 0, 0)] = 0;
  let least = 0;
  for (let row = 0; row < rows; row++) {
    const worthwhile = least + HOPELESS;
    least = Infinity;
    const last = Math.min(columns, firstColumn(row) + width) - 1;
    for (let column = Math.max(0, firstColumn(row)); column <= last; column++) {
      const behindMatch = cellAt(row, column, 0);
      const apart = behindMatch + 1;
      const opened = (costs[behindMatch] ?? Infinity) + COST.opened;
      if (opened < (costs[apart] ?? Infinity)) reachCell(apart, opened, behindMatch);
      const [best, skipped] = [
        Math.min(opened - COST.opened, costs[apart] ?? Infinity),
        (costs[apart] ?? 0) + COST.skipped,
      ];
      if (best > worthwhile && row < rows - 1) continue;
      least = Math.min(least, best);
      if (row < rows - 1) reachCell(cellAt(row + 1, column, 1), skipped, apart);
      if (column < columns - 1) reachCell(cellAt(row, column + 1, 1), skipped, apart);
      const from = best === costs[apart] ? apart : behindMatch;
      for (const [saidCount, answerCount, cost] of matchesAt(row, column))
        reachCell(cellAt(row + saidCount, column + answerCount, 0), best + cost, from);
    }
  }

  const pairs: Pair[] = [];
  const placeOf = (cell: number): [row: number, column: number] => {
    const row = Math.floor(cell / 2 / width);
    return [row, Math.floor(cell / 2) - row * width + firstColumn(row)];
  };
  const end = cellAt(rows - 1, columns - 1, 0);
  let cell = (costs[end] ?? 0) <= (costs[end + 1] ?? 0) ? end : end + 1;
  while (cell !== cellAt(0, 0, 0)) {
    const origin = origins[cell] ?? 0;
    if (cell % 2 === 0) {
      const [[row, column], [toRow, toColumn]] = [placeOf(origin), placeOf(cell)];
      const isSame =
        said[row]?.key === answer[column]?.key || Boolean(said[row]?.digits && answer[column]?.digits);
      pairs.push({ said: [row, toRow], answer: [column, toColumn], isSame });
    }
    cell = origin;
  }
  return pairs.reverse();
}
