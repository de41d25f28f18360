// Builds a new workbook, with a header row that stands out, stays in view and can be filtered by.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { cellElement, type CellValue } from './cells.ts';
import type { Grid } from './read.ts';
import { toRef } from './references.ts';

export interface NewSheet {
  name: string;
  rows: Grid;
}

const DECLARATION = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const SPREADSHEET = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const OFFICE_RELATIONS = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const PACKAGE_RELATIONS = 'http://schemas.openxmlformats.org/package/2006/relationships';
const CONTENT_TYPES = 'http://schemas.openxmlformats.org/package/2006/content-types';
const SHEET_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

const MAX_NAME = 31;
const NAME_BEFORE_COUNTER = 28;
const COLUMN_WIDTH = { least: 9, most: 60, margin: 2 };
/** Positions in the styles below. */
const HEADER_STYLE = ' s="1"';
const LARGE_NUMBER_STYLE = ' s="3"';
const LARGE_NUMBER = 1000;

const PLAIN_FORMAT = 'fontId="0" fillId="0" borderId="0"';
const STYLES = [
  `<styleSheet xmlns="${SPREADSHEET}">`,
  '<numFmts count="1"><numFmt numFmtId="164" formatCode="#,##0.###"/></numFmts>',
  '<fonts count="2"><font><sz val="11"/><color theme="1"/><name val="Calibri"/></font>',
  '<font><b/><sz val="11"/><color rgb="FFFFFFFF"/><name val="Calibri"/></font></fonts>',
  '<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>',
  '<fill><patternFill patternType="solid"><fgColor rgb="FF2F5496"/><bgColor indexed="64"/></patternFill></fill></fills>',
  '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
  `<cellStyleXfs count="1"><xf numFmtId="0" ${PLAIN_FORMAT}/></cellStyleXfs>`,
  `<cellXfs count="4"><xf numFmtId="0" ${PLAIN_FORMAT} xfId="0"/>`,
  '<xf numFmtId="0" fontId="1" fillId="2" borderId="0" xfId="0" applyFont="1" applyFill="1" applyAlignment="1"><alignment vertical="center"/></xf>',
  `<xf numFmtId="14" ${PLAIN_FORMAT} xfId="0" applyNumberFormat="1"/>`,
  `<xf numFmtId="164" ${PLAIN_FORMAT} xfId="0" applyNumberFormat="1"/></cellXfs></styleSheet>`,
].join('');

/** As Excel allows them, each once. */
export function sheetNames(sheets: readonly Pick<NewSheet, 'name'>[]): string[] {
  const taken = new Set<string>();
  return sheets.map((sheet, index) => {
    const fallback = `Sheet${index + 1}`;
    const allowed = (sheet.name || fallback).replace(/[[\]:*?/\\]/g, ' ').trim();
    let name = allowed.slice(0, MAX_NAME) || fallback;
    for (let counter = 2; taken.has(name.toLowerCase()); counter++)
      name = `${name.slice(0, NAME_BEFORE_COUNTER)} ${counter}`;
    taken.add(name.toLowerCase());
    return name;
  });
}

function columnsXml(rows: Grid, width: number): string {
  const columns = Array.from({ length: width }, (_, column) => {
    const longest = rows.reduce((length, row) => Math.max(length, String(row[column] ?? '').length), 0);
    const size = clamp(longest + COLUMN_WIDTH.margin, COLUMN_WIDTH.least, COLUMN_WIDTH.most);
    return `<col min="${column + 1}" max="${column + 1}" width="${size}" customWidth="1"/>`;
  });
  return width > 0 ? `<cols>${columns.join('')}</cols>` : '';
}

function rowXml(cells: readonly CellValue[], row: number, isHeader: boolean): string {
  const styleOf = (value: CellValue) => {
    if (isHeader) return HEADER_STYLE;
    return typeof value === 'number' && Math.abs(value) >= LARGE_NUMBER ? LARGE_NUMBER_STYLE : '';
  };
  const written = cells.map((value, index) => cellElement(toRef(index + 1, row), styleOf(value), value));
  return `<row r="${row}"${isHeader ? ' ht="18" customHeight="1"' : ''}>${written.join('')}</row>`;
}

const TOTAL = /^(?:(?:grand )?totals?|sum|(?:ال)?مجموع.*|(?:ال)?[إا]جمالي.*)\s*:?$/i;

/** The total at the bottom stays where it is when the rows above it are sorted or filtered. */
function filteredRows(rows: Grid): number {
  const last = rows.findLastIndex((row) => row.some((value) => value !== null && value !== ''));
  const isTotal = rows[last]?.some(
    (value) => typeof value === 'string' && (TOTAL.test(value.trim()) || /^=.*:/.test(value)),
  );
  if (!isTotal || last < 2) return rows.length;
  return (
    rows.findLastIndex((row, index) => index < last && row.some((value) => value !== null && value !== '')) +
    1
  );
}

function sheetXml(rows: Grid): string {
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  const hasHeader = rows.length > 1;
  // The first column of an Arabic table is its rightmost.
  const direction = isRtl(rows.flat().join(' ')) ? ' rightToLeft="1"' : '';
  const view = hasHeader
    ? `<sheetView${direction} workbookViewId="0"><pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView>`
    : `<sheetView${direction} workbookViewId="0"/>`;
  return [
    `<worksheet xmlns="${SPREADSHEET}"><sheetViews>${view}</sheetViews><sheetFormatPr defaultRowHeight="15"/>`,
    columnsXml(rows, width),
    `<sheetData>${rows.map((cells, index) => rowXml(cells, index + 1, hasHeader && index === 0)).join('')}</sheetData>`,
    hasHeader && width > 0 ? `<autoFilter ref="A1:${toRef(width, filteredRows(rows))}"/>` : '',
    '</worksheet>',
  ].join('');
}

function relationships(entries: readonly (readonly [type: string, target: string])[]): string {
  const links = entries.map(
    ([type, target], index) =>
      `<Relationship Id="rId${index + 1}" Type="${OFFICE_RELATIONS}/${type}" Target="${target}"/>`,
  );
  return `<Relationships xmlns="${PACKAGE_RELATIONS}">${links.join('')}</Relationships>`;
}

function contentTypes(sheets: number): string {
  const override = (part: string, type: string) =>
    `<Override PartName="/xl/${part}.xml" ContentType="${SHEET_TYPE}.${type}+xml"/>`;
  return [
    `<Types xmlns="${CONTENT_TYPES}">`,
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>',
    '<Default Extension="xml" ContentType="application/xml"/>',
    override('workbook', 'sheet.main'),
    override('styles', 'styles'),
    ...Array.from({ length: sheets }, (_, index) => override(`worksheets/sheet${index + 1}`, 'worksheet')),
    '</Types>',
  ].join('');
}

/** Throws when a cell cannot be written. */
export function createWorkbook(given: readonly NewSheet[]): Buffer {
  const sheets = given.length > 0 ? given : [{ name: 'Sheet1', rows: [] }];
  const entries = sheetNames(sheets).map(
    (name, index) => `<sheet name="${escapeXml(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`,
  );
  const parts: [name: string, xml: string][] = [
    ['[Content_Types].xml', contentTypes(sheets.length)],
    ['_rels/.rels', relationships([['officeDocument', 'xl/workbook.xml']])],
    [
      'xl/workbook.xml',
      `<workbook xmlns="${SPREADSHEET}" xmlns:r="${OFFICE_RELATIONS}"><sheets>${entries.join('')}</sheets></workbook>`,
    ],
    [
      'xl/_rels/workbook.xml.rels',
      relationships([
        ...sheets.map((_, index) => ['worksheet', `worksheets/sheet${index + 1}.xml`] as const),
        ['styles', 'styles.xml'],
      ]),
    ],
    ['xl/styles.xml', STYLES],
    ...sheets.map(({ rows }, index): [string, string] => [
      `xl/worksheets/sheet${index + 1}.xml`,
      sheetXml(rows),
    ]),
  ];
  return writeArchive(parts.map(([name, xml]) => ({ name, data: Buffer.from(DECLARATION + xml) })));
}
