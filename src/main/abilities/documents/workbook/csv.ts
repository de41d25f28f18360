// Reads and writes comma- and tab-separated text.
import type { CellValue } from './cells.ts';
import type { Grid } from './read.ts';

const DELIMITERS = [',', ';', '\t', '|'];
const DELIMITER_SEARCHED_LINES = 20;

/** The one in most of the first lines. Decimals and texts hold commas too, but the names of columns seldom do. */
function delimiterOf(text: string): string {
  const lines = text.split('\n', DELIMITER_SEARCHED_LINES);
  const linesWith = (delimiter: string) => lines.filter((line) => line.includes(delimiter)).length;
  const fields = (delimiter: string) => lines.join('\n').split(delimiter).length;
  const [likeliest = ','] = DELIMITERS.toSorted(
    (one, other) => linesWith(other) - linesWith(one) || fields(other) - fields(one),
  );
  return likeliest;
}

/** An unclosed quote takes the rest of the text into its field. */
export function parseCsv(text: string, isTabbed = false): string[][] {
  const separator = isTabbed ? '\t' : delimiterOf(text);
  const rows: string[][] = [];
  let row: string[] = [];
  let field = '';
  let isQuoted = false;
  const endField = () => {
    row.push(field);
    field = '';
  };
  const endRow = () => {
    endField();
    rows.push(row);
    row = [];
  };
  for (let at = text.startsWith('\uFEFF') ? 1 : 0; at < text.length; at++) {
    const character = text.charAt(at);
    if (isQuoted) {
      if (character !== '"') field += character;
      else if (text[at + 1] === '"') {
        field += '"';
        at++;
      } else isQuoted = false;
    } else if (character === '"' && field === '') isQuoted = true;
    else if (character === separator) endField();
    else if (character === '\n') endRow();
    else if (character !== '\r') field += character;
  }
  if (field || row.length > 0) endRow();
  return rows;
}

const DAY = /^(\d\d?)([/.-])(\d\d?)\2(\d{4})(| \d\d?:\d\d(?::\d\d)?)$/;

/**
 * Days as a workbook takes them. One that is beyond the 12th tells how all of its column are written. Where none is, they could
 * mean two things and stay as they are.
 */
function withDays(rows: string[][]): string[][] {
  const isBeyond = (place: number) =>
    new Set(
      rows.flatMap((row) =>
        row.flatMap((field, column) => (Number(DAY.exec(field)?.[place]) > 12 ? column : [])),
      ),
    );
  const [dayFirst, monthFirst] = [isBeyond(1), isBeyond(3)];
  return rows.map((row) =>
    row.map((field, column) => {
      const [written, first = '', , second = '', year, time] = DAY.exec(field) ?? [];
      if (!written || dayFirst.has(column) === monthFirst.has(column)) return field;
      const [day, month] = dayFirst.has(column) ? [first, second] : [second, first];
      return `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}${time}`;
    }),
  );
}

/** What a workbook gets of such a file. A text that begins with "=" would be a formula there, and may come from anybody. */
export const rowsForWorkbook = (text: string, isTabbed: boolean, hasFormulas = false): string[][] =>
  withDays(parseCsv(text, isTabbed)).map((row) =>
    row.map((field) => {
      // Many programs write a number that is to keep its zeros as ="007".
      const [, quoted] = /^="([^"]*)"$/.exec(field) ?? [];
      return quoted ?? (field.startsWith('=') && !hasFormulas ? ` ${field}` : field);
    }),
  );

const BEYOND_ASCII = /[^\0-\u007F]/;

/** Without the mark, Excel takes the text for one in the system's old code page, and shows Arabic as nonsense. */
export function markedForExcel(csv: string): string {
  return BEYOND_ASCII.test(csv) ? `\uFEFF${csv}` : csv;
}

/** Rows are parted by CR LF, and the last one has no line break. */
export function toCsv(grid: Grid, separator = ','): string {
  const written = (value: CellValue) => {
    const text = String(value ?? '');
    const needsQuotes = /["\r\n]|^\s|\s$/.test(text) || text.includes(separator);
    return needsQuotes ? `"${text.replaceAll('"', '""')}"` : text;
  };
  return grid.map((row) => row.map(written).join(separator)).join('\r\n');
}
