// The sheets of an Excel workbook as Markdown tables.
import { said } from '../../../../shared/language/said.ts';
import { posix } from 'node:path';
import { escapeCell, markdownTable, noText, tidy, type ExtractedText } from '../extracted-text.ts';
import { DateCells } from '../workbook/dates.ts';
import { openPackage, resolvePart, type DocumentPackage } from './document-package.ts';
import { attribute, elementsOf, textOfAll, type XmlElement } from './xml.ts';

const SHEET_PART = /^xl\/worksheets\/sheet\d+\.xml$/;
/** Rows are padded to the widest, so a few far-off cells could ask for billions. */
const MAX_CELLS = 20_000_000;
const MAX_COLUMNS = 16_384;

/** By part. The numbers in the parts' names say nothing once sheets have been moved or deleted. */
function sheetNames(workbook: DocumentPackage): Map<string, string> {
  const relationships = [...elementsOf(workbook.read('xl/_rels/workbook.xml.rels'), 'Relationship')];
  const targets = new Map(
    relationships.map((link) => [attribute(link, 'Id'), resolvePart('xl', attribute(link, 'Target'))]),
  );
  const sheets = [...elementsOf(workbook.read('xl/workbook.xml'), 'sheet')];
  return new Map(
    sheets.map((sheet, index) => [
      targets.get(attribute(sheet, String.raw`\w+:id`)) ?? `xl/worksheets/sheet${index + 1}.xml`,
      attribute(sheet, 'name'),
    ]),
  );
}

/** Counted from 0; −1 for a cell without a reference. */
function columnOf(cell: XmlElement): number {
  const letters = /^[A-Z]*/.exec(attribute(cell, 'r').toUpperCase())?.[0] ?? '';
  return Array.from(letters).reduce((column, letter) => column * 26 + letter.charCodeAt(0) - 64, 0) - 1;
}

function cellValue(cell: XmlElement, sharedStrings: readonly string[], dates: DateCells): string {
  const type = attribute(cell, 't');
  const written = textOfAll(cell.content, type === 'inlineStr' ? 't' : 'v');
  if (type === 's') return sharedStrings[parseInt(written)] ?? '';
  const isNumber = written !== '' && (type === '' || type === 'n');
  const shown = isNumber && dates.shown(cell, Number(written));
  return typeof shown === 'string' ? shown : written;
}

function sheetTable(xml: string, sharedStrings: readonly string[], dates: DateCells): string {
  const rows: string[][] = [];
  let width = 0;
  for (const row of elementsOf(xml, 'row')) {
    const cells: string[] = [];
    let hasValue = false;
    for (const cell of elementsOf(row.content, 'c')) {
      const column = columnOf(cell);
      const value = escapeCell(cellValue(cell, sharedStrings, dates));
      cells[column >= 0 && column < MAX_COLUMNS ? column : cells.length] = value;
      hasValue ||= value.trim() !== '';
    }
    if (!hasValue) continue;
    width = Math.max(width, cells.length);
    if (rows.push(cells) * width > MAX_CELLS) throw new Error('a sheet has too many cells to read as text');
  }
  return rows.length > 0 ? markdownTable(rows, width) : '(empty)';
}

export function fromXlsx(bytes: Buffer): ExtractedText {
  const workbook = openPackage(bytes);
  const sharedStrings = Array.from(elementsOf(workbook.read('xl/sharedStrings.xml'), 'si'), ({ content }) =>
    textOfAll(content, 't'),
  );
  const dates = new DateCells(workbook.read('xl/styles.xml'), workbook.read('xl/workbook.xml'));
  const names = sheetNames(workbook);
  const parts = workbook.names.filter((name) => SHEET_PART.test(name)).sort();
  const sheets = parts.flatMap((part) => {
    const xml = workbook.read(part);
    return xml
      ? [`## ${names.get(part) || posix.basename(part, '.xml')}\n${sheetTable(xml, sharedStrings, dates)}`]
      : [];
  });
  if (sheets.length === 0) return noText('xlsx', said('this workbook has no sheets that could be read'));
  return { text: tidy(sheets.join('\n')), kind: 'xlsx', parts: sheets.length };
}
