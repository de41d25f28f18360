// Reads what the model asks of Excel into a request.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { flag, str } from '../../../agent/tools/arguments.ts';
import { shapeIn } from '../../documents/workbook/asked-shape.ts';
import type { CellValue } from '../../documents/workbook/cells.ts';
import type { CellEdit, SheetShape } from '../../documents/workbook/edit.ts';
import type { Grid } from '../../documents/workbook/read.ts';
import type { LineChange } from '../../documents/workbook/moving/moved-references.ts';
import { toRef } from '../../documents/workbook/references.ts';
import { saveTarget } from '../outcomes.ts';
import { firstCell } from '../script/ranges.ts';
import type { ExcelRequest } from './excel-script.ts';

/** Excel breaks a line in a cell at a line feed alone. */
function cellIn(value: unknown): CellValue {
  if (typeof value === 'number' || typeof value === 'boolean') return value;
  return str(value).replaceAll('\r\n', '\n') || null;
}

/** A flat list is one row, and a row that is no list is one cell. */
export function valuesIn({ values, rows }: UnknownRecord): CellValue[][] {
  const given = Array.isArray(values) ? values : asList(rows);
  if (given.length === 0) return [];
  const isFlat = !given.some((row) => Array.isArray(row));
  return (isFlat ? [given] : given).map((row) => (Array.isArray(row) ? row : [row]).map(cellIn));
}

/** The cell at the top left of a write. */
export function startIn({ range, at }: UnknownRecord): string {
  return str(range) || str(at) || 'A1';
}

/** What is written, cell by cell, from the first cell of `range` on. */
export function editsFrom(range: string, values: Grid): CellEdit[] {
  const start = firstCell(range);
  if (!start) return [];
  return values.flatMap((row, down) =>
    row.map((value, right) => ({ ref: toRef(start.column + right, start.row + down), value })),
  );
}

/** With "insert", the rows that are written are new ones. */
export function changedShape(args: UnknownRecord, values: readonly unknown[]): SheetShape {
  const { lines, newSheet } = shapeIn(args);
  const first = args.insert === true ? firstCell(startIn(args))?.row : undefined;
  const rows: LineChange[] = first && values.length > 0 ? [{ axis: 'row', first, count: values.length }] : [];
  return { lines: [...lines, ...rows], newSheet };
}

export function sheetNamesIn({ sheets }: UnknownRecord): string[] {
  return asList(sheets)
    .map((sheet) => (typeof sheet === 'string' ? sheet : str(asRecord(sheet).name)))
    .filter((name) => name.trim());
}

/** Throws for an action that is none, and for a target that may not be written. */
export function excelRequest(action: string, path: string, args: UnknownRecord): ExcelRequest {
  const where = { path, sheet: str(args.sheet).trim() };
  const range = str(args.range);
  switch (action) {
    case 'read':
      return { action, ...where, range };
    case 'write': {
      const values = valuesIn(args);
      return { action, ...where, range: startIn(args), values, shape: changedShape(args, values) };
    }
    case 'format':
      return {
        action,
        ...where,
        range,
        bold: flag(args.bold),
        italic: flag(args.italic),
        numberFormat: str(args.numberFormat),
        fill: str(args.fill),
        fontColor: str(args.fontColor),
        wrap: flag(args.wrap),
        border: args.border === true,
        autofit: args.autofit === true,
      };
    case 'chart':
      return {
        action,
        ...where,
        range,
        type: str(args.type) || undefined,
        title: str(args.title),
        at: str(args.at),
      };
    case 'create':
      return { action, path, sheets: sheetNamesIn(args) };
    case 'save':
      return { action, ...where, as: saveTarget(args) };
    default:
      throw new Error('"action" is read, write, format, chart, create or save.');
  }
}
