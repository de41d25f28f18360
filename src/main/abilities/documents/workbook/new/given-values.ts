// What the texts that were given for a new workbook mean: "€4.50" is an amount, and "3.10" a version where its column says
// so.
import { TEXT } from '../cell-styles.ts';
import { isFormula } from '../cells.ts';
import { putsSignAfter } from '../currencies.ts';
import { measureOf, withSignLast } from '../number-formats.ts';
import type { Grid } from '../read.ts';
import { decimalMarkOf, isEarlyDay, typedValue } from '../typed-text.ts';
import { formatsFor, type AskedFormats } from './asked-formats.ts';
import { emptyCell, textOf, type NewCell } from './draft-book.ts';
import type { ListOfBook } from './list-columns.ts';

export function typedCells(rows: Grid, lists: readonly ListOfBook[], locale = ''): NewCell[][] {
  const isSignLast = locale !== '' && putsSignAfter(locale);
  // A workbook counts no days before 1900. Beside one of those, which stays a text, all others do too.
  const keepsDays = rows.flat().some((value) => isEarlyDay(textOf(value)));
  return lists.flatMap((list) => {
    const own = rows.slice(list.from, list.to);
    const meant = meaningIn(own, list);
    return own.map((row, index) =>
      row.map((value, column): NewCell => {
        const isText = typeof value === 'string' && !isFormula(value) && list.from + index !== list.header;
        const typed = isText ? meant(value, column) : null;
        if (!typed || (keepsDays && measureOf(typed.look) === 'day')) return { ...emptyCell(), value };
        return {
          ...emptyCell(),
          value: typed.value,
          format: isSignLast ? withSignLast(typed.look) : typed.look,
        };
      }),
    );
  });
}

/** Reads the texts of a list as its columns have them. */
function meaningIn(rows: Grid, { columns, from, header }: ListOfBook) {
  const says = columns.map(({ isNamed }, column) => {
    const texts = rows.map((row) => textOf(row[column]));
    return { keepsTexts: isNamed, decimalMark: decimalMarkOf(texts) };
  });
  const isName = (text: string) => text !== '' && !isFormula(text) && !typedValue(text);
  const hasNames =
    columns[0]?.isCounted === false &&
    rows.some(([first], index) => from + index !== header && isName(textOf(first)));
  return (text: string, column: number) => {
    const typed = typedValue(text, says[column]);
    // Among names, "1 CHF" is one too: that of its rate.
    return column === 0 && hasNames && measureOf(typed?.look ?? '') === 'money' ? null : typed;
  };
}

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
