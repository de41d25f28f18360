// Names and tables in formulas: they stand for cells, and are written as such before a formula is read.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { partText } from '../../formats/document-package.ts';
import { attribute, decodeEntities, elementsOf } from '../../formats/xml.ts';
import { tablesOf, type WorkbookLayout } from '../package.ts';
import { columnLetters, contains, inSheet, type CellPosition, type CellRange } from '../references.ts';

interface Table {
  sheet: string;
  range: CellRange;
  headerRows: number;
  totalRows: number;
  /** In lower case. */
  columns: string[];
}

export interface NamedCells {
  /** By its name in lower case. One that holds on a single sheet has the sheet's number before it. */
  names: ReadonlyMap<string, string>;
  tables: ReadonlyMap<string, Table>;
}

const OWN_NAME = /^_xlnm\./i;

function namesIn(workbook: string): Map<string, string> {
  const names = Array.from(elementsOf(workbook, 'definedName'), (defined) => {
    const sheet = attribute(defined, 'localSheetId');
    const name = attribute(defined, 'name');
    return [`${sheet && `${sheet}!`}${name.toLowerCase()}`, decodeEntities(defined.content)] as const;
  });
  return new Map(names.filter(([name]) => !OWN_NAME.test(name.replace(/^\d+!/, ''))));
}

const tablesIn = (parts: readonly ArchivePart[], { sheets }: WorkbookLayout): Map<string, Table> =>
  new Map(
    sheets.flatMap(({ name, path }) =>
      tablesOf(parts, path).map(({ xml, table, range }): [string, Table] => [
        (attribute(table, 'displayName') || attribute(table, 'name')).toLowerCase(),
        {
          sheet: name,
          range,
          headerRows: Number(attribute(table, 'headerRowCount') || 1),
          totalRows: Number(attribute(table, 'totalsRowCount') || 0),
          columns: Array.from(elementsOf(xml, 'tableColumn'), (column) =>
            attribute(column, 'name').toLowerCase(),
          ),
        },
      ]),
    ),
  );

export function namedCellsIn(parts: readonly ArchivePart[], layout: WorkbookLayout): NamedCells {
  return { names: namesIn(partText(parts, layout.workbook)), tables: tablesIn(parts, layout) };
}

/** The cells of "Sales[[#This Row],[Price]]" in a row; null for what is no column of the table. */
function cellsOfTable(
  { sheet, range, headerRows, totalRows, columns }: Table,
  inside: string,
  row: number,
): string | null {
  const pieces = inside.startsWith('[')
    ? Array.from(inside.matchAll(/\[((?:[^\]']|'.)*)\]/g), ([, piece = '']) => piece)
    : [inside];
  const items = pieces.filter((piece) => piece.startsWith('#')).map((piece) => piece.toLowerCase());
  const wanted = pieces
    .filter((piece) => piece && !piece.startsWith('#'))
    .map((piece) => columns.indexOf(piece.replace(/'(.)/g, '$1').toLowerCase()));
  if (wanted.includes(-1) || items.length > 1) return null;
  const first = { top: range.from.row, data: range.from.row + headerRows };
  const last = { data: range.to.row - totalRows, bottom: range.to.row };
  const rows: Record<string, [number, number]> = {
    '#this row': [row, row],
    '#all': [first.top, last.bottom],
    '#headers': [first.top, first.data - 1],
    '#totals': [last.data + 1, last.bottom],
    '#data': [first.data, last.data],
  };
  const [from, to] = rows[items[0] ?? '#data'] ?? [0, 0];
  if (from < 1 || to < from) return null;
  const column = (index: number) => columnLetters(range.from.column + index);
  const [start = 0, end = wanted.length > 0 ? start : columns.length - 1] = wanted;
  const cells =
    start === end && from === to ? `${column(start)}${from}` : `${column(start)}${from}:${column(end)}${to}`;
  return inSheet(sheet) + cells;
}

const WORD = String.raw`[\p{L}_\\][\p{L}\p{N}_.\\]*`;
const BY_NAME = new RegExp(
  String.raw`"(?:[^"]|"")*"|'(?:[^']|'')*'!|(?<![\p{L}\p{N}_.!\]$])(?<table>${WORD})?\[(?<inside>(?:[^\[\]']|'.|\[(?:[^\[\]']|'.)*\])*)\]|(?<![\p{L}\p{N}_.!\]$])(?<name>${WORD})(?![\p{L}\p{N}_.(!\[:])`,
  'giu',
);
const MAX_NESTED = 5;

interface FormulaPlace extends CellPosition {
  sheet: number;
  sheetName: string;
}

/** The formula with the cells in place of their names. Names that it cannot tell stay. */
export function withCells(formula: string, { names, tables }: NamedCells, at: FormulaPlace): string {
  if (names.size === 0 && tables.size === 0) return formula;
  const tableAround = ({ sheetName, ...place }: FormulaPlace) =>
    tables.values().find(({ sheet, range }) => sheet === sheetName && contains(range, place));
  const resolve = (text: string, nested: number): string =>
    text.replace(BY_NAME, (written: string, ...found: unknown[]) => {
      const { table, inside, name = '' } = found.at(-1) as Record<string, string | undefined>;
      if (inside !== undefined) {
        // Inside a table its own name may be left out.
        const known = table ? tables.get(table.toLowerCase()) : tableAround(at);
        return (known && cellsOfTable(known, inside, at.row)) ?? written;
      }
      const meant = name && (names.get(`${at.sheet}!${name.toLowerCase()}`) ?? names.get(name.toLowerCase()));
      if (!meant || nested >= MAX_NESTED) return written;
      const plain = resolve(meant, nested + 1);
      return /[-+*/&=<>^ ]/.test(plain.replace(/'[^']*'/g, '')) ? `(${plain})` : plain;
    });
  return resolve(formula, 0);
}
