// What the cells of a new workbook hold and look like, decided step by step. A format that was asked for holds before all
// else.
import { alignDecimals } from './decimals.ts';
import { addResults, formulasIn, type DraftBook, type NewCell, type SheetToFill } from './draft-book.ts';
import { giveAskedFormats, typedCells } from './given-values.ts';
import { listsOf } from './list-columns.ts';
import { lookLikeParts } from './result-looks.ts';

/** The cells of each sheet, row by row. */
export async function newCells(sheets: readonly SheetToFill[]): Promise<NewCell[][][]> {
  const formulas = formulasIn(sheets);
  const lists = listsOf(sheets, formulas);
  const cells = sheets.map(({ rows, formats }, sheet) => {
    const typed = typedCells(
      rows,
      lists.filter((list) => list.sheet === sheet),
    );
    giveAskedFormats(typed, rows, formats);
    return typed;
  });
  const draft: DraftBook = { sheets: cells, names: sheets.map(({ name }) => name), formulas };
  await addResults(draft);
  lookLikeParts(draft, lists);
  alignDecimals(draft, lists);
  for (const cell of cells.flat(2)) cell.format = cell.asked ?? cell.format;
  return cells;
}
