// Numbers and dates that are stored as texts: they look like any other, but no sum has them in it, and no sorting in its place.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import type { CellValue } from './cells.ts';
import { meaningOf } from './column-headings.ts';
import { countedIn, parseFormula } from './formulas/formula.ts';
import type { Grid } from './read.ts';
import { contains, rangesOf, type CellPosition } from './references.ts';
import { DATE } from './table-parts.ts';
import { looksLikeNumber } from './typed-text.ts';

const SHOWN = 12;

/** As a sheet's dates are shown here. */
const SHOWN_DAY = /^\d{4}-\d\d-\d\d/;

/** "0047" is the number of an invoice. */
const isTextNumber = (value: CellValue | undefined) =>
  typeof value === 'string' && looksLikeNumber(value) && !/^0\d/.test(westernDigits(value));

function placesNote(what: string, found: readonly string[]): string {
  if (found.length === 0) return '';
  const more = found.length > SHOWN ? ` and ${found.length - SHOWN} more places` : '';
  return `${what}: ${found.slice(0, SHOWN).join(', ')}${more}`;
}

/** Where a column of dates has some that are none. */
function textDatesNote(grid: Grid, corner: CellPosition): string {
  const found = Array.from({ length: widthOfRows(grid) }, (_, index) => {
    const texts = grid.map((row) => westernDigits(String(row[index] ?? '')).trim());
    if (!texts.some((text) => SHOWN_DAY.test(text))) return [];
    const column = corner.column + index;
    return rangesOf(
      texts.flatMap((text, down) =>
        DATE.test(text) && !SHOWN_DAY.test(text) ? [{ column, row: corner.row + down }] : [],
      ),
    );
  });
  return placesNote('Dates stored as text, which sorting and formulas take for words', found.flat());
}

/**
 * Says where they are, in columns that formulas count with or that hold numbers besides. A column of postcodes is as it
 * should be. `corner` is the address of the grid's first cell, and a formula may have its "=".
 */
export function textNumbersNote(grid: Grid, formulas: readonly string[], corner: CellPosition): string {
  const counted = formulas.flatMap((formula) => countedIn(parseFormula(formula.replace(/^=/, ''))));
  const width = widthOfRows(grid);
  const found: string[] = [];
  for (let index = 0; index < width; index++) {
    const column = corner.column + index;
    const rows = grid.flatMap((row, down) => (isTextNumber(row[index]) ? [corner.row + down] : []));
    if (rows.length === 0) continue;
    const heading = grid
      .map((row) => row[index])
      .find((value) => typeof value === 'string' && !isTextNumber(value));
    const isAmongNumbers =
      !meaningOf(String(heading ?? '')).isNamed && grid.some((row) => typeof row[index] === 'number');
    const isCounted = (row: number) =>
      counted.some(({ sheet, range }) => !sheet && contains(range, { column, row }));
    const told = rows.filter((row) => isAmongNumbers || isCounted(row));
    found.push(...rangesOf(told.map((row) => ({ column, row }))));
  }
  const numbers = placesNote('Numbers stored as text, which no sum counts', found);
  return [numbers, textDatesNote(grid, corner)].filter(Boolean).join('. ');
}
