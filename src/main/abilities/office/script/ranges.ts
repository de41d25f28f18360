// Ranges of cells as the model writes them. Whether the sheet is that large is for Excel to say.
import { columnNumber, toRef } from '../../documents/workbook/references.ts';

const CELL = /^(\$?)([A-Z]{1,3})(\$?)([1-9]\d{0,6})$/;

/** "$a$1 : b2" as "$A$1:B2". Null when it is no cell and no range. */
export function normalRange(text: string): string | null {
  const pieces = text.toUpperCase().replace(/\s+/g, '').split(':');
  return pieces.length <= 2 && pieces.every((piece) => CELL.test(piece)) ? pieces.join(':') : null;
}

/** Null when the text is no range. */
export function firstCell(text: string): { column: number; row: number } | null {
  const [first = ''] = normalRange(text)?.split(':') ?? [];
  const [, , letters, , digits] = CELL.exec(first) ?? [];
  return letters && digits ? { column: columnNumber(letters), row: Number(digits) } : null;
}

/** The range of that size whose top-left cell is the first one of `text`. */
export function rangeFor(text: string, rows: number, columns: number): string | null {
  const start = firstCell(text);
  if (!start || rows < 1 || columns < 1) return null;
  const from = toRef(start.column, start.row);
  const to = toRef(start.column + columns - 1, start.row + rows - 1);
  return from === to ? from : `${from}:${to}`;
}
