// Cell references such as "B7" and "$A$1", and ranges of them.

const REFERENCE = /^\$?([A-Z]{1,3})\$?(\d{1,7})$/i;
const LETTERS = 26;
const BEFORE_A = 64;
export const MAX_COLUMN = 16_384;
export const MAX_ROW = 1_048_576;

/** As a formula writes the name of a sheet before its cells. */
export const inSheet = (name: string) => `'${name.replaceAll("'", "''")}'!`;

/** Both count from 1. */
export interface CellPosition {
  column: number;
  row: number;
}

export interface CellRange {
  from: CellPosition;
  to: CellPosition;
}

/** The places of what is written, without those that are emptied. */
export const filledPlaces = <Value>(edits: readonly { ref: string; value: Value }[]) =>
  edits.flatMap(({ ref, value }) => {
    const place = value === null || value === '' ? null : parseRef(ref);
    return place ? [{ ...place, value }] : [];
  });

/** "A" is 1, and "AA" is 27. */
export function columnNumber(letters: string): number {
  return Array.from(letters.toUpperCase()).reduce(
    (total, letter) => total * LETTERS + letter.charCodeAt(0) - BEFORE_A,
    0,
  );
}

export function parseRef(text: string): CellPosition | null {
  const [, letters = '', digits = ''] = REFERENCE.exec(text.trim()) ?? [];
  const column = columnNumber(letters);
  const row = Number(digits);
  return column > 0 && row > 0 && column <= MAX_COLUMN && row <= MAX_ROW ? { column, row } : null;
}

export function columnLetters(column: number): string {
  let letters = '';
  for (let left = column; left > 0; left = Math.floor((left - 1) / LETTERS))
    letters = String.fromCharCode(BEFORE_A + 1 + ((left - 1) % LETTERS)) + letters;
  return letters;
}

export function toRef(column: number, row: number): string {
  return `${columnLetters(column)}${row}`;
}

/** One cell, or two corners in either order. */
export function parseRange(text: string): CellRange | null {
  const [first = '', second = first] = text.split(':');
  const [one, other] = [parseRef(first), parseRef(second)];
  if (!one || !other) return null;
  return {
    from: { column: Math.min(one.column, other.column), row: Math.min(one.row, other.row) },
    to: { column: Math.max(one.column, other.column), row: Math.max(one.row, other.row) },
  };
}

export const overlap = (one: CellRange, other: CellRange) =>
  one.from.row <= other.to.row &&
  one.to.row >= other.from.row &&
  one.from.column <= other.to.column &&
  one.to.column >= other.from.column;

export const contains = ({ from, to }: CellRange, { column, row }: CellPosition) =>
  column >= from.column && column <= to.column && row >= from.row && row <= to.row;

export const sizeOf = ({ from, to }: CellRange) => (to.column - from.column + 1) * (to.row - from.row + 1);

/** The cells of a range, row by row. */
export function* placesIn({ from, to }: CellRange): Generator<CellPosition> {
  for (let { row } = from; row <= to.row; row++)
    for (let { column } = from; column <= to.column; column++) yield { column, row };
}

/** Cells from the top, as few ranges as they make: "B3:B5". */
export function rangesOf(cells: readonly CellPosition[]): string[] {
  const open: CellRange[] = [];
  const runs: CellRange[] = [];
  for (const cell of cells) {
    const last = runs.at(-1);
    if (last?.to.row === cell.row && last.to.column === cell.column - 1) last.to = cell;
    else runs.push({ from: cell, to: cell });
  }
  for (const run of runs) {
    const above = open.find(
      ({ from, to }) =>
        to.row === run.from.row - 1 && from.column === run.from.column && to.column === run.to.column,
    );
    if (above) above.to = run.to;
    else open.push(run);
  }
  return open.map(({ from, to }) =>
    [...new Set([toRef(from.column, from.row), toRef(to.column, to.row)])].join(':'),
  );
}
