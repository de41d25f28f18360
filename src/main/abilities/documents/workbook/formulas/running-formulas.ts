// Formulas that run down a list, alike in each of its rows, such as a balance or the total of a line. They go on through new rows,
// and close up where rows are taken out, as if someone had copied them down again.
import { movedFormula } from './book.ts';
import { isFormula, type CellValue } from '../cells.ts';
import type { CellEdit } from '../edit.ts';
import { cellsIn, parseFormula } from './formula.ts';
import { movedFormulaOf, movedRange, withReferences, type LineChange } from '../moving/moved-references.ts';
import { columnNumber, parseRef, toRef, type CellPosition } from '../references.ts';
import { looksLikeNumber, typedDate } from '../typed-text.ts';

/** A formula near the rows that come or go, as it is before. */
export interface FormulaNearby extends CellPosition {
  /** Without its "=". */
  formula: string;
}

const SINGLE_CELL = /^\$?([A-Z]+)(\d+)$/i;
/** Cells of its row that a formula takes with others. */
const MOST_BESIDE = 50;
/** In these a new row has nothing of its own to count. */
const TAKES_ELSEWHERE = /!\$?[A-Z]{1,3}\d/i;

/** It is more than words. */
export const isCounted = (value: CellValue) =>
  typeof value === 'number' ||
  (typeof value === 'string' && (isFormula(value) || looksLikeNumber(value) || typedDate(value) !== null));

/** Whether a value makes its row, which comes right below or above a list, one that adds the list up. An entry takes cells of its own row. */
export function addsUp(value: CellValue, row: number): boolean {
  const taken = isFormula(value) ? (cellsIn(parseFormula(value.slice(1))) ?? []) : [];
  const ranges = taken.flatMap(({ sheet, range }) => (sheet ? [] : range));
  return (
    ranges.some(({ from, to }) => from.row < to.row && (to.row === row - 1 || from.row === row + 1)) &&
    !ranges.some(({ from, to }) => from.row <= row && to.row >= row)
  );
}

/** The rows around a change, in a sheet of that name. */
class Rows {
  readonly columns: number[];
  readonly #cells: Map<string, FormulaNearby>;
  readonly #own: string;

  constructor(cells: readonly FormulaNearby[], own: string) {
    this.#own = own;
    this.#cells = new Map(cells.map((cell) => [toRef(cell.column, cell.row), cell]));
    this.columns = [...new Set(cells.flatMap(({ formula, column }) => (formula ? column : [])))];
  }

  formula = (column: number, row: number) => this.#cells.get(toRef(column, row))?.formula ?? '';

  #areAlike(column: number, row: number, other: number): boolean {
    const formula = this.formula(column, row);
    const copy = movedFormula(formula, toRef(column, row), toRef(column, other));
    return formula !== '' && copy === this.formula(column, other);
  }

  /** Alike in the row above or below. */
  isRunning = (column: number, row: number) =>
    this.#areAlike(column, row, row - 1) || this.#areAlike(column, row, row + 1);

  /**
   * Whether the list's formulas begin in that row: the next ones count from it, and are alike. A new first row then begins them,
   * and that one goes on as the next do.
   */
  isOpening = (column: number, row: number) =>
    this.formula(column, row) !== '' &&
    this.formula(column, row - 1) === '' &&
    this.isRunning(column, row + 1) &&
    this.taken(this.formula(column, row + 1), row).length > 0;

  /** The columns in which a formula takes single cells of some row. A fixed row does not run along. */
  taken(formula: string, row: number): number[] {
    const columns: number[] = [];
    this.#withCells(formula, row, (cells, letters) => {
      columns.push(columnNumber(letters));
      return cells;
    });
    return columns;
  }

  /** The columns in which a formula takes cells of some row, alone or with others. */
  counted(formula: string, row: number): number[] {
    const ranges = (cellsIn(parseFormula(formula)) ?? []).filter(({ sheet }) => !sheet);
    return ranges.flatMap(({ range: { from, to } }) => {
      if (row < from.row || row > to.row) return [];
      const width = Math.min(to.column - from.column, MOST_BESIDE) + 1;
      return Array.from({ length: width }, (_, index) => from.column + index);
    });
  }

  /** The formula with cells of another row in the place of those that it takes from `old`. */
  countingFrom = (formula: string, old: number, row: number) =>
    this.#withCells(formula, old, (cells) => cells.replace(/\d+$/, String(row)));

  #withCells(formula: string, row: number, change: (cells: string, letters: string) => string): string {
    return withReferences(formula, this.#own, (sheet, cells) => {
      const [, letters = '', digits] = SINGLE_CELL.exec(cells) ?? [];
      const isTaken = sheet.toLowerCase() === this.#own.toLowerCase() && Number(digits) === row;
      return isTaken ? change(cells, letters) : cells;
    });
  }
}

/** What is written into new rows. */
class NewRows {
  readonly rows: number[];
  /** Others are empty ones below a list, which may be for a remark. */
  readonly arePutIn: boolean;
  readonly #given: Map<string, CellValue>;

  constructor({ first, count }: LineChange, edits: readonly CellEdit[], arePutIn = true) {
    this.arePutIn = arePutIn;
    this.rows = Array.from({ length: count }, (_, index) => first + index);
    const places = edits.map(({ ref, value }) => [parseRef(ref), value] as const);
    // To empty a new cell says nothing.
    const says = (row: number, value: CellValue) =>
      (value !== null && value !== '') || !this.rows.includes(row);
    this.#given = new Map(
      places.flatMap(([place, value]) =>
        place && says(place.row, value) ? [[toRef(place.column, place.row), value]] : [],
      ),
    );
  }

  isGiven = (ref: string) => this.#given.has(ref);

  /** It holds more than words. */
  isEntry = (row: number) =>
    [...this.#given].some(([ref, value]) => parseRef(ref)?.row === row && isCounted(value));

  counts = (column: number, row: number) => isCounted(this.#given.get(toRef(column, row)) ?? null);

  /** A row that adds up those above it is no entry of their list. */
  get addUp(): boolean {
    const [first = 0] = this.rows;
    return [...this.#given].some(
      ([ref, value]) => this.rows.includes(parseRef(ref)?.row ?? 0) && addsUp(value, first),
    );
  }
}

/** A formula that new rows can go on with, as it reads in the first of them. */
interface Running {
  formula: string;
  /** What the rows behind it go on with, where that is another one. It reads as in the first, too. */
  later?: string;
  /** The columns that it takes of its own row, and of the rows next to it. */
  own: number[];
  next: number[];
}

function runningAt(rows: Rows, { first }: LineChange): Map<number, Running> {
  return new Map(
    rows.columns.flatMap((column): [number, Running][] => {
      const row = rows.isRunning(column, first) ? first : first - 1;
      if (!rows.isRunning(column, row)) {
        if (!rows.isOpening(column, first)) return [];
        const formula = rows.formula(column, first);
        const later = movedFormula(
          rows.formula(column, first + 1),
          toRef(column, first + 1),
          toRef(column, first),
        );
        return [[column, { formula, later, own: rows.counted(formula, first), next: [] }]];
      }
      const written = rows.formula(column, row);
      const formula = movedFormula(written, toRef(column, row), toRef(column, first));
      const next = [...rows.taken(written, row - 1), ...rows.taken(written, row + 1)];
      return [[column, { formula, own: rows.counted(written, row), next }]];
    }),
  );
}

/**
 * The columns whose formulas the new rows go on with. Each needs what it takes. One that counts from row to row goes on anyhow,
 * with all that it takes, and any other where its row has something to count.
 */
function goingOn(running: ReadonlyMap<number, Running>, added: NewRows): Map<number, Set<number>> {
  const going = new Set(
    [...running].flatMap(([column, { formula }]) => {
      const isOpen = added.rows.every((row) =>
        added.isGiven(toRef(column, row)) ? added.counts(column, row) : !TAKES_ELSEWHERE.test(formula),
      );
      return isOpen && !added.addUp ? column : [];
    }),
  );
  const isThere = (column: number) =>
    going.has(column) || added.rows.every((row) => added.counts(column, row));
  let left;
  do {
    left = going.size;
    for (const column of going) {
      const { own = [], next = [] } = running.get(column) ?? {};
      const needed = [...next, ...own.filter((each) => running.has(each))];
      if (!needed.every(isThere)) going.delete(column);
    }
  } while (going.size < left);
  return new Map(added.rows.map((row) => [row, withSomethingToCount(running, going, added, row)]));
}

function withSomethingToCount(
  running: ReadonlyMap<number, Running>,
  going: ReadonlySet<number>,
  added: NewRows,
  row: number,
): Set<number> {
  const found = new Set<number>();
  const isEntry = added.isEntry(row);
  let before;
  do {
    before = found.size;
    for (const column of going) {
      const { own = [], next = [] } = running.get(column) ?? {};
      const isGiven = (each: number) => isEntry && added.isGiven(toRef(each, row));
      const counts = own.some((each) => found.has(each) || isGiven(each));
      const goesOn = next.length > 0 && (added.arePutIn || found.size > 0);
      if (!found.has(column) && !goesOn && !counts) continue;
      for (const each of [column, ...own]) if (going.has(each)) found.add(each);
    }
  } while (found.size > before);
  return found;
}

/** What stays in its place as a formula is copied down moves with the rows. */
function withFixedMoved(formula: string, own: string, change: LineChange): string {
  const isFixed = (corner: string) => /\$\d+$/.test(corner);
  return withReferences(formula, own, (sheet, cells) => {
    if (sheet.toLowerCase() !== own.toLowerCase()) return cells;
    const corners = cells.split(':');
    if (corners.every(isFixed)) return movedRange(cells, change, true);
    const [start = cells] = movedRange(`${corners[0]}:${corners[0]}`, change, true)?.split(':') ?? [];
    return corners
      .map((each, index) => (isFixed(each) ? (index === 0 ? start : movedRange(each, change, false)) : each))
      .join(':');
  });
}

/** The formulas of empty rows below a list that become its next ones, where `edits` give none. */
export function formulasBelow(
  cells: readonly FormulaNearby[],
  own: string,
  line: LineChange,
  edits: readonly CellEdit[],
): CellEdit[] {
  const added = new NewRows(line, edits, false);
  const running = runningAt(new Rows(cells, own), line);
  return Array.from(goingOn(running, added)).flatMap(([row, columns]) =>
    Array.from(columns, (column) => {
      const [first, ref] = [toRef(column, line.first), toRef(column, row)];
      return { ref, value: `=${movedFormula(running.get(column)?.formula ?? '', first, ref)}` };
    }).filter(({ ref }) => !added.isGiven(ref)),
  );
}

/** The formulas of new rows, where `edits` give none, and of the rows next to them, which count from them. */
export function formulasThrough(
  cells: readonly FormulaNearby[],
  own: string,
  change: LineChange,
  edits: readonly CellEdit[],
): CellEdit[] {
  const { first, count } = change;
  if (change.axis === 'column' || change.isRemoval) return [];
  const rows = new Rows(cells, own);
  const added = new NewRows(change, edits);
  const running = runningAt(rows, change);
  const going = goingOn(running, added);
  const moved = movedFormulaOf(own, own, change);
  const copyAt = (column: number, row: number) => {
    const { formula = '', later = formula } = running.get(column) ?? {};
    const copied = withFixedMoved(row === first ? formula : later, own, change);
    return { ref: toRef(column, row), value: movedFormula(copied, toRef(column, first), toRef(column, row)) };
  };
  const copies = added.rows.flatMap((row) =>
    Array.from(going.get(row) ?? [], (column) => copyAt(column, row)),
  );
  const isThere = (row: number) => (column: number) =>
    going.get(row)?.has(column) === true || added.counts(column, row);
  const behind = first + count;
  const next = rows.columns.flatMap((column) => {
    if (running.get(column)?.later) return isThere(behind - 1)(column) ? copyAt(column, behind) : [];
    const [above, below] = [rows.formula(column, first - 1), rows.formula(column, first)];
    const taken = rows.taken(below, first - 1);
    const isLink = rows.isRunning(column, first) || taken.every((each) => rows.isRunning(each, first - 1));
    const goesOn = isLink && taken.every(isThere(behind - 1));
    // One that ends with its own row does not take in the next.
    const isSame = rows.isRunning(column, first - 1) && rows.taken(above, first).every(isThere(first));
    return [
      {
        ref: toRef(column, first - 1),
        old: moved(above),
        value: isSame ? withFixedMoved(above, own, change) : moved(above),
      },
      {
        ref: toRef(column, behind),
        old: moved(below),
        value: goesOn ? rows.countingFrom(moved(below), first - 1, behind - 1) : moved(below),
      },
    ].filter(({ old, value }) => value !== old);
  });
  return [...copies, ...next]
    .map(({ ref, value }) => ({ ref, value: `=${value}` }))
    .filter(({ ref }) => !added.isGiven(ref));
}

/** The formulas next to rows that are to go, which then count from the row on the other side of those. */
export function formulasClosed(
  cells: readonly FormulaNearby[],
  own: string,
  { axis, first, count }: LineChange,
): CellEdit[] {
  if (axis === 'column') return [];
  const rows = new Rows(cells, own);
  const [above, last, behind] = [first - 1, first + count - 1, first + count];
  const closed = (column: number, row: number, gone: number, end: number, other: number) => {
    const formula = rows.formula(column, row);
    const taken = rows.taken(formula, gone);
    const isLink = rows.isRunning(column, row) || taken.every((each) => rows.isRunning(each, gone));
    // Beyond the first number of all there is nothing to count from.
    const goesOn = rows.formula(column, other) || rows.taken(rows.formula(column, end), other).length > 0;
    if (taken.length === 0 || !isLink || !goesOn) return [];
    return [{ ref: toRef(column, row), value: `=${rows.countingFrom(formula, gone, other)}` }];
  };
  return rows.columns.flatMap((column) => [
    ...closed(column, behind, last, first, above),
    ...closed(column, above, first, last, behind),
  ]);
}
