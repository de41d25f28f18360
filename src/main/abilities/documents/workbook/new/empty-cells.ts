// Cells that are filled in later, such as a payment, look like the other numbers of their column, or as its heading says. So
// do formulas that show nothing as yet.
import { measureOf, MONEY } from '../number-formats.ts';
import { alikeDownColumns } from './alike-formulas.ts';
import { cellAt, emptyCell, numberIn, type DraftBook, type NewCell } from './draft-book.ts';
import type { ListOfBook } from './number-labels.ts';
import { addFormats } from './result-looks.ts';

const isEmpty = ({ value }: NewCell) => value === null || value === '';

/** A sum of nothing has no look of its own yet. */
const isToFill = (cell: NewCell) =>
  isEmpty(cell) || (cell.formula !== undefined && numberIn(cell) === 0 && !cell.format);

export function prepareEmptyCells(draft: DraftBook, lists: readonly ListOfBook[]): void {
  for (const list of lists) prepareList(list, draft.sheets[list.sheet] ?? []);
  const blanks = draft.formulas.filter((placed) => {
    const cell = cellAt(draft, placed);
    return cell?.result === '' && !cell.format;
  });
  addFormats(draft, blanks);
  for (const alike of alikeDownColumns(draft.formulas)) {
    const cells = alike.flatMap((placed) => cellAt(draft, placed) ?? []);
    const like = cells.findLast(({ result }) => typeof result === 'number');
    if (like) for (const cell of cells) if (cell.result === '') cell.format = like.format;
  }
}

function prepareList({ header, to, columns }: ListOfBook, cells: NewCell[][]): void {
  if (header < 0) return;
  const rows = cells.slice(header + 1, to).filter((row) => !row.every(isEmpty));
  const formatsOf = (filled: readonly NewCell[]) =>
    new Set(filled.flatMap((cell) => (numberIn(cell) === null || isToFill(cell) ? [] : cell.format)));
  const amounts = [...formatsOf(rows.flat())].filter((format) => measureOf(format) === 'money');
  const [amount = MONEY] = amounts.length === 1 ? amounts : [];
  for (const [column, { isMoney }] of columns.entries()) {
    const formats = formatsOf(rows.flatMap((row) => row[column] ?? []));
    const [format = isMoney ? amount : ''] = formats;
    if (!format || formats.size > 1) continue;
    for (const row of rows) {
      while (row.length <= column) row.push(emptyCell());
      const cell = row[column];
      if (cell && isToFill(cell)) cell.format = format;
    }
  }
}
