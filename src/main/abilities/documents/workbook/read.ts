// Reads one sheet of a workbook into a grid, without any office program.
import { readArchive } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { isOutOfDate } from './formulas/calculation-setting.ts';
import { readCell, type CellRead, type CellValue } from './cells.ts';
import { DateCells } from './dates.ts';
import { chooseSheet, layoutOf, stringsIn, partsOf } from './package.ts';
import { placedCells } from './placed-cells.ts';
import { parseRange, toRef, type CellPosition } from './references.ts';
import { partText } from '../formats/document-package.ts';

/** Beyond this, a row ends at its last cell. One stray cell in the last corner would else ask for billions. */
const MAX_PADDED_CELLS = 1_000_000;

export type Grid = readonly (readonly CellValue[])[];

export interface WorkbookView {
  /** The results of its formulas are from before its last change. */
  outOfDate: boolean;
  /** The names of all sheets, in their order. */
  sheets: string[];
  /** Of the chosen sheet, as they lie in the file. */
  cells: PlacedValue[];
  /** `rows` begins at A1, and shows dates as such. In a very wide or long sheet, cells without a value may be missing from it. */
  sheet: { name: string; rows: CellValue[][]; used: string };
}

interface PlacedValue extends CellRead, CellPosition {
  /** Its value, or the date that this stands for. */
  shown: CellValue;
}

/** Empty cells that only have a style are left out. */
function cellsOf(xml: string, sharedStrings: readonly string[], dates: DateCells): PlacedValue[] {
  const cells: PlacedValue[] = [];
  for (const written of placedCells(xml)) {
    const cell = readCell(written, sharedStrings);
    if (cell.value === null && cell.formula === undefined) continue;
    const { column, row } = written;
    cells.push({ ...cell, column, row, shown: dates.shown(written, cell.value) });
  }
  return cells;
}

function gridOf(cells: readonly PlacedValue[]): { rows: CellValue[][]; used: string } {
  if (cells.length === 0) return { rows: [], used: 'A1:A1' };
  const first = { column: Infinity, row: Infinity };
  const last = { column: 0, row: 0 };
  for (const { column, row } of cells) {
    first.column = Math.min(first.column, column);
    first.row = Math.min(first.row, row);
    last.column = Math.max(last.column, column);
    last.row = Math.max(last.row, row);
  }
  const isPadded = last.column * last.row <= MAX_PADDED_CELLS;
  const emptyRow = isPadded ? Array.from({ length: last.column }, (): CellValue => null) : [];
  const rows = Array.from({ length: last.row }, () => [...emptyRow]);
  for (const { column, row, shown } of cells) {
    const own = rows[row - 1];
    if (own) own[column - 1] = shown;
  }
  return { rows, used: `${toRef(first.column, first.row)}:${toRef(last.column, last.row)}` };
}

export const readWorkbook = (bytes: Buffer, name?: string): WorkbookView =>
  readParts(partsOf(bytes, readArchive), name);

export function readParts(parts: readonly ArchivePart[], name?: string): WorkbookView {
  const layout = layoutOf(parts);
  const chosen = chooseSheet(layout.sheets, name);
  const workbook = partText(parts, layout.workbook);
  const dates = new DateCells(partText(parts, layout.styles), workbook);
  const cells = cellsOf(
    partText(parts, chosen.path),
    stringsIn(partText(parts, layout.sharedStrings)),
    dates,
  );
  return {
    outOfDate: isOutOfDate(workbook),
    sheets: layout.sheets.map((entry) => entry.name),
    cells,
    sheet: { name: chosen.name, ...gridOf(cells) },
  };
}

/** The cells of a range such as "A1:H40", and where it begins. Whatever is no range means the whole grid. */
export function sliced(rows: Grid, range: string): { rows: Grid; corner: { column: number; row: number } } {
  const area = parseRange(range);
  if (!area) return { rows, corner: { column: 1, row: 1 } };
  const { from, to } = area;
  const kept = rows.slice(from.row - 1, to.row).map((row) => row.slice(from.column - 1, to.column));
  return { rows: kept, corner: from };
}
