// What the cells of a new workbook hold and look like, decided step by step. A format that was asked for holds before all
// else.
import { GENERAL } from '../cell-styles.ts';
import { CellSet, spread } from '../formulas/dependence.ts';
import { lookLikeColumns } from './converted-amounts.ts';
import { alignDecimals, decimalsIn } from './decimals.ts';
import {
  addResults,
  cellAt,
  formulasIn,
  type DraftBook,
  type NewCell,
  type SheetToFill,
} from './draft-book.ts';
import { prepareEmptyCells } from './empty-cells.ts';
import { giveAskedFormats, typedCells } from './given-values.ts';
import { columnsOf, listsOf } from './number-labels.ts';
import { lookLikeParts } from './result-looks.ts';

/** The cells of each sheet, row by row. */
export async function newCells(sheets: readonly SheetToFill[]): Promise<NewCell[][][]> {
  const formulas = formulasIn(sheets);
  const lists = listsOf(sheets, formulas);
  const cells = sheets.map(({ rows, locale, formats }, sheet) => {
    const typed = typedCells(
      rows,
      lists.filter((list) => list.sheet === sheet),
      locale,
    );
    giveAskedFormats(typed, rows, formats);
    return typed;
  });
  const draft: DraftBook = { sheets: cells, names: sheets.map(({ name }) => name), formulas };
  await addResults(draft);
  const columns = columnsOf(lists, cells);
  lookLikeParts(draft, columns);
  lookLikeColumns(draft, columns);
  keepAsked(draft);
  alignDecimals(draft, columns);
  prepareEmptyCells(draft, lists);
  for (const cell of cells.flat(2)) cell.format = cell.asked ?? (cell.format === GENERAL ? '' : cell.format);
  return cells;
}

/**
 * A result that looks like cells whose format was asked for, which it is made of, has all their decimals too. Whole numbers
 * tell nothing of an average's.
 */
function keepAsked(draft: DraftBook): void {
  const asked = new CellSet();
  const formats = new Set<string>();
  for (const [sheet, cells] of draft.sheets.entries())
    for (const [row, own] of cells.entries())
      for (const [column, cell] of own.entries()) {
        if (!cell.asked) continue;
        asked.add({ sheet, row: row + 1, column: column + 1 });
        if (decimalsIn(cell.asked) > 0) formats.add(cell.asked);
      }
  if (formats.size === 0) return;
  const made = spread(asked, draft.formulas, draft.names);
  for (const placed of draft.formulas) {
    const cell = made.has(placed) ? cellAt(draft, placed) : undefined;
    if (cell && formats.has(cell.format)) cell.asked ??= cell.format;
  }
}
