// Which neighbour a new row between two others belongs with, such as the shifts of the same day: from the left, the first value
// that it shares with only one of them tells. Where none does, it goes on the row above.
import type { CellChange } from './cell-change.ts';
import type { CellValue } from './cells.ts';
import type { DateCells } from './dates.ts';
import type { SheetView } from './sheet-view.ts';

/** The value that tells of a new row that it belongs with the one below. They run from left to right. */
export function belongingBelow<Cell extends Pick<CellChange, 'column' | 'value'>>(
  cells: readonly Cell[],
  shownAt: (column: number, row: number) => CellValue,
  above: number,
  below: number,
): Cell | undefined {
  const isShared = ({ column, value }: Cell, row: number) => {
    const shown = String(shownAt(column, row) ?? '').trim();
    return shown !== '' && shown === String(value ?? '').trim();
  };
  const telling = cells.find((cell) => isShared(cell, above) !== isShared(cell, below));
  return telling && isShared(telling, below) ? telling : undefined;
}

/** `changes` run from the top, and from left to right. */
export function findBelonging(changes: readonly CellChange[], sheet: SheetView, dates: DateCells): void {
  const rows = Map.groupBy(
    changes.filter(({ row }) => !sheet.rowAt(row)),
    ({ row }) => row,
  );
  let above = 0;
  let below = 0;
  for (const [row, cells] of rows) {
    // Several may stand between the same two.
    if (row > below) {
      above = row - 1;
      below = row + 1;
      while (rows.has(below)) below++;
    }
    if (!sheet.rowAt(above) || !sheet.rowAt(below)) continue;
    const shownAt = (column: number, other: number) => {
      const cell = sheet.cellAt({ column, row: other });
      const held = sheet.held({ column, row: other });
      // A total may come to the same by chance.
      return cell && held && held.formula === undefined ? dates.shown(cell, held.value) : null;
    };
    const telling = belongingBelow(cells, shownAt, above, below);
    if (!telling) continue;
    // Rows that take turns in their look say nothing by it.
    const place = { column: telling.column, row: above + 1 };
    if (sheet.rowToCopy(place) === sheet.modelRow(place.row)) sheet.setLikeNext(row, below);
  }
}
