// Which formulas of a workbook can change when some of its cells do.
import { cellsIn, type cellsNamed, type CellsTaken, type Formula } from './formula.ts';
import { contains, MAX_COLUMN, placesIn, sizeOf, type CellPosition, type CellRange } from '../references.ts';

/** A place in a workbook. Its sheets count from 0. */
export interface BookPosition extends CellPosition {
  sheet: number;
}

export interface PlacedFormula extends BookPosition {
  ref: string;
  /** Without its "=". */
  text: string;
  formula: Formula;
  /** What it fills, where that is more than its own cell. */
  fills?: CellRange;
}

/** In a usual sheet, formulas come after what they take, and one round finds them all. */
const MAX_ROUNDS = 200;
const MAX_FILLED = 10_000;

/** Some cells of a workbook. */
export class CellSet {
  readonly #sheets = new Map<number, Set<number>>();

  add({ sheet, column, row }: BookPosition): void {
    const cells = this.#sheets.get(sheet) ?? new Set();
    this.#sheets.set(sheet, cells.add(row * MAX_COLUMN + column - 1));
  }

  has({ sheet, column, row }: BookPosition): boolean {
    return this.#sheets.get(sheet)?.has(row * MAX_COLUMN + column - 1) ?? false;
  }

  get isEmpty(): boolean {
    return this.#sheets.size === 0;
  }

  hasAnyIn(sheet: number, range: CellRange): boolean {
    const cells = this.#sheets.get(sheet);
    if (!cells) return false;
    if (sizeOf(range) > cells.size)
      return cells
        .values()
        .some((cell) =>
          contains(range, { column: (cell % MAX_COLUMN) + 1, row: Math.floor(cell / MAX_COLUMN) }),
        );
    return placesIn(range).some(({ column, row }) => cells.has(row * MAX_COLUMN + column - 1));
  }
}

export function cellsOf(places: Iterable<BookPosition>): CellSet {
  const cells = new CellSet();
  for (const place of places) cells.add(place);
  return cells;
}

/** The numbers of the sheets whose cells are taken; null when there is no such sheet. */
export function sheetsTaken(
  { sheet, lastSheet }: CellsTaken,
  own: number,
  names: readonly string[],
): number[] | null {
  if (!sheet) return [own];
  const numberOf = (name: string) => names.findIndex((each) => each.toLowerCase() === name.toLowerCase());
  const first = numberOf(sheet);
  const last = lastSheet ? numberOf(lastSheet) : first;
  return first < 0 || last < first
    ? null
    : Array.from({ length: last - first + 1 }, (_, index) => first + index);
}

/** Adds to the cells those of all formulas that take one of them, or may do so. `names` are those of the sheets. */
export function spread(
  cells: CellSet,
  formulas: readonly PlacedFormula[],
  names: readonly string[],
  cellsOf: typeof cellsNamed = cellsIn,
): CellSet {
  if (cells.isEmpty) return cells;
  const open = formulas.map((formula) => ({
    ...formula,
    taken: cellsOf(formula.formula)?.map((taken) => ({
      range: taken.range,
      sheets: sheetsTaken(taken, formula.sheet, names),
    })),
  }));
  for (let round = 1, isGrowing = true; isGrowing; round++) {
    isGrowing = false;
    for (const formula of open) {
      if (cells.has(formula)) continue;
      const isReached =
        round > MAX_ROUNDS ||
        !formula.taken ||
        formula.taken.some(
          ({ range, sheets }) => !sheets || sheets.some((sheet) => cells.hasAnyIn(sheet, range)),
        );
      if (!isReached) continue;
      isGrowing = true;
      cells.add(formula);
      const { fills, sheet } = formula;
      if (!fills || sizeOf(fills) > MAX_FILLED) continue;
      for (const place of placesIn(fills)) cells.add({ sheet, ...place });
    }
  }
  return cells;
}
