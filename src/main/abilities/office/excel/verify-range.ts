// Compares what was written into cells with what was read back from them.
import type { CellValue } from '../../documents/workbook/cells.ts';
import type { Grid } from '../../documents/workbook/read.ts';
import { toRef } from '../../documents/workbook/references.ts';
import { typedDate, typedValue } from '../../documents/workbook/typed-text.ts';
import { EXCEL_ERRORS } from '../script/answer.ts';
import { firstCell } from '../script/ranges.ts';

interface CellMismatch {
  cell: string;
  wanted: CellValue;
  /** The value, or the formula, that was found. */
  got: CellValue;
  why: 'formula' | 'error' | 'value';
}

const TOLERANCE = 1e-9;
const ERRORS: ReadonlySet<CellValue> = new Set(EXCEL_ERRORS.values());

/** Excel writes formulas in a way of its own. */
export function sameFormula(wanted: string, got: CellValue): boolean {
  const plain = (formula: string) => formula.replace(/\s+/g, '').toUpperCase();
  return typeof got === 'string' && plain(wanted) === plain(got);
}

/** A text may have been stored as what it means, but a number never as a text. Dates are shown as texts. */
function sameValue(wanted: CellValue, got: CellValue): boolean {
  const isEmpty = (value: CellValue) => value === null || value === '';
  if (isEmpty(wanted) || isEmpty(got)) return isEmpty(wanted) && isEmpty(got);
  if (typeof wanted === 'string' && typeof got === 'string' && wanted.trim() === got.trim()) return true;
  const meant = typeof wanted === 'string' ? typedValue(wanted)?.value : wanted;
  const found = typeof got === 'string' ? typedDate(got)?.value : got;
  if (typeof meant !== 'number' || typeof found !== 'number') return meant !== undefined && meant === found;
  return Math.abs(meant - found) <= TOLERANCE * Math.max(1, Math.abs(meant), Math.abs(found));
}

function mismatchOf(wanted: CellValue, value: CellValue, formula: CellValue) {
  if (typeof wanted !== 'string' || !wanted.startsWith('='))
    return sameValue(wanted, value) ? null : ({ got: value, why: 'value' } as const);
  if (!sameFormula(wanted, formula)) return { got: formula, why: 'formula' } as const;
  return ERRORS.has(value) ? ({ got: value, why: 'error' } as const) : null;
}

/** `range` begins at the first wanted cell. The cells that filled up a short row are not compared. */
export function verifyRange(range: string, wanted: Grid, values: Grid, formulas: Grid): CellMismatch[] {
  const start = firstCell(range) ?? { column: 1, row: 1 };
  return wanted.flatMap((row, down) =>
    row.flatMap((value, right) => {
      const mismatch = mismatchOf(value, values[down]?.[right] ?? null, formulas[down]?.[right] ?? null);
      return mismatch
        ? { cell: toRef(start.column + right, start.row + down), wanted: value, ...mismatch }
        : [];
    }),
  );
}
