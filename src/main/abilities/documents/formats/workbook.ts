// The sheets of an Excel workbook as Markdown tables.
import { said } from '../../../../shared/language/said.ts';
import { posix } from 'node:path';
import { escapeCell, markdownTable, noText, tidy, type ExtractedText } from '../extracted-text.ts';
import { DateCells } from '../workbook/dates.ts';
import { shownValue } from '../workbook/grid-table.ts';
import { stringsIn, workbookLayout, type WorkbookLayout } from '../workbook/package.ts';
import { placedRows } from '../workbook/placed-cells.ts';
import { openPackage, type DocumentPackage } from './document-package.ts';
import { attribute, textOfAll, type XmlElement } from './xml.ts';

const SHEET_PART = /^xl\/worksheets\/sheet\d+\.xml$/;
/** Rows are padded to the widest, so a few far-off cells could ask for billions. */
const MAX_CELLS = 20_000_000;

/** By part: what the workbook lists, or else what looks like a sheet. */
function sheetNames(workbook: DocumentPackage, { sheets }: WorkbookLayout): [part: string, name: string][] {
  const listed = sheets
    .filter(({ path, hasCells }) => hasCells && workbook.names.includes(path))
    .map(({ path, name }): [string, string] => [path, name]);
  const found = workbook.names.filter((name) => SHEET_PART.test(name));
  const named = listed.length > 0 ? listed : found.map((part): [string, string] => [part, '']);
  return named.sort(([first], [second]) => (first < second ? -1 : 1));
}

function cellValue(cell: XmlElement, sharedStrings: readonly string[], dates: DateCells): string {
  const type = attribute(cell, 't');
  const written = textOfAll(cell.content, type === 'inlineStr' ? 't' : 'v');
  if (type === 's') return sharedStrings[parseInt(written)] ?? '';
  const number = written === '' || (type !== '' && type !== 'n') ? NaN : Number(written);
  const shown = dates.shown(cell, number);
  // Excel writes 19.99 as "19.989999999999998". A long number without decimals may be that of a card.
  const isExact = Number.isNaN(shown) || Number.isInteger(shown);
  return isExact ? written : shownValue(shown);
}

function sheetTable(xml: string, sharedStrings: readonly string[], dates: DateCells): string {
  const rows: string[][] = [];
  let width = 0;
  for (const { cells: placed } of placedRows(xml)) {
    const cells: string[] = [];
    for (const cell of placed) cells[cell.column - 1] = escapeCell(cellValue(cell, sharedStrings, dates));
    if (!cells.some((value) => value.trim())) continue;
    width = Math.max(width, cells.length);
    if (rows.push(cells) * width > MAX_CELLS) throw new Error('a sheet has too many cells to read as text');
  }
  return rows.length > 0 ? markdownTable(rows, width) : '';
}

export function fromXlsx(bytes: Buffer, isForListener = false): ExtractedText {
  const workbook = openPackage(bytes);
  const layout = workbookLayout((name) => workbook.read(name));
  const sharedStrings = stringsIn(workbook.read(layout.sharedStrings));
  const dates = new DateCells(workbook.read(layout.styles), workbook.read(layout.workbook));
  const nothing = isForListener ? '' : '(empty)';
  const sheets = sheetNames(workbook, layout).flatMap(([part, name]) => {
    const xml = workbook.read(part);
    return xml
      ? [`## ${name || posix.basename(part, '.xml')}\n${sheetTable(xml, sharedStrings, dates) || nothing}`]
      : [];
  });
  if (sheets.length === 0) return noText('xlsx', said('this workbook has no sheets that could be read'));
  return { text: tidy(sheets.join('\n')), kind: 'xlsx', parts: sheets.length };
}
