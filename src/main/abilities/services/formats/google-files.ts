// The text of a Google document, and the cells of a spreadsheet.
import { asList, asRecord, toText } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { readAmount } from '../../../../shared/documents/amount.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { type Cell, str } from '../../connections/services/arguments.ts';
import { refusal, type Refusal } from '../../connections/services/refusal.ts';
import { FIRST_DAY } from '../../documents/workbook/dates.ts';

/** All that `docText` and `docEndIndex` read, so that nothing else is sent. */
export const DOC_READ_FIELDS =
  'title,documentId,body.content(startIndex,endIndex,paragraph.elements.textRun.content,table.tableRows.tableCells.content.paragraph.elements.textRun.content,tableOfContents.content.paragraph.elements.textRun.content)';

const MAX_DEPTH = 3;
const MAX_ROWS = 200;

function paragraphText(paragraph: unknown): string {
  const runs = asList(asRecord(paragraph).elements).map((element) =>
    str(asRecord(asRecord(element).textRun).content),
  );
  return runs.join('').replace(/\n$/, '');
}

function cellText(cell: unknown): string {
  const paragraphs = asList(asRecord(cell).content).map((part) =>
    paragraphText(asRecord(part).paragraph).trim(),
  );
  return paragraphs.filter(Boolean).join(' ');
}

function contentLines(content: unknown, depth: number): string[] {
  return asList(content).flatMap((part) => {
    const { paragraph, table, tableOfContents } = asRecord(part);
    if (paragraph) return [paragraphText(paragraph)].filter(Boolean);
    if (table && depth < MAX_DEPTH) {
      const rows = asList(asRecord(table).tableRows).map((row) =>
        asList(asRecord(row).tableCells).map(cellText),
      );
      return rows.filter((cells) => cells.some(Boolean)).map((cells) => cells.join(' | '));
    }
    return tableOfContents ? contentLines(asRecord(tableOfContents).content, depth + 1) : [];
  });
}

export function docText(document: unknown): string {
  return contentLines(asRecord(asRecord(document).body).content, 0).join('\n');
}

/** Where text is added at the end of a document. */
export function docEndIndex(document: unknown): number {
  const end = Number(asRecord(asList(asRecord(asRecord(document).body).content).at(-1)).endIndex);
  return Number.isFinite(end) && end > 1 ? end - 1 : 1;
}

/** A range for a request's path. */
export function encodeRange(range: string): string | Refusal {
  return /[/\\]/.test(range)
    ? refusal(`a sheet name with a slash cannot be used here: "${range}"`)
    : encodeURIComponent(range);
}

function cellsOf(values: unknown): string[][] {
  return asList(values).map((row) => asList(row).map(str));
}

export function describeValues(values: unknown, label: string): string {
  const rows = cellsOf(values);
  if (rows.length === 0) return `${label}: empty.`;
  const more = rows.length - MAX_ROWS;
  return [
    `${label} — ${counted(rows.length, 'row')}:`,
    ...rows.slice(0, MAX_ROWS).map((cells, at) => `${at + 1}. ${cells.join(' | ')}`),
    ...(more > 0 ? [`… ${more} more rows`] : []),
  ].join('\n');
}

/** Sheets reads a cell as if it were typed, and would take the zeros of a phone number and the end of a long code. */
const IDENTIFIER = /^(?:0\d+|\+\d[\d ()-]*|\d{16,})$/;

/** As the cell has to be typed to hold what it says. */
export function typedCell(cell: Cell): Cell {
  return IDENTIFIER.test(cell.trim()) ? `'${cell.trim()}` : cell;
}

const NUMERIC_DATE = /^(\d{1,4})[-/.](\d{1,2})[-/.](\d{1,4})$/;
const CLOCK = /^(\d{1,2}):(\d\d)(?::(\d\d))?$/;

/** The numbers that a date or a time may be stored as. Which of "1/2/2025" is the month depends on the sheet. */
function serialsOf(written: string): number[] {
  const [, hours, minutes, seconds = 0] = CLOCK.exec(written) ?? [];
  if (hours) return [(Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)) / 86_400];
  const serial = (year: number, month: number, day: number) =>
    (Date.UTC(year, month - 1, day) - FIRST_DAY) / DAY_MS;
  const [, first = 0, second = 0, third = 0] = NUMERIC_DATE.exec(written)?.map(Number) ?? [];
  if (first > 31) return [serial(first, second, third)];
  if (first) return [serial(third, second, first), serial(third, first, second)];
  const named = /\p{L}{3}/u.test(written) && /\d{4}/.test(written) ? new Date(written) : null;
  if (!named || Number.isNaN(named.getTime())) return [];
  return [serial(named.getFullYear(), named.getMonth() + 1, named.getDate())];
}

/** Sheets gives what it made of a typed cell: 0.5 for "50%", 12.5 for "£12.50", and the day's number for a date. */
function isSameCell(written: string, found: string): boolean {
  const typed = written.trim().replace(/^'/, '');
  if (typed.toLowerCase() === found.toLowerCase()) return true;
  if (typed.startsWith('='))
    return typed.replace(/\s/g, '').toLowerCase() === found.replace(/\s/g, '').toLowerCase();
  if (!found || !Number.isFinite(Number(found)) || IDENTIFIER.test(typed)) return false;
  const amount = readAmount(typed);
  const value = amount && (amount.unit === '%' ? amount.value / 100 : amount.value);
  return [...serialsOf(typed), ...(value === null ? [] : [value])].some(
    (possible) => Math.abs(possible - Number(found)) < 1e-6,
  );
}

/** Whether every written cell reads back. Sheets leaves out the empty ones at the end of a row. */
export function sameCells(written: readonly (readonly Cell[])[], readBack: unknown): boolean {
  const found = asList(readBack).map((row) => asList(row).map((cell) => toText(cell).trim()));
  return written.every((row, y) => row.every((cell, x) => isSameCell(cell, found[y]?.[x] ?? '')));
}
