// A sheet as pages that can be cited by themselves: a summary of its columns, then its rows, 80 to a page, each with
// its number in the sheet.
import { sum } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { escapeCell, markdownTable } from '../extracted-text.ts';
import type { CellValue } from './cells.ts';
import { parseCsv } from './csv.ts';
import { headerOf, isTotalRow } from './list-header.ts';
import { readWorkbook } from './read.ts';
import { columnLetters } from './references.ts';
import { looksLikeNumber, typedValue } from './typed-text.ts';

const ROWS_PER_PAGE = 80;
const KIND_SHARE = 0.9;
const COMMON_VALUES = 5;
const COMMON_VALUE_CHARS = 39;

export const DATE = /^(?:\d{4}-\d\d-\d\d(?:[ T]\d\d:\d\d(?::\d\d)?)?|\d{1,2}[/.-]\d{1,2}[/.-]\d{2,4})$/;
const NUMBER_FORMAT = new Intl.NumberFormat('en-US', { maximumFractionDigits: 2 });

type Cell = CellValue | undefined;
type Row = readonly Cell[] | undefined;

export interface TablePart {
  label: Said;
  markdown: string;
}

interface ColumnSummary {
  name: string;
  /** How many cells are not empty. */
  filled: number;
  kind: 'empty' | 'number' | 'date' | 'text';
  values: string;
}

function cellText(value: Cell): string {
  return String(value ?? '')
    .replace(/\r?\n/g, ' ')
    .trim();
}

/** The number that a cell means, in any of the ways that people write amounts. A percentage keeps its face value. */
function asNumber(value: Cell): number | undefined {
  if (typeof value === 'number') return isFiniteNumber(value) ? value : undefined;
  const text = cellText(value)
    .replace(/^\((.*)\)$/, '-$1')
    .replace(/ ?%$/, '');
  const number = (looksLikeNumber(text) ? typedValue(text)?.value : null) ?? Number(text || NaN);
  return Number.isFinite(number) ? number : undefined;
}

function commonValues(cells: readonly string[]): string {
  const counts = new Map<string, number>();
  for (const cell of cells) counts.set(cell, (counts.get(cell) ?? 0) + 1);
  const common = [...counts]
    .filter(([, count]) => count > 1)
    .sort(([first, many], [second, more]) => more - many || first.localeCompare(second))
    .slice(0, COMMON_VALUES)
    .map(([value, count]) => {
      const shown =
        value.length > COMMON_VALUE_CHARS + 1 ? cutWithEllipsis(value, COMMON_VALUE_CHARS) : value;
      return `${shown} (${count})`;
    });
  return `${counts.size} different${common.length > 0 ? `; most common: ${common.join(', ')}` : ''}`;
}

function numbersOf(values: readonly Cell[]): number[] {
  return values.map(asNumber).filter((number) => number !== undefined);
}

/** Of "3/4/2026" the day is taken to stand first, unless another date shows that it does not. */
function spanOf(dates: readonly string[]): string {
  const isMonthFirst = dates.some((date) => /^\d\d?\D(?:1[3-9]|[23]\d)\D/.test(date));
  const timeOf = (date: string) =>
    Date.parse(isMonthFirst ? date : date.replace(/^(\d\d?)(\D)(\d\d?)/, '$3$2$1'));
  const inOrder = Array.from(new Set(dates), (date) => ({ date, time: timeOf(date) })).sort(
    (one, other) => one.time - other.time,
  );
  return `${inOrder[0]?.date} to ${inOrder.at(-1)?.date}`;
}

/** `isTotal` has an entry for each value, which is true in a row that only sums up the others. */
function summariseColumn(name: string, values: readonly Cell[], isTotal: readonly boolean[]): ColumnSummary {
  const cells = values.map(cellText).filter(Boolean);
  const filled = cells.length;
  if (filled === 0) return { name, filled, kind: 'empty', values: '' };

  const amounts = numbersOf(values);
  if (amounts.length >= filled * KIND_SHARE) {
    const summedUp = numbersOf(values.filter((_, row) => !isTotal[row]));
    const numbers = summedUp.length > 0 ? summedUp : amounts;
    const min = numbers.reduce((least, number) => Math.min(least, number));
    const max = numbers.reduce((most, number) => Math.max(most, number));
    const [least, most, total] = [min, max, sum(numbers)].map((number) => NUMBER_FORMAT.format(number));
    return { name, filled, kind: 'number', values: `min ${least}, max ${most}, sum ${total}` };
  }
  const dates = cells.filter((cell) => DATE.test(cell));
  return dates.length >= filled * KIND_SHARE
    ? { name, filled, kind: 'date', values: spanOf(dates) }
    : { name, filled, kind: 'text', values: commonValues(cells) };
}

function summaryOf(name: string, rows: number, columns: readonly ColumnSummary[]): string {
  const size = `${NUMBER_FORMAT.format(rows)} ${rows === 1 ? 'row' : 'rows'}, ${counted(columns.length, 'column')}`;
  const table = [
    ['Column', 'Filled', 'Kind', 'Values'],
    ...columns.map(({ name: column, filled, kind, values }) =>
      [column, String(filled), kind, values].map(escapeCell),
    ),
  ];
  return `Sheet "${name}": ${size}.\n\n${markdownTable(table, 4)}`;
}

interface PartLabels {
  columns: Said;
  rows: (from: number, to: number) => Said;
}

const TABLE_LABELS: PartLabels = {
  columns: said('table, columns'),
  rows: (from, to) => said('table, rows {from}-{to}', { from, to }),
};

function sheetLabels(name: string): PartLabels {
  return {
    columns: said('sheet {name}, columns', { name }),
    rows: (from, to) => said('sheet {name}, rows {from}-{to}', { name, from, to }),
  };
}

/** None where there are no rows. */
function tableParts(name: string, rows: readonly Row[], labels: PartLabels): TablePart[] {
  const kept = rows
    .map((cells, index) => ({ cells: cells ?? [], row: index + 1 }))
    .filter(({ cells }) => cells.some((cell) => cellText(cell)));
  const width = kept.reduce(
    (widest, { cells }) => Math.max(widest, cells.findLastIndex((cell) => cellText(cell)) + 1),
    0,
  );
  const header = headerOf(kept.map(({ cells }) => cells.map((cell) => cell ?? null)));
  const names = Array.from(
    { length: width },
    (_, column) => cellText(kept[header]?.cells[column]) || `Column ${columnLetters(column + 1)}`,
  );
  // A title may stand above them.
  const data = kept.filter((_, index) => index !== header);
  if (data.length === 0) return [];
  const isTotal = data.map(({ cells }) => isTotalRow(cells));
  const columns = names.map((column, index) =>
    summariseColumn(
      column,
      data.map(({ cells }) => cells[index]),
      isTotal,
    ),
  );
  const parts = [{ label: labels.columns, markdown: summaryOf(name, data.length, columns) }];
  for (let start = 0; start < data.length; start += ROWS_PER_PAGE) {
    const page = data.slice(start, start + ROWS_PER_PAGE);
    const lines = page.map(({ cells, row }) =>
      [String(row), ...names.map((_, column) => cellText(cells[column]))].map(escapeCell),
    );
    parts.push({
      label: labels.rows(page[0]?.row ?? 0, page.at(-1)?.row ?? 0),
      markdown: markdownTable([['Row', ...names.map(escapeCell)], ...lines], width + 1),
    });
  }
  return parts;
}

/** Every sheet of a workbook, with a note for each that is empty. */
export function workbookParts(bytes: Buffer): { parts: TablePart[]; notes: string[] } {
  const first = readWorkbook(bytes);
  const parts: TablePart[] = [];
  const notes: string[] = [];
  for (const [index, name] of first.sheets.entries()) {
    const { sheet } = index === 0 ? first : readWorkbook(bytes, name);
    const table = tableParts(name, sheet.rows, sheetLabels(name));
    parts.push(...table);
    if (table.length === 0) notes.push(`Sheet "${name}" is empty.`);
  }
  if (parts.length === 0) throw new Error('every sheet in this workbook is empty');
  return { parts, notes };
}

export function delimitedParts(text: string, name: string, isTabbed: boolean): TablePart[] {
  const parts = tableParts(name, parseCsv(text, isTabbed), TABLE_LABELS);
  if (parts.length === 0) throw new Error('this file has no rows in it');
  return parts;
}
