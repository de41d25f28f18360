// The number formats that whoever makes a sheet asks for, in Excel's own words, and the cells that they are for.
import { isValidFormat, tokenize, type Token } from 'numfmt';
import { widthOfRows } from '../../../../../shared/basics/numbers.ts';
import { rangeOf } from '../formulas/formula.ts';
import { headerOf, listsIn } from '../list-header.ts';
import type { Grid } from '../read.ts';
import { parseRange, placesIn, sizeOf, type CellRange } from '../references.ts';

/** By place: a column such as "D", a cell, or a range. */
export type AskedFormats = Readonly<Record<string, string>>;

export interface AskedFormat {
  /** Both count from 0. */
  row: number;
  column: number;
  format: string;
}

/** Below the last row of a sheet, more than that are not made ready. */
const MOST_ROWS_BELOW = 1000;
const COLUMNS = /^\$?[A-Z]{1,3}(?::\$?[A-Z]{1,3})?$/i;
const SIGN = /^\[\$([^\]-]+)(?:-[^\]]*)?\]$/;
const LETTER = /^\p{L}$/u;

interface Place extends CellRange {
  isColumn: boolean;
}

function placeOf(text: string): Place | null {
  const columns = text.trim();
  const isColumn = COLUMNS.test(columns);
  const range = isColumn
    ? rangeOf(columns.includes(':') ? columns : `${columns}:${columns}`)
    : parseRange(text);
  return range && { ...range, isColumn };
}

/** "kg" without quotation marks: its second letter is a code for eras. */
const isBrokenWord = (tokens: readonly Token[]) =>
  tokens.some(
    ({ type, raw }, index) =>
      type === 'CHAR' &&
      LETTER.test(raw) &&
      [tokens[index - 1], tokens[index + 1]].some((beside) => beside?.type === 'DATETIME'),
  );

const isFormat = (format: string) =>
  format.trim() !== '' && isValidFormat(format) && !isBrokenWord(tokenize(format));

/** What is wrong with them, for whoever asked; empty when nothing is. */
export function wrongFormat(formats: AskedFormats): string {
  for (const [place, format] of Object.entries(formats)) {
    if (!placeOf(place))
      return `"${place}" in "formats" is no place: name a column such as "D", a cell such as "B7", or a range such as "E2:E9"`;
    if (!isFormat(format))
      return `"${format}" for ${place} is no number format of Excel's: write one such as "#,##0.00", "0.0%", "[h]:mm" or "0 \\"km\\"", with words in quotation marks`;
  }
  return '';
}

/** With its words and signs in quotation marks, as Excel stores it. */
function stored(format: string): string {
  const quoted = tokenize(format).map(({ type, raw }) => {
    const sign = type === 'LOCALE' ? SIGN.exec(raw)?.[1] : undefined;
    if (sign) return `"${sign}"`;
    return type === 'CURRENCY' || (type === 'CHAR' && LETTER.test(raw)) ? `"${raw}"` : raw;
  });
  return quoted.join('').replaceAll('""', '');
}

/** Cell by cell. One that is named alone comes after its range, and that after its column. */
export function formatsFor(rows: Grid, formats: AskedFormats = {}): AskedFormat[] {
  const headers = new Set(listsIn(rows).map(({ header }) => header));
  const main = headerOf(rows);
  const columns = widthOfRows(rows);
  return Object.entries(formats)
    .flatMap(([text, format]) => {
      const place = placeOf(text);
      return place ? { place, format: stored(format) } : [];
    })
    .toSorted((one, other) => sizeOf(other.place) - sizeOf(one.place))
    .flatMap(({ place, format }) => {
      const { from, to, isColumn } = place;
      const end = Math.min(to.row, isColumn ? rows.length : rows.length + MOST_ROWS_BELOW);
      const width = isColumn ? Math.min(to.column, columns) : to.column;
      const first = { column: from.column, row: isColumn ? main + 2 : from.row };
      return Array.from(placesIn({ from: first, to: { column: width, row: end } }))
        .filter(({ row }) => !isColumn || !headers.has(row - 1))
        .map(({ column, row }) => ({ row: row - 1, column: column - 1, format }));
    });
}
