// What the texts that were given for a new workbook mean: "€4.50" is an amount, and "3.10" a version where its column says
// so.
import { TEXT } from '../cell-styles.ts';
import { isFormula } from '../cells.ts';
import type { Grid } from '../read.ts';
import { decimalMarkOf, typedValue } from '../typed-text.ts';
import { formatsFor, type AskedFormats } from './asked-formats.ts';
import { emptyCell, textOf, type NewCell } from './draft-book.ts';
import type { ListOfBook } from './list-columns.ts';

export const typedCells = (rows: Grid, lists: readonly ListOfBook[]): NewCell[][] =>
  lists.flatMap(({ columns, header, from, to }) => {
    const own = rows.slice(from, to);
    const says = columns.map(({ isNamed }, column) => ({
      keepsTexts: isNamed,
      decimalMark: decimalMarkOf(own.map((row) => textOf(row[column]))),
    }));
    return own.map((row, index) =>
      row.map((value, column): NewCell => {
        const isText = typeof value === 'string' && !isFormula(value) && from + index !== header;
        const typed = isText ? typedValue(value, says[column]) : null;
        return { ...emptyCell(), value, ...(typed && { value: typed.value, format: typed.look }) };
      }),
    );
  });

/** Also of cells that are empty as yet. */
export function giveAskedFormats(cells: NewCell[][], rows: Grid, formats: AskedFormats | undefined): void {
  for (const { row, column, format } of formatsFor(rows, formats)) {
    while (cells.length <= row) cells.push([]);
    const own = cells[row] ?? [];
    while (own.length <= column) own.push(emptyCell());
    const given = rows[row]?.[column] ?? null;
    // "3.10" as a text is no number.
    const value = format === TEXT ? given : own[column]?.value;
    Object.assign(own[column] ?? {}, { value, format, asked: format });
  }
}
