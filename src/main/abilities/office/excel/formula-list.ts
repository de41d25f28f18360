// A sheet's formulas as the model is shown them: those that were filled down a column in one line.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import type { CellPosition } from '../../documents/workbook/references.ts';
import { toRef } from '../../documents/workbook/references.ts';
import type { Grid } from '../../documents/workbook/read.ts';

const ROW_IN_REFERENCE = /(?<![\w.])(\$?[A-Z]{1,3})(\d+)(?![\w(])/g;

/** The formula with its rows counted from its own, which is the same all the way down. */
function fromRow(formula: string, row: number): string {
  return formula.replace(
    ROW_IN_REFERENCE,
    (_, column: string, other: string) => `${column}[${Number(other) - row}]`,
  );
}

/** `corner` is the address of the grid's first cell. */
export function formulaLines(formulas: Grid, corner: CellPosition): string[] {
  const width = widthOfRows(formulas);
  return Array.from({ length: width }, (_, right) => right).flatMap((right) => {
    const runs: { first: number; last: number; formula: string; pattern: string }[] = [];
    formulas.forEach((cells, down) => {
      const formula = cells[right];
      if (typeof formula !== 'string') return;
      const row = corner.row + down;
      const pattern = fromRow(formula, row);
      const run = runs.at(-1);
      if (run?.last === row - 1 && run.pattern === pattern) run.last = row;
      else runs.push({ first: row, last: row, formula, pattern });
    });
    return runs.map(({ first, last, formula }) => {
      const cell = (row: number) => toRef(corner.column + right, row);
      return first === last
        ? `${cell(first)}: ${formula}`
        : `${cell(first)}:${cell(last)}: ${formula} and so on down`;
    });
  });
}
