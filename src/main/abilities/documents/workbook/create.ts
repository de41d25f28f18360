// Builds a new workbook, with a header row that stands out, stays in view and can be filtered by.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { builtInFormat } from './cell-styles.ts';
import { cellElement, isFormula } from './cells.ts';
import { newCells, shownText, type NewCell } from './new-cells.ts';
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
/** How many characters fit beside each other on an upright page. */
const UPRIGHT_PAGE = 90;
const ROWS_ON_PAGE = 45;
/** Positions in the styles below. Beside a column of numbers, which end at its right, texts stand off a little. */
const STYLES = { header: 1, apart: 2, headerApart: 3 };
const FIRST_LOOK = 4;
const FIRST_OWN_LOOK = 164;

const PLAIN_FORMAT = 'fontId="0" fillId="0" borderId="0"';

/** The number formats that a workbook's cells need, each a style of its own. */
class Looks {
  readonly #looks: string[] = [];

  /** The attribute of a cell that has this format. */
  styleOf(look: string): string {
    if (!look) return '';
    const known = this.#looks.indexOf(look);
    return ` s="${FIRST_LOOK + (known >= 0 ? known : this.#looks.push(look) - 1)}"`;
  }

  stylesXml(isFromRight: boolean): string {
    const ids = this.#looks.map((look, index) => builtInFormat(look) ?? FIRST_OWN_LOOK + index);
    const own = this.#looks.flatMap((look, index) =>
      builtInFormat(look) !== undefined
        ? []
        : `<numFmt numFmtId="${ids[index]}" formatCode="${escapeXml(look)}"/>`,
    );
    const styles = ids.map((id) => `<xf numFmtId="${id}" ${PLAIN_FORMAT} xfId="0" applyNumberFormat="1"/>`);
    const header =
      'numFmtId="0" fontId="1" fillId="2" borderId="0" xfId="0" applyFont="1" applyFill="1" applyAlignment="1"';
    const apart = `horizontal="${isFromRight ? 'right' : 'left'}" indent="1"`;
    return [
      `<styleSheet xmlns="${SPREADSHEET}">`,
      own.length > 0 ? `<numFmts count="${own.length}">${own.join('')}</numFmts>` : '',
      '<fonts count="2"><font><sz val="11"/><color theme="1"/><name val="Calibri"/></font>',
      '<font><b/><sz val="11"/><color rgb="FFFFFFFF"/><name val="Calibri"/></font></fonts>',
      '<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>',
      '<fill><patternFill patternType="solid"><fgColor rgb="FF2F5496"/><bgColor indexed="64"/></patternFill></fill></fills>',
      '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>',
      `<cellStyleXfs count="1"><xf numFmtId="0" ${PLAIN_FORMAT}/></cellStyleXfs>`,
      `<cellXfs count="${FIRST_LOOK + styles.length}"><xf numFmtId="0" ${PLAIN_FORMAT} xfId="0"/>`,
      `<xf ${header}><alignment vertical="center"/></xf>`,
      `<xf numFmtId="0" ${PLAIN_FORMAT} xfId="0" applyAlignment="1"><alignment ${apart}/></xf>`,
      `<xf ${header}><alignment ${apart} vertical="center"/></xf>`,
      `${styles.join('')}</cellXfs></styleSheet>`,
    ].join('');
  }
}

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

/** In characters. A bold heading takes more room. */
function columnWidths(rows: readonly (readonly NewCell[])[]): number[] {
  const count = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  return Array.from({ length: count }, (_, column) => {
    const longest = rows.reduce((length, row, index) => {
      const shown = row[column] ? shownText(row[column]).length : 0;
      return Math.max(length, index === 0 ? shown + Math.floor(shown / 8) : shown);
    }, 0);
    return clamp(longest + COLUMN_WIDTH.margin, COLUMN_WIDTH.least, COLUMN_WIDTH.most);
  });
}

/** Whether each column begins right beside numbers. */
function standApart(rows: readonly (readonly NewCell[])[], count: number): boolean[] {
  const shown = ({ value, result }: NewCell) => (isFormula(value) ? result : value);
  const has = (column: number, type: string) => {
    const held = rows.slice(1).flatMap((row) => (row[column] ? (shown(row[column]) ?? '') || [] : []));
    return held.filter((value) => typeof value === type).length > held.length / 2;
  };
  return Array.from(
    { length: count },
    (_, column) => column > 0 && has(column - 1, 'number') && !has(column, 'number'),
  );
}

function columnsXml(widths: readonly number[]): string {
  const columns = widths.map(
    (width, index) => `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`,
  );
  return columns.length > 0 ? `<cols>${columns.join('')}</cols>` : '';
}

function rowXml(cells: readonly NewCell[], row: number, looks: Looks, apart: readonly boolean[]): string {
  const written = cells.map(({ value, result, format }, column) => {
    const isApart = apart[column] && typeof value === 'string' && value !== '';
    const style = isApart && !format ? ` s="${STYLES.apart}"` : looks.styleOf(format);
    return cellElement(toRef(column + 1, row), style, value, result);
  });
  return `<row r="${row}">${written.join('')}</row>`;
}

function headerXml(cells: readonly NewCell[], apart: readonly boolean[]): string {
  const written = cells.map(({ value, result }, column) => {
    const style = ` s="${apart[column] ? STYLES.headerApart : STYLES.header}"`;
    return cellElement(toRef(column + 1, 1), style, value, result);
  });
  return `<row r="1" ht="18" customHeight="1">${written.join('')}</row>`;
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

const isFromRight = (rows: Grid) => isRtl(rows.flat().join(' '));

function sheetXml(rows: Grid, cells: readonly (readonly NewCell[])[], looks: Looks): string {
  const widths = columnWidths(cells);
  const orientation = sum(widths) > UPRIGHT_PAGE ? 'landscape' : 'portrait';
  const hasHeader = rows.length > 1;
  const apart = standApart(cells, widths.length);
  // The first column of an Arabic table is its rightmost.
  const direction = isFromRight(rows) ? ' rightToLeft="1"' : '';
  const view = hasHeader
    ? `<sheetView${direction} workbookViewId="0"><pane ySplit="1" topLeftCell="A2" activePane="bottomLeft" state="frozen"/></sheetView>`
    : `<sheetView${direction} workbookViewId="0"/>`;
  return [
    `<worksheet xmlns="${SPREADSHEET}"><sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>`,
    `<sheetViews>${view}</sheetViews><sheetFormatPr defaultRowHeight="15"/>`,
    columnsXml(widths),
    '<sheetData>',
    ...cells.map((row, index) =>
      index === 0 && hasHeader ? headerXml(row, apart) : rowXml(row, index + 1, looks, apart),
    ),
    '</sheetData>',
    hasHeader && widths.length > 0
      ? `<autoFilter ref="A1:${toRef(widths.length, filteredRows(rows))}"/>`
      : '',
    // Printed, all columns are on one page.
    `<pageSetup orientation="${orientation}" fitToHeight="0"/>`,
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

/** Where the rows do not fit on a page, each page names the columns. */
function headingsToPrint(sheets: readonly NewSheet[], names: readonly string[]): string {
  const titles = sheets.flatMap(({ rows }, index) => {
    const sheet = `'${(names[index] ?? '').replaceAll("'", "''")}'`;
    const name = `<definedName name="_xlnm.Print_Titles" localSheetId="${index}">`;
    return rows.length > ROWS_ON_PAGE ? `${name}${escapeXml(sheet)}!$1:$1</definedName>` : [];
  });
  return titles.length > 0 ? `<definedNames>${titles.join('')}</definedNames>` : '';
}

/** Throws when a cell cannot be written. */
export async function createWorkbook(given: readonly NewSheet[]): Promise<Buffer> {
  const sheets = given.length > 0 ? given : [{ name: 'Sheet1', rows: [] }];
  const names = sheetNames(sheets);
  const entries = names.map(
    (name, index) => `<sheet name="${escapeXml(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`,
  );
  const looks = new Looks();
  const filled = await newCells(sheets.map(({ rows }, index) => ({ name: names[index] ?? '', rows })));
  const drawn = sheets.map(({ rows }, index) => sheetXml(rows, filled[index] ?? [], looks));
  const hasFormulas = filled.flat(2).some(({ value }) => isFormula(value));
  const workbook = [
    `<workbook xmlns="${SPREADSHEET}" xmlns:r="${OFFICE_RELATIONS}"><sheets>${entries.join('')}</sheets>`,
    headingsToPrint(sheets, names),
    hasFormulas ? '<calcPr fullCalcOnLoad="1"/>' : '',
    '</workbook>',
  ].join('');
  const parts: [name: string, xml: string][] = [
    ['[Content_Types].xml', contentTypes(sheets.length)],
    ['_rels/.rels', relationships([['officeDocument', 'xl/workbook.xml']])],
    ['xl/workbook.xml', workbook],
    [
      'xl/_rels/workbook.xml.rels',
      relationships([
        ...sheets.map((_, index) => ['worksheet', `worksheets/sheet${index + 1}.xml`] as const),
        ['styles', 'styles.xml'],
      ]),
    ],
    ['xl/styles.xml', looks.stylesXml(sheets.some(({ rows }) => isFromRight(rows)))],
    ...drawn.map((xml, index): [string, string] => [`xl/worksheets/sheet${index + 1}.xml`, xml]),
  ];
  return writeArchive(parts.map(([name, xml]) => ({ name, data: Buffer.from(DECLARATION + xml) })));
}
