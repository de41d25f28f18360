// The lists of a new sheet, and which row names the columns of each. Usually there is one that begins in the first row, but a
// title may stand above it, or a few values of their own, such as a loan's amount and its rate.
import { wholeText } from '../../../../shared/text/phrases.ts';
import { isFormula, type CellValue } from './cells.ts';
import { measureOf } from './number-formats.ts';
import type { Grid } from './read.ts';
import { typedValue } from './typed-text.ts';

const TOTAL = wholeText(
  'totals?|grand totals?|sub-?totals?|sum|average|mean',
  '(?:gesamt|zwischen)?summe|gesamt(?:betrag)?|insgesamt|durchschnitt',
  '(?:ال)?[إا]جمال[يى]|المجموع|المتوسط',
);

/** Whether its other cells already say what the rows above it come to. */
export function isTotalRow(row: readonly (CellValue | undefined)[]): boolean {
  const label = row.map((cell) => String(cell ?? '').trim()).find(Boolean) ?? '';
  return TOTAL.test(label.replace(/\s*:$/, ''));
}

/** A year or a class is a number too, and names a column. Beside a single word only a year does: "Months" and "36" are a value. */
const YEARS = { first: 1900, last: 2100 };

const isFilled = (value: CellValue | undefined) => value !== undefined && value !== null && value !== '';
const isWords = (value: CellValue | undefined) =>
  !isFilled(value) || (typeof value === 'string' && !isFormula(value) && !typedValue(value));

function isAmount(value: CellValue | undefined, _: number, { length }: readonly unknown[]): boolean {
  if (typeof value === 'number')
    return !Number.isInteger(value) || Math.abs(value) > YEARS.last || (length === 2 && value < YEARS.first);
  if (typeof value !== 'string') return false;
  return isFormula(value) || ['money', 'share'].includes(measureOf(typedValue(value)?.look ?? ''));
}

const filledIn = (cells: readonly CellValue[] | undefined) =>
  (cells ?? []).flatMap((value, column) => (isFilled(value) ? column : []));

const firstOfSeveral = (rows: Grid) => rows.findIndex((cells) => filledIn(cells).length > 1);

/**
 * Whether a row names the columns of a list that begins behind a gap, or right under the sheet's title or a sum. Only the first
 * list may be of words alone: further down, they could be one more group of its rows.
 */
function namesColumns(rows: Grid, row: number): boolean {
  const cells = rows[row] ?? [];
  const filled = filledIn(cells);
  const above = filledIn(rows[row - 1]).length;
  const isUnderOther = (row === 1 && above === 1) || rows[row - 1]?.some((value) => isFormula(value ?? null));
  return (
    (above === 0 || (isUnderOther === true && filled.length > 2)) &&
    filled.length > 1 &&
    cells.every(isWords) &&
    (filled.some((column) => !isWords(rows[row + 1]?.[column])) ||
      (filled.length > 2 && filledIn(rows[row + 1]).length > 1 && firstOfSeveral(rows) === row))
  );
}

function endOf(rows: Grid, header: number): number {
  const end = rows.findIndex((cells, row) => row > header && !cells.some(isFilled));
  return end < 0 ? rows.length : end;
}

/** How many cells the list below a row has. */
const sizeOf = (rows: Grid, header: number) => filledIn(rows[header]).length * (endOf(rows, header) - header);

/** Of several lists the largest has it. -1 where no row does. */
export function headerOf(rows: Grid): number {
  if (rows.length < 2) return -1;
  const named = rows.flatMap((_, row) => (row > 0 && namesColumns(rows, row) ? row : []));
  const begins = firstOfSeveral(rows);
  // A title stands alone. Below it a list may be of words only.
  const isTitle = begins > 0 && filledIn(rows[0]).length === 1;
  const first = isTitle ? (named.length === 0 ? begins : -1) : 0;
  const isFirst = first >= 0 && (isTitle ? rows[first]?.every(isWords) : !rows[first]?.some(isAmount));
  const [header = -1] = [...(isFirst ? [first] : []), ...named].toSorted(
    (one, other) => sizeOf(rows, other) - sizeOf(rows, one),
  );
  return header;
}

export interface SheetList {
  /** The row that names its columns, or -1. */
  header: number;
  /** Its rows, with what stands above the first list or below each. */
  from: number;
  to: number;
}

/** A name and its value, such as "Customer" and "Acme", look like the headings of two columns. */
const isListAbove = (rows: Grid, row: number) =>
  !isFilled(rows[row]?.[0]) ||
  filledIn(rows[row]).length > 2 ||
  rows.slice(row, endOf(rows, row)).some(isTotalRow);

export function listsIn(rows: Grid): SheetList[] {
  const main = headerOf(rows);
  const headers = rows.flatMap((_, row) =>
    row === main || (namesColumns(rows, row) && (row > main || isListAbove(rows, row))) ? row : [],
  );
  if (headers.length === 0) return [{ header: -1, from: 0, to: rows.length }];
  return headers.map((header, index) => ({
    header,
    from: index === 0 ? 0 : header,
    to: headers[index + 1] ?? rows.length,
  }));
}
