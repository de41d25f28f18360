// Shows cells to the model as a Markdown table with a spreadsheet's letters and numbers.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { escapeCell, markdownTable } from '../extracted-text.ts';
import type { CellValue } from './cells.ts';
import type { Grid } from './read.ts';
import { columnLetters } from './references.ts';

const DEFAULT_ROWS = 200;
/** A spreadsheet shows no more either: what follows is how a computer counts. */
const DIGITS = 15;

export const shownValue = (value: CellValue | undefined) =>
  String(typeof value === 'number' ? Number(value.toPrecision(DIGITS)) : (value ?? ''));

/** `corner` is the address of the grid's first cell. */
export function gridToMarkdown(grid: Grid, limit = DEFAULT_ROWS, corner = { column: 1, row: 1 }): string {
  const shown = grid.slice(0, limit);
  const width = widthOfRows(shown);
  if (width === 0) return '(the sheet is empty)';
  const header = ['', ...Array.from({ length: width }, (_, index) => columnLetters(corner.column + index))];
  const rows = shown.map((row, index) => [
    String(corner.row + index),
    ...Array.from({ length: width }, (_, column) => escapeCell(shownValue(row[column]))),
  ]);
  const table = markdownTable([header, ...rows], width + 1);
  const left = grid.length - shown.length;
  return left > 0 ? `${table}\n| … | ${left} more rows not shown |` : table;
}
