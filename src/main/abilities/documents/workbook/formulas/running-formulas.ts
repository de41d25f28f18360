// Formulas that run down a list, alike in each of its rows, such as a balance or the total of a line. They go on through new rows,
// and close up where rows are taken out, as if someone had copied them down again.
import { copiedFormula } from './book.ts';
import { isFormula, type CellValue } from '../cells.ts';
import type { CellEdit } from '../edit.ts';
import { cellsIn, parseFormula } from './formula.ts';
import { movedFormulaOf, movedRange, withReferences, type LineChange } from '../moving/moved-references.ts';
import { columnNumber, filledPlaces, parseRef, toRef, type CellPosition } from '../references.ts';
import { looksLikeNumber, typedDate } from '../typed-text.ts';

/** A formula near the rows that come or go, as it is before. */
export interface FormulaNearby extends CellPosition {
  /** Without its "=". */
  formula: string;
}

const SINGLE_CELL = /^\$?([A-Z]+)(\d+)$/i;
/** Cells of its row that a formula takes with others. */
const MOST_BESIDE = 50;
/** A row of another sheet does not run along. */
const TAKES_ELSEWHERE = /!\$?[A-Z]{1,3}\d/i;

/** Of names, shifts and the like, which are no numbers. */
const COUNTS_WORDS = /\bCOUNT(?:A|IFS?)\(|&/i;

/** It is more than words. */
export const isCounted = (value: CellValue) =>
  typeof value === 'number' ||
  (typeof value === 'string' && (isFormula(value) || looksLikeNumber(value) || typedDate(value) !== null));

/** Whether a value makes its row, right below or above a list, one that adds the list up. An entry takes cells of its own row. */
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
  readonly #cells: Map<string, string>;
  readonly #own: string;

  constructor(cells: readonly FormulaNearby[], own: string) {
    this.#own = own;
    this.#cells = new Map(cells.map(({ column, row, formula }) => [toRef(column, row), formula]));
    this.columns = [...new Set(cells.map(({ column }) => column))];
  }

  formula = (column: number, row: number) => this.#cells.get(toRef(column, row)) ?? '';

  /** As it reads some rows further on. */
  copied = (column: number, row: number, to: number) =>
    copiedFormula(this.formula(column, row), toRef(column, row), toRef(column, to));

  /** Alike in the row above or below. */
  isRunning = (column: number, row: number) =>
    this.formula(column, row) !== '' &&
    [row - 1, row + 1].some((other) => this.copied(column, row, other) === this.formula(column, other));

  /** The columns in which a formula takes single cells of some row. A fixed row does not run along. */
  taken(formula: string, row: number): number[] {
    const columns: number[] = [];
    this.#withCells(formula, row, (cells, letters) => {
      columns.push(columnNumber(letters));
      return cells;
    });
    return columns;
  }

  /** The formula with cells of another row in the place of those that it takes from `old`. */
  countingFrom = (formula: string, old: number, row: number) =>
    this.#withCells(formula, old, (cells) => cells.replace(/\d+$/, String(row)));

  /** Whether a formula runs on from `other`, a row next to its own: all of its column do, or what it takes there runs itself. */
  isLink(column: number, row: number, other: number): boolean {
    const taken = this.taken(this.formula(column, row), other);
    const isChain = this.isRunning(column, row) || taken.every((each) => this.isRunning(each, other));
    return taken.length > 0 && isChain;
  }

  #withCells(formula: string, row: number, change: (cells: string, letters: string) => string): string {
    return withReferences(formula, this.#own, (sheet, cells) => {
      const [, letters = '', digits] = SINGLE_CELL.exec(cells) ?? [];
      const isTaken = sheet.toLowerCase() === this.#own.toLowerCase() && Number(digits) === row;
      return isTaken ? change(cells, letters) : cells;
    });
  }
}

/** The columns in which a formula takes cells of some row, alone or with others. */
const columnsIn = (formula: string, row: number) =>
  (cellsIn(parseFormula(formula)) ?? []).flatMap(({ sheet, range: { from, to } }) => {
    if (sheet || row < from.row || row > to.row) return [];
    const width = Math.min(to.column - from.column, MOST_BESIDE) + 1;
    return Array.from({ length: width }, (_, index) => from.column + index);
  });

/** What is written into new rows, by its place. To empty a new cell says nothing. */
const givenIn = ({ first, count }: LineChange, edits: readonly CellEdit[]) =>
  new Map(
    edits.flatMap((edit): [string, CellValue][] => {
      const { column = 0, row = 0 } = parseRef(edit.ref) ?? {};
      const isEmptied = row >= first && row < first + count && filledPlaces([edit]).length === 0;
      return isEmptied ? [] : [[toRef(column, row), edit.value]];
    }),
  );

/** What a formula takes that is fixed moves with the rows. */
function withFixedMoved(formula: string, own: string, change: LineChange): string {
  return withReferences(formula, own, (sheet, cells) => {
    if (sheet.toLowerCase() !== own.toLowerCase()) return cells;
    const corners = cells.split(':').map((corner, index, { length }) => {
      if (!/\$\d+$/.test(corner)) return corner;
      if (length === 1) return movedRange(corner, change, false);
      return movedRange(`${corner}:${corner}`, change, true)?.split(':')[index];
    });
    return corners.join(':');
  });
}

/**
 * The formulas of the new rows, by their places, as they read in the end. Each needs something to count, but for those that count
 * from row to row alone, which also go through an empty row that is put in.
 */
function copiesFor(
  rows: Rows,
  { first, count }: LineChange,
  given: ReadonlyMap<string, CellValue>,
  moved?: (formula: string) => string,
): Map<string, string> {
  const copies = new Map<string, string>();
  const running = rows.columns.flatMap((column) => {
    const row = [first, first - 1].find((each) => rows.isRunning(column, each));
    // A new first row begins what the next ones count from, and the old one goes on as these do.
    const opens =
      row === undefined &&
      rows.formula(column, first - 1) === '' &&
      rows.isRunning(column, first + 1) &&
      rows.taken(rows.formula(column, first + 1), first).length > 0;
    if (row === undefined && !opens) return [];
    const from = (at: number) => row ?? (at === first ? first : first + 1);
    const copyAt = (at: number) => {
      const formula = rows.formula(column, from(at));
      return copiedFormula(moved?.(formula) ?? formula, toRef(column, from(at)), toRef(column, at));
    };
    const formula = rows.formula(column, from(first));
    const next = [-1, 1].flatMap((way) => rows.taken(formula, from(first) + way));
    return TAKES_ELSEWHERE.test(formula) ? [] : [{ column, copyAt, opens, next }];
  });
  const isChain = (next: readonly number[]) =>
    moved !== undefined &&
    next.length > 0 &&
    next.every((each) => running.some(({ column }) => column === each));
  for (let row = first; row < first + count; row++) {
    const values = [...given].flatMap(([ref, value]) => (parseRef(ref)?.row === row ? value : []));
    if (values.some((value) => addsUp(value, row))) continue;
    const isEntry = values.some(isCounted);
    const isThere = (column: number) => given.has(toRef(column, row)) || copies.has(toRef(column, row));
    let before;
    do {
      before = copies.size;
      for (const { column, copyAt, next } of running) {
        const formula = copyAt(row);
        const taken = columnsIn(formula, row);
        const counts =
          (isEntry || COUNTS_WORDS.test(formula)) && (taken.length === 0 ? isEntry : taken.some(isThere));
        if (!isThere(column) && (counts || isChain(next))) copies.set(toRef(column, row), formula);
      }
    } while (copies.size > before);
  }
  const behind = first + count;
  for (const { column, copyAt, opens } of running)
    if (opens && copies.has(toRef(column, behind - 1))) copies.set(toRef(column, behind), copyAt(behind));
  return copies;
}

const asEdits = (formulas: Iterable<readonly [string, string]>) =>
  Array.from(formulas, ([ref, formula]) => ({ ref, value: `=${formula}` }));

/** The formulas of empty rows below a list that become its next ones, where `edits` give none. */
export const formulasBelow = (
  cells: readonly FormulaNearby[],
  own: string,
  line: LineChange,
  edits: readonly CellEdit[],
): CellEdit[] => asEdits(copiesFor(new Rows(cells, own), line, givenIn(line, edits)));

/** The formulas of new rows, where `edits` give none, and of the rows next to them, which count from them. */
export function formulasThrough(
  cells: readonly FormulaNearby[],
  own: string,
  change: LineChange,
  edits: readonly CellEdit[],
): CellEdit[] {
  const { axis, first, count, isRemoval } = change;
  if (axis === 'column' || isRemoval) return [];
  const rows = new Rows(cells, own);
  const given = givenIn(change, edits);
  const copies = copiesFor(rows, change, given, (formula) => withFixedMoved(formula, own, change));
  const moved = movedFormulaOf(own, own, change);
  const [above, behind] = [first - 1, first + count];
  const isThere = (row: number) => (column: number) =>
    copies.has(toRef(column, row)) || isCounted(given.get(toRef(column, row)) ?? null);
  for (const column of rows.columns) {
    const links = [
      { row: first, now: behind, old: above, next: behind - 1, counted: above },
      { row: above, now: above, old: first, next: first, counted: behind },
    ];
    for (const { row, now, old, next, counted } of links) {
      const ref = toRef(column, now);
      const formula = rows.formula(column, row);
      if (copies.has(ref) || given.has(ref) || !rows.isLink(column, row, old)) continue;
      if (rows.taken(formula, old).every(isThere(next)))
        copies.set(ref, rows.countingFrom(moved(formula), counted, next));
    }
  }
  return asEdits(copies);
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
    // Beyond the first number of all there is nothing to count from.
    const goesOn = rows.formula(column, other) || rows.taken(rows.formula(column, end), other).length > 0;
    if (!goesOn || !rows.isLink(column, row, gone)) return [];
    return [[toRef(column, row), rows.countingFrom(rows.formula(column, row), gone, other)] as const];
  };
  return asEdits(
    rows.columns.flatMap((column) => [
      ...closed(column, behind, last, first, above),
      ...closed(column, above, first, last, behind),
    ]),
  );
}
