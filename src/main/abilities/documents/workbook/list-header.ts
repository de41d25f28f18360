// Which row of a new sheet names its columns. Usually it is the first, but a title may stand above it, or a few values of
// their own, such as a loan's amount and its rate.
import { isFormula, type CellValue } from './cells.ts';
import { measureOf } from './number-formats.ts';
import type { Grid } from './read.ts';
import { typedValue } from './typed-text.ts';

/** A year or a class is a number too, and names a column. */
const LARGEST_NAME = 2100;

const isFilled = (value: CellValue | undefined) => value !== undefined && value !== null && value !== '';
const isWords = (value: CellValue | undefined) =>
  !isFilled(value) || (typeof value === 'string' && !isFormula(value) && !typedValue(value));

function isAmount(value: CellValue | undefined): boolean {
  if (typeof value === 'number') return !Number.isInteger(value) || Math.abs(value) > LARGEST_NAME;
  if (typeof value !== 'string') return false;
  return isFormula(value) || ['money', 'share'].includes(measureOf(typedValue(value)?.look ?? ''));
}

/** Whether a row names the columns of a list that begins behind a gap, or right under the sheet's title. */
export function namesColumns(rows: Grid, row: number): boolean {
  const cells = rows[row] ?? [];
  const filled = cells.flatMap((value, column) => (isFilled(value) ? column : []));
  const above = (rows[row - 1] ?? []).filter(isFilled).length;
  const isFirst = above === 0 || (row === 1 && above === 1 && filled.length > 2);
  return (
    isFirst &&
    filled.length > 1 &&
    cells.every(isWords) &&
    filled.some((column) => !isWords(rows[row + 1]?.[column]))
  );
}

/** How many cells the list below a row has. */
function sizeOf(rows: Grid, header: number): number {
  const end = rows.findIndex((cells, row) => row > header && !cells.some(isFilled));
  return (rows[header] ?? []).filter(isFilled).length * ((end < 0 ? rows.length : end) - header);
}

/** Of several lists the largest has it. -1 where no row does. */
export function headerOf(rows: Grid): number {
  if (rows.length < 2) return -1;
  const first = rows[0]?.some(isAmount) ? [] : [0];
  const others = rows.flatMap((_, row) => (row > 0 && namesColumns(rows, row) ? row : []));
  const [header = -1] = [...first, ...others].toSorted(
    (one, other) => sizeOf(rows, other) - sizeOf(rows, one),
  );
  return header;
}
