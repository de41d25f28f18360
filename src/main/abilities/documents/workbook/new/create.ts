// Builds a new workbook, with a header row that stands out, stays in view and can be filtered by.
import { sum } from '../../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../../shared/language/direction.ts';
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import {
  contentTypes,
  DECLARATION,
  OFFICE_RELATIONS,
  relationship,
  relationships,
} from '../../formats/document-package.ts';
import type { AskedFormats } from './asked-formats.ts';
import { CellStyles } from '../cell-styles.ts';
import { cellElement, isFormula } from '../cells.ts';
import { headerOf, listsIn } from '../list-header.ts';
import type { NewCell } from './draft-book.ts';
import { newCells } from './new-cells.ts';
import { NEW_STYLES, styleAttribute } from './new-styles.ts';
import { MAX_NAME, SPREADSHEET } from '../package.ts';
import type { Grid } from '../read.ts';
import { inSheet, rangesOf, toRef } from '../references.ts';
import { designOf, type SheetDesign } from './sheet-design.ts';
import { looksNote } from './shown-looks.ts';
import { typedValue } from '../typed-text.ts';

export interface NewSheet {
  name: string;
  rows: Grid;
  formats?: AskedFormats;
}

const SHEET_TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/** More characters than that need a page on its side. */
const FITS_UPRIGHT = 90;
/** Of a page on its side. */
const ROWS_ON_PAGE = 28;
/** Of the rows above a header. With more, nothing else would be seen in a small window. */
const MOST_KEPT_IN_VIEW = 12;
/** Of a row, as it is, and with room to write. */
const HEIGHT = { usual: 15, toFill: 24 };

/** As Excel allows them, each once. */
export function sheetNames(sheets: readonly Pick<NewSheet, 'name'>[]): string[] {
  const taken = new Set<string>();
  return sheets.map((sheet, index) => {
    const fallback = `Sheet${index + 1}`;
    const allowed = (sheet.name || fallback).replace(/[[\]:*?/\\]/g, ' ').trim();
    const wanted = allowed.slice(0, MAX_NAME) || fallback;
    let name = wanted;
    for (let counter = 2; taken.has(name.toLowerCase()); counter++)
      name = `${wanted.slice(0, MAX_NAME - ` ${counter}`.length)} ${counter}`;
    taken.add(name.toLowerCase());
    return name;
  });
}

/** As workbooks number it: what documents are made for where no paper is named. */
const A4 = 9;

function columnsXml(widths: readonly number[]): string {
  const columns = widths.map(
    (width, index) => `<col min="${index + 1}" max="${index + 1}" width="${width}" customWidth="1"/>`,
  );
  return columns.length > 0 ? `<cols>${columns.join('')}</cols>` : '';
}

function rowXml(cells: readonly NewCell[], row: number, design: SheetDesign, styles: CellStyles): string {
  const first = design.lookOf(cells[0], row, 0);
  const isHeader = first.kind === 'header';
  const isDrawn = first.isBoxed || first.kind === 'first total';
  // Lines go on where cells are empty.
  const count = isDrawn || isHeader ? design.widths.length : cells.length;
  const written = Array.from({ length: count }, (_, column) => {
    const cell = cells[column];
    const isEmpty = !cell || cell.value === null || cell.value === '';
    const isPlain = !isDrawn && !isHeader && isEmpty && !cell?.format;
    const style = isPlain ? '' : styleAttribute(design.lookOf(cell, row, column), styles);
    return cellElement(toRef(column + 1, row + 1), style, cell?.value ?? null, cell?.result);
  });
  const height = isHeader ? design.headerHeight : first.isBoxed ? HEIGHT.toFill : HEIGHT.usual;
  const own = height === HEIGHT.usual ? '' : ` ht="${height}" customHeight="1"`;
  return `<row r="${row + 1}"${own}>${written.join('')}</row>`;
}

/** By its words: formulas and amounts such as "JOD 60" are written the same in every language. */
const isFromRight = (rows: Grid) => {
  const words = rows
    .flat()
    .filter((cell) => typeof cell === 'string' && !isFormula(cell) && !typedValue(cell));
  return isRtl(words.join(' '));
};

/** Such as "0047" or a phone number. */
const mayLookLikeNumber = (text: string) => /\p{N}/u.test(text) && !/\p{L}/u.test(text);

/** What is still a text here is to stay one. Excel would offer to make a number of it, and its zeros would be gone. */
function textsToKeep(cells: readonly (readonly NewCell[])[]): string {
  const places = cells.flatMap((row, index) =>
    row.flatMap(({ value }, column) =>
      typeof value === 'string' && !isFormula(value) && mayLookLikeNumber(value)
        ? { column: column + 1, row: index + 1 }
        : [],
    ),
  );
  if (places.length === 0) return '';
  return `<ignoredErrors><ignoredError sqref="${rangesOf(places).join(' ')}" numberStoredAsText="1"/></ignoredErrors>`;
}

function sheetXml(rows: Grid, cells: readonly (readonly NewCell[])[], styles: CellStyles): string {
  const header = headerOf(rows);
  // Below the last row there may be empty cells whose format was asked for.
  const given = cells.slice(0, rows.length);
  const design = designOf(given, listsIn(rows), header, isFromRight(rows));
  const { widths, listRows } = design;
  const orientation = sum(widths) > FITS_UPRIGHT ? 'landscape' : 'portrait';
  const below = header + 2;
  // The first column of an Arabic table is its rightmost.
  const direction = isFromRight(rows) ? ' rightToLeft="1"' : '';
  const isKeptInView = header >= 0 && header <= MOST_KEPT_IN_VIEW;
  const view = isKeptInView
    ? `<sheetView${direction} workbookViewId="0"><pane ySplit="${header + 1}" topLeftCell="A${below}" activePane="bottomLeft" state="frozen"/></sheetView>`
    : `<sheetView${direction} workbookViewId="0"/>`;
  return [
    `<worksheet xmlns="${SPREADSHEET}"><sheetPr><pageSetUpPr fitToPage="1"/></sheetPr>`,
    `<sheetViews>${view}</sheetViews><sheetFormatPr defaultRowHeight="${HEIGHT.usual}"/>`,
    columnsXml(widths),
    '<sheetData>',
    ...cells.map((row, index) => rowXml(row, index, design, styles)),
    '</sheetData>',
    header >= 0 && widths.length > 0
      ? `<autoFilter ref="${toRef(1, header + 1)}:${toRef(widths.length, listRows)}"/>`
      : '',
    // Printed, all columns are on one page.
    `<pageSetup paperSize="${A4}" orientation="${orientation}" fitToHeight="0"/>`,
    textsToKeep(cells),
    '</worksheet>',
  ].join('');
}

/** Where the rows do not fit on a page, each page names the columns. */
function headingsToPrint(sheets: readonly NewSheet[], names: readonly string[]): string {
  const titles = sheets.flatMap(({ rows }, index) => {
    const sheet = escapeXml(inSheet(names[index] ?? ''));
    const name = `<definedName name="_xlnm.Print_Titles" localSheetId="${index}">`;
    const header = headerOf(rows) + 1;
    return rows.length > ROWS_ON_PAGE && header > 0
      ? `${name}${sheet}$${header}:$${header}</definedName>`
      : [];
  });
  return titles.length > 0 ? `<definedNames>${titles.join('')}</definedNames>` : '';
}

/** Throws when a cell cannot be written. */
export const createWorkbook = async (given: readonly NewSheet[]): Promise<Buffer> =>
  (await workbookAndLooks(given)).bytes;

/** `looks` tells how its numbers read. */
export async function workbookAndLooks(
  given: readonly NewSheet[],
): Promise<{ bytes: Buffer; looks: string }> {
  const sheets = given.length > 0 ? given : [{ name: 'Sheet1', rows: [] }];
  const names = sheetNames(sheets);
  const entries = names.map(
    (name, index) => `<sheet name="${escapeXml(name)}" sheetId="${index + 1}" r:id="rId${index + 1}"/>`,
  );
  const styles = new CellStyles(NEW_STYLES);
  const filled = await newCells(sheets.map((sheet, index) => ({ ...sheet, name: names[index] ?? '' })));
  const drawn = sheets.map(({ rows }, index) => sheetXml(rows, filled[index] ?? [], styles));
  const hasFormulas = filled.flat(2).some(({ value }) => isFormula(value));
  const workbook = [
    `<workbook xmlns="${SPREADSHEET}" xmlns:r="${OFFICE_RELATIONS}"><sheets>${entries.join('')}</sheets>`,
    headingsToPrint(sheets, names),
    hasFormulas ? '<calcPr fullCalcOnLoad="1"/>' : '',
    '</workbook>',
  ].join('');
  const paths = sheets.map((_, index) => `worksheets/sheet${index + 1}.xml`);
  const links = [...paths.map((path) => ['worksheet', path]), ['styles', 'styles.xml']].map(
    ([type, path = ''], index) => relationship(`rId${index + 1}`, `${OFFICE_RELATIONS}/${type}`, path),
  );
  const parts: [name: string, xml: string][] = [
    [
      '[Content_Types].xml',
      contentTypes({
        'xl/workbook.xml': `${SHEET_TYPE}.sheet.main+xml`,
        'xl/styles.xml': `${SHEET_TYPE}.styles+xml`,
        ...Object.fromEntries(paths.map((path) => [`xl/${path}`, `${SHEET_TYPE}.worksheet+xml`])),
      }),
    ],
    [
      '_rels/.rels',
      relationships([relationship('rId1', `${OFFICE_RELATIONS}/officeDocument`, 'xl/workbook.xml')]),
    ],
    ['xl/workbook.xml', DECLARATION + workbook],
    ['xl/_rels/workbook.xml.rels', relationships(links)],
    ['xl/styles.xml', DECLARATION + styles.xml],
    ...drawn.map((xml, index): [string, string] => [`xl/${paths[index]}`, DECLARATION + xml]),
  ];
  return {
    bytes: writeArchive(parts.map(([name, xml]) => ({ name, data: Buffer.from(xml) }))),
    looks: looksNote(
      sheets.map(({ rows }, index) => ({ name: names[index] ?? '', rows, cells: filled[index] ?? [] })),
    ),
  };
}
