// Reads what a script wrote. Windows PowerShell has shapes of its own for lists and dates, and Excel for errors.
import { isRecord, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { CellValue } from '../../documents/workbook/cells.ts';

export interface OfficeAnswer extends UnknownRecord {
  /** True only when the script said so itself. */
  ok: boolean;
  /** No answer came that could be read, so nobody knows how far the script got. */
  lost?: boolean;
  /** It failed, but not before something was changed. */
  mayHaveChanged?: boolean;
}

/** What Excel gives for a cell that holds an error, by the error's own number. */
const FIRST_ERROR = -2_146_828_288;
export const EXCEL_ERRORS: ReadonlyMap<number, string> = new Map(
  (
    [
      [2000, '#NULL!'],
      [2007, '#DIV/0!'],
      [2015, '#VALUE!'],
      [2023, '#REF!'],
      [2029, '#NAME?'],
      [2036, '#NUM!'],
      [2042, '#N/A'],
      [2045, '#SPILL!'],
      [2050, '#CALC!'],
    ] as const
  ).map(([error, text]) => [FIRST_ERROR + error, text]),
);

const POWERSHELL_DATE = /^\/Date\((-?\d+)(?:[+-]\d{4})?\)\/$/;

const lost = (error: string): OfficeAnswer => ({ ok: false, error, lost: true });

export function parseReadBack(written: string | null): OfficeAnswer {
  const text = (written ?? '').replace(/^\uFEFF/, '').trim();
  if (!text) return lost('Office gave no answer');
  const answer = smooth(parseJson(text));
  if (!isRecord(answer)) return lost('Office gave an answer this cannot read');
  return { ...answer, ok: answer.ok === true };
}

function smooth(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(smooth);
  if (isRecord(value)) {
    const isWrappedList = Object.keys(value).length === 2 && 'Count' in value && Array.isArray(value.value);
    if (isWrappedList) return smooth(value.value);
    return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, smooth(field)]));
  }
  const date = typeof value === 'string' ? POWERSHELL_DATE.exec(value)?.[1] : undefined;
  const time = new Date(Number(date));
  return date === undefined || Number.isNaN(time.getTime()) ? value : time.toISOString();
}

function cellOf(value: unknown): CellValue {
  if (typeof value === 'number') return EXCEL_ERRORS.get(value) ?? value;
  if (value == null) return null;
  return typeof value === 'boolean' || typeof value === 'string' ? value : JSON.stringify(value);
}

/** PowerShell may have unwrapped a list of one, so a single value counts as one row of one cell. */
export function asGrid(value: unknown): CellValue[][] {
  const rows = listOf(value);
  if (rows.length === 0) return [];
  const isFlat = !rows.some((row) => Array.isArray(row));
  return (isFlat ? [rows] : rows).map((row) => inList(row).map(cellOf));
}

/** Nothing is an empty list, and a single value is a list of one. */
export function listOf(value: unknown): unknown[] {
  return value == null ? [] : inList(value);
}

function inList(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [value];
}
