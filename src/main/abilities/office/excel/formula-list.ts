// A sheet's formulas as the model is shown them: those that were filled down a column in one line.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { copiedFormula } from '../../documents/workbook/formulas/book.ts';
import { type CellPosition, toRef } from '../../documents/workbook/references.ts';
import type { Grid } from '../../documents/workbook/read.ts';

/** `corner` is the address of the grid's first cell. */
export function formulaLines(formulas: Grid, corner: CellPosition): string[] {
  const width = widthOfRows(formulas);
  return Array.from({ length: width }, (_, right) => right).flatMap((right) => {
    const at = (row: number) => toRef(corner.column + right, row);
    const runs: { first: number; last: number; formula: string }[] = [];
    formulas.forEach((cells, down) => {
      const formula = cells[right];
      if (typeof formula !== 'string') return;
      const row = corner.row + down;
      const run = runs.at(-1);
      if (run?.last === row - 1 && copiedFormula(run.formula, at(run.first), at(row)) === formula)
        run.last = row;
      else runs.push({ first: row, last: row, formula });
    });
    return runs.map(({ first, last, formula }) =>
      first === last ? `${at(first)}: ${formula}` : `${at(first)}:${at(last)}: ${formula} and so on down`,
    );
  });
}
