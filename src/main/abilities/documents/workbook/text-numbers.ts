// Numbers and dates that are stored as texts: they look like any other, but no sum has them in it, and no sorting in its place.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { westernDigits } from '../../../../shared/language/arabic.ts';
import { listNote } from '../../../../shared/text/strings.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { isFormula, type CellValue } from './cells.ts';
import { meaningOf } from './column-headings.ts';
import { countedIn, parseFormula } from './formulas/formula.ts';
import { layoutOf } from './package.ts';
import { readParts, type Grid } from './read.ts';
import { contains, rangesOf, type CellPosition } from './references.ts';
import { DATE } from './table-parts.ts';
import { looksLikeNumber } from './typed-text.ts';

const SHOWN = 12;
const UNCOUNTED = 'Numbers stored as text, which no sum counts';

/** As a sheet's dates are shown here. */
const SHOWN_DAY = /^\d{4}-\d\d-\d\d/;

/** "0047" is the number of an invoice. */
const isTextNumber = (value: CellValue | undefined) =>
  typeof value === 'string' && looksLikeNumber(value) && !/^0\d/.test(westernDigits(value));

/** Those that formulas count with which were just written. */
export function uncountedNote(
  parts: readonly ArchivePart[],
  own: string,
  edits: readonly { value: CellValue }[],
): string[] {
  const taken = edits.flatMap(({ value }) =>
    isFormula(value) ? countedIn(parseFormula(value.slice(1))) : [],
  );
  const names = layoutOf(parts).sheets.map(({ name }) => name);
  const found = names.flatMap((name) => {
    const counted = taken.filter(({ sheet }) => (sheet || own).toLowerCase() === name.toLowerCase());
    const { cells } = counted.length > 0 ? readParts(parts, name) : { cells: [] };
    const texts = cells.filter(
      (cell) => isTextNumber(cell.value) && counted.some(({ range }) => contains(range, cell)),
    );
    return rangesOf(texts).map((cells) => (name === own ? cells : `${name}!${cells}`));
  });
  return listNote(`${UNCOUNTED}, so say it or write them as numbers`, found, SHOWN);
}

/** Where a column of dates has some that are none. */
function textDatesNote(grid: Grid, corner: CellPosition): string[] {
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
  return listNote('Dates stored as text, which sorting and formulas take for words', found.flat(), SHOWN);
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
  return [...listNote(UNCOUNTED, found, SHOWN), ...textDatesNote(grid, corner)].join(' ');
}
