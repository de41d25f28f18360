// What the model is shown of a workbook or a CSV file. Only this leaves the worker, however large the file is.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { firstOf } from '../../../../shared/text/strings.ts';
import { readArchive } from '../../../core/archive/read-zip.ts';
import type { CellRead, CellValue } from './cells.ts';
import { parseCsv, toCsv } from './csv.ts';
import { gridToMarkdown } from './grid-table.ts';
import { marksIn } from './cell-marks.ts';
import { chooseSheet, layoutOf, partsOf } from './package.ts';
import { readParts, readWorkbook, sliced, type WorkbookView } from './read.ts';
import { contains, parseRange } from './references.ts';
import { textNumbersNote } from './text-numbers.ts';

export interface AreaToShow {
  file: string;
  /** Of a workbook; the first when empty. */
  sheet?: string;
  /** Of a table that is no workbook. */
  isTabbed?: boolean;
  /** Such as "A1:H40". All of it when this is no range. */
  range: string;
  maxRows: number;
}

const FORMULAS_SHOWN = 12;
const FORMULA_CHARS = 100;

/** Each field as it is written: "0007" is no 7. */
export function showCsv(text: string, area: AreaToShow): { rows: number; columns: number; table: string } {
  const rows = parseCsv(text, area.isTabbed);
  const shown = sliced(rows, area.range);
  const table = gridToMarkdown(shown.rows, area.maxRows, shown.corner);
  return { rows: rows.length, columns: widthOfRows(rows), table };
}

/** The formulas behind results: whoever adds a row must know how the others are made. */
function formulaNote(cells: WorkbookView['cells'], range: string): string {
  const area = parseRange(range);
  const shown = cells
    .filter((cell) => !area || contains(area, cell))
    .map(({ ref, formula = '' }) => `${ref} =${cutText(formula, FORMULA_CHARS)}`);
  return firstOf(shown, FORMULAS_SHOWN, '; ');
}

const marksNote = ({ colours, notes, hidden }: ReturnType<typeof marksIn>) =>
  [
    colours && `Colours: ${colours}`,
    notes && `Notes: ${notes}`,
    hidden && `Hidden from the person: ${hidden}`,
  ]
    .filter(Boolean)
    .join('\n\n');

export function showSheet(bytes: Buffer, area: AreaToShow) {
  const parts = partsOf(bytes, readArchive);
  const { sheets, sheet, cells, outOfDate } = readParts(parts, area.sheet);
  const layout = layoutOf(parts);
  const calculated = cells.filter(({ formula }) => formula);
  const hasResult = ({ value }: CellRead) => value !== null && !outOfDate;
  // A formula without its result is no empty cell.
  for (const { column, row, formula } of calculated.filter((each) => !hasResult(each))) {
    const cells = sheet.rows[row - 1];
    if (cells) cells[column - 1] = `=${formula}`;
  }
  const { rows, corner } = sliced(sheet.rows, area.range);
  const formulas = cells.flatMap(({ formula }) => formula ?? []);
  return {
    name: sheet.name,
    used: sheet.used,
    sheets,
    outOfDate,
    table: gridToMarkdown(rows, area.maxRows, corner),
    formulas: formulaNote(calculated.filter(hasResult), area.range),
    textNumbers: textNumbersNote(rows, formulas, corner),
    marks: marksNote(marksIn(parts, layout, chooseSheet(layout.sheets, sheet.name), area.range)),
  };
}

/** What some cells hold, in the order of `refs`, and the sheet's name as it is written. */
export function cellValues(bytes: Buffer, name: string, refs: readonly string[]) {
  const { cells, sheet } = readWorkbook(bytes, name);
  const found = new Map(cells.map((cell) => [cell.ref, cell]));
  const chosen = refs.map((ref) => found.get(ref.toUpperCase()));
  return {
    sheet: sheet.name,
    values: chosen.map((cell): CellValue => cell?.value ?? null),
    /** The same, with dates as such. */
    shown: chosen.map((cell): CellValue => cell?.shown ?? null),
    /** Without their "=". */
    formulas: chosen.map((cell) => cell?.formula ?? null),
  };
}

/** A sheet as CSV text. `uncalculated` counts the formulas whose results are not in the file. */
export function sheetToCsv(bytes: Buffer, name: string) {
  const { cells, sheet } = readWorkbook(bytes, name);
  const uncalculated = cells.filter(({ value, formula }) => formula !== undefined && value === null).length;
  return { sheet: sheet.name, csv: toCsv(sheet.rows), uncalculated };
}

/** Where a workbook holds numbers as texts, sheet by sheet. */
export function textNumbersIn(bytes: Buffer): string[] {
  return readWorkbook(bytes).sheets.flatMap((name) => {
    const { cells, sheet } = readWorkbook(bytes, name);
    const formulas = cells.flatMap(({ formula }) => formula ?? []);
    const note = textNumbersNote(sheet.rows, formulas, { column: 1, row: 1 });
    return note ? `On "${name}": ${note}` : [];
  });
}
