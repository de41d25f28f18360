// A new workbook while its cells still get their values and looks. Its formulas are calculated first, since a result looks
// like what it is made of.
import { calculate, type Results } from '../formulas/calculate.ts';
import { isFormula, type CellValue } from '../cells.ts';
import { sheetsTaken, type BookPosition, type PlacedFormula } from '../formulas/dependence.ts';
import { parseFormula, type CellsTaken, type Formula } from '../formulas/formula.ts';
import type { Grid } from '../read.ts';
import { toRef } from '../references.ts';
import { worksThroughLists } from '../formulas/row-by-row.ts';
import type { AskedFormats } from './asked-formats.ts';

export interface NewCell {
  /** A text that begins with "=" is a formula. */
  value: CellValue;
  /** Of a formula, where it is certain. */
  result: CellValue;
  /** Its number format; empty when it needs none. */
  format: string;
  formula?: Formula;
  /** The format that was asked for. */
  asked?: string;
}

export interface SheetToFill {
  name: string;
  rows: Grid;
  formats?: AskedFormats;
}

export interface DraftBook {
  /** The cells of each sheet, row by row. */
  sheets: NewCell[][][];
  names: readonly string[];
  formulas: readonly PlacedFormula[];
}

/** Of a long range, to tell what its numbers look like. */
const LOOKED_AT = 500;

export const emptyCell = (): NewCell => ({ value: null, result: null, format: '' });

export const textOf = (value: CellValue | undefined) => (typeof value === 'string' ? value : '');

export const numberIn = ({ value, result }: NewCell) =>
  typeof value === 'number' ? value : typeof result === 'number' ? result : null;

export const cellAt = ({ sheets }: DraftBook, { sheet, row, column }: BookPosition) =>
  sheets[sheet]?.[row - 1]?.[column - 1];

/** What a formula of the sheet `own` takes; of a long range only the first rows. */
export const cellsTaken = ({ sheets, names }: DraftBook, taken: CellsTaken, own: number): NewCell[] =>
  (sheetsTaken(taken, own, names) ?? []).flatMap((sheet) => {
    const { from, to } = taken.range;
    const rows = sheets[sheet]?.slice(from.row - 1, Math.min(to.row, from.row + LOOKED_AT)) ?? [];
    return rows.flatMap((row) => row.slice(from.column - 1, to.column));
  });

export function formulasIn(sheets: readonly SheetToFill[]): PlacedFormula[] {
  return sheets.flatMap(({ rows }, sheet) =>
    rows.flatMap((cells, index) =>
      cells.flatMap((value, at): PlacedFormula[] => {
        if (!isFormula(value)) return [];
        const [column, row, text] = [at + 1, index + 1, value.slice(1)];
        const formula = { sheet, column, row, ref: toRef(column, row), text, formula: parseFormula(text) };
        const own = { column, row };
        return [worksThroughLists(formula.formula) ? { ...formula, fills: { from: own, to: own } } : formula];
      }),
    ),
  );
}

export async function addResults(draft: DraftBook): Promise<void> {
  const book = draft.names.map((name, sheet) => ({
    name,
    cells: (draft.sheets[sheet] ?? []).flatMap((cells, row) =>
      cells.flatMap(({ value }, column) =>
        value === null || value === '' || isFormula(value) ? [] : { ref: toRef(column + 1, row + 1), value },
      ),
    ),
  }));
  const results: Results = await calculate(book, draft.formulas).catch(() => []);
  for (const placed of draft.formulas) {
    const result = results[placed.sheet]?.get(placed.ref) ?? null;
    Object.assign(cellAt(draft, placed) ?? {}, { formula: placed.formula, result });
  }
}
