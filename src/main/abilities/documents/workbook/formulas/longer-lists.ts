// What else belongs to a list that has become longer: a table takes the new rows in, and formulas that stop above them are
// told of, since only their author knows whether they are to count them.
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import { movedFormula } from './book.ts';
import type { CellEdit } from '../edit.ts';
import { cellsIn, parseFormula } from './formula.ts';
import { linkedParts, withoutSharing } from '../moving/moved-lines.ts';
import { withFormulas, withReferences } from '../moving/moved-references.ts';
import { partText, stringsIn, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { placedCells } from '../placed-cells.ts';
import { overlap, parseRange, parseRef, type CellPosition, type CellRange } from '../references.ts';
import { addsUp, isCounted } from './running-formulas.ts';
import { SheetView, type HeldCell } from '../sheet-view.ts';

/** Of a range, to tell whether it begins with its list. */
const MOST_COLUMNS = 50;
const TOLD = 5;
/** "C$2:C7" ends in each row with that row, and is no total of the list. */
export const SUM_SO_FAR = /\$\d+:\$?[A-Za-z]+\d/;

/** "F9 =SUM(F2:F7)", for new numbers in F8. A new total is none of them. */
export function formulasThatStop(sheet: SheetView, changed: readonly CellPosition[]): string[] {
  const added = changed.filter(({ column, row }) => {
    const own = sheet.held({ column, row });
    const above = sheet.held({ column, row: row - 1 });
    const isNumber = (cell?: HeldCell) => cell?.formula !== undefined || typeof cell?.value === 'number';
    const isTotal = own?.formula !== undefined && addsUp(`=${own.formula}`, row);
    return !sheet.wasFilled({ column, row }) && isNumber(own) && isNumber(above) && !isTotal;
  });
  if (added.length === 0) return [];
  const stops = ({ from, to }: CellRange, cell: CellPosition) =>
    from.row < to.row &&
    added.some(
      ({ column, row }) =>
        row === to.row + 1 &&
        column >= from.column &&
        column <= to.column &&
        !(row === cell.row && column === cell.column),
    );
  return sheet.rows
    .flatMap(({ cells }) => cells)
    .flatMap((cell) => {
      const { formula } = sheet.held(cell) ?? {};
      const taken = formula ? (cellsIn(parseFormula(formula)) ?? []) : [];
      const isSoFar = (range: CellRange) => range.to.row === cell.row && SUM_SO_FAR.test(formula ?? '');
      const stopsAbove = taken.some(
        ({ sheet: other, range }) => !other && stops(range, cell) && !isSoFar(range),
      );
      return stopsAbove ? `${cell.ref} =${formula}` : [];
    })
    .slice(0, TOLD);
}

/** A list that goes on in the rows right below it. */
interface LongerList {
  /** With its headings, as it was. */
  range: CellRange;
  heading: number;
  /** Its new last row. */
  last: number;
}

interface Table {
  path: string;
  range: CellRange;
}

/** Those of Excel's own that can go on: below a row of totals nothing does. */
function tablesOf(parts: readonly ArchivePart[], sheetPath: string): Table[] {
  return linkedParts(parts, sheetPath).flatMap((path) => {
    const [table] = /table/i.test(path) ? elementsOf(partText(parts, path), 'table') : [];
    const range = table && parseRange(attribute(table, 'ref'));
    return range && !(Number(attribute(table, 'totalsRowCount')) > 0) ? { path, range } : [];
  });
}

const columnsOf = ({ from, to }: CellRange) =>
  Array.from({ length: to.column - from.column + 1 }, (_, index) => from.column + index);

/** The lists that end right above some rows: cells without an empty row or column between them. */
function listsAbove(view: SheetView, rows: ReadonlySet<number>): Omit<LongerList, 'last'>[] {
  const lists: Omit<LongerList, 'last'>[] = [];
  let top = 0;
  let last = 0;
  let filled = new Set<number>();
  for (const { row, cells } of view.rows) {
    const columns = cells.flatMap((cell) => (cell.content === '' ? [] : cell.column));
    if (columns.length === 0) continue;
    if (row !== last + 1) {
      top = row;
      filled = new Set();
    }
    for (const column of columns) filled.add(column);
    last = row;
    if (!rows.has(row + 1)) continue;
    // One without a row that names several columns begins with its first.
    const named = view.headingRow(row + 1);
    const heading = named === row ? top : named;
    for (const first of filled) {
      if (filled.has(first - 1)) continue;
      let end = first;
      while (filled.has(end + 1)) end++;
      lists.push({ heading, range: { from: { column: first, row: heading }, to: { column: end, row } } });
    }
  }
  return lists;
}

/** The lists that `edits` go on with, right below them. A row that adds a list up is none of it. */
function listsGoingOn(view: SheetView, tables: readonly Table[], edits: readonly CellEdit[]): LongerList[] {
  const given = Map.groupBy(
    edits.flatMap(({ ref, value }) => {
      const place = parseRef(ref);
      return place && value !== null && value !== '' ? { ...place, value } : [];
    }),
    ({ row }) => row,
  );
  const isOfTable = ({ range }: Pick<LongerList, 'range'>) =>
    tables.some((table) => overlap(table.range, range));
  const lists = [
    ...tables.map(({ range }) => ({ range, heading: range.from.row, isTable: true })),
    ...listsAbove(view, new Set(given.keys())).flatMap((list) =>
      isOfTable(list) ? [] : { ...list, isTable: false },
    ),
  ];
  return lists.flatMap(({ range, heading, isTable }) => {
    const heldIn = (row: number) =>
      columnsOf(range).flatMap((column) => {
        const { formula, value = null } = view.held({ column, row }) ?? {};
        return formula === undefined ? (value ?? []) : `=${formula}`;
      });
    // Words alone may be a remark, but not in a list of words.
    const isEntry = !isTable && heldIn(range.to.row).some(isCounted) ? isCounted : () => true;
    const isNext = (row: number) => {
      const values = (given.get(row) ?? [])
        .filter(({ column }) => column >= range.from.column && column <= range.to.column)
        .map(({ value }) => value);
      return (
        values.some(isEntry) && !heldIn(row).some(isEntry) && !values.some((value) => addsUp(value, row))
      );
    };
    let last = range.to.row;
    while (isNext(last + 1)) last++;
    return last > range.to.row ? { range, heading, last } : [];
  });
}

const endsWith = ({ range }: LongerList, { from, to }: CellRange) =>
  from.row < to.row &&
  to.row === range.to.row &&
  from.column <= range.to.column &&
  to.column >= range.from.column;

/** Above its first row the list has only headings, or what is of another kind, such as the words "Brought forward" above amounts. */
function takesWhole(view: SheetView, list: LongerList, range: CellRange): boolean {
  const kindOf = (column: number, row: number) => {
    const { formula, value = null } = view.held({ column, row }) ?? {};
    return formula === undefined && typeof value !== 'number' ? value !== null && 'words' : 'number';
  };
  const isFirst = (column: number) => {
    const kind = kindOf(column, range.from.row);
    for (let row = range.from.row - 1; row > list.heading; row--)
      if (kindOf(column, row) === kind) return false;
    return true;
  };
  return endsWith(list, range) && columnsOf(range).slice(0, MOST_COLUMNS).every(isFirst);
}

const withLastRow = (cells: string, row: number) => cells.replace(/\d+$/, String(row));

/** `runsOn` is for a formula that is alike in the row above: what it takes up to a row that is not fixed goes on with its copies. */
function withCellFormulas(
  xml: string,
  change: (formula: string, runsOn: boolean, ref?: string) => string,
): string {
  const above = new Map<number, { ref: string; row: number; formula: string }>();
  const pieces: string[] = [];
  let from = 0;
  let rest = 0;
  for (const { column, row, ref, content, tag, end } of placedCells(xml)) {
    rest = end;
    if (!content.includes('f>')) continue;
    const changed = withFormulas(content, (formula) => {
      const last = above.get(column);
      above.set(column, { ref, row, formula });
      const runsOn = last?.row === row - 1 && movedFormula(last.formula, last.ref, ref) === formula;
      return change(formula, runsOn, ref);
    });
    if (changed === content) continue;
    pieces.push(xml.slice(from, tag.end), changed);
    from = tag.end + content.length;
  }
  return (
    pieces.join('') +
    xml.slice(from, rest) +
    withFormulas(xml.slice(rest), (formula) => change(formula, false))
  );
}

const HOLDS_FOR_LIST = /<(?:\w+:)?(?:conditionalFormatting|dataValidation|autoFilter)\s[^<>]*>/g;

/** Filters, colours by value and drop-downs. */
const withLongerPlaces = (xml: string, longer: (cells: string) => string) =>
  xml.replace(HOLDS_FOR_LIST, (tag) =>
    tag.replace(
      /(\s(?:sq)?ref=")([^"]*)/,
      (_, name: string, places: string) => name + places.split(' ').map(longer).join(' '),
    ),
  );

interface LongerBook {
  parts: readonly ArchivePart[];
  lists: readonly LongerList[];
  /** The formulas that take the new rows in, such as "I2 =SUM(G2:G7)". */
  grown: string[];
}

/**
 * What holds for a whole list does so for its next rows, wherever it stands: tables, filters, colours by value and drop-downs, and
 * in formulas, names and charts each range that takes a whole column. `edits` are yet to be written.
 */
export function withLongerLists(
  parts: readonly ArchivePart[],
  { sheets, workbook, sharedStrings }: WorkbookLayout,
  { name, path }: SheetEntry,
  edits: readonly CellEdit[],
): LongerBook {
  const tables = tablesOf(parts, path);
  const view = new SheetView(
    withoutSharing(partText(parts, path)),
    stringsIn(partText(parts, sharedStrings)),
  );
  const lists = listsGoingOn(view, tables, edits);
  const longer = (cells: string, takes: (list: LongerList, range: CellRange) => boolean) => {
    const range = cells.includes(':') ? parseRange(cells) : null;
    const list = range && lists.find((each) => takes(each, range));
    return list ? withLastRow(cells, list.last) : cells;
  };
  const formulaIn = (own: string) => (formula: string, runsOn: boolean) =>
    withReferences(formula, own, (sheet, cells) => {
      const isOther = sheet.toLowerCase() !== name.toLowerCase() || (runsOn && !/\$\d+$/.test(cells));
      return isOther ? cells : longer(cells, (list, range) => takesWhole(view, list, range));
    });
  const grown: string[] = [];
  const toNew = (part: string, xml: string): string => {
    const sheet = sheets.find((each) => each.path === part);
    if (sheet) {
      const isOwn = part === path;
      if (!isOwn && !xml.includes(escapeXml(name))) return xml;
      const plain = withoutSharing(xml);
      const change = formulaIn(sheet.name);
      const changed = withCellFormulas(plain, (formula, runsOn, ref) => {
        const now = change(formula, runsOn);
        if (now !== formula && ref) grown.push(`${isOwn ? '' : `${sheet.name}!`}${ref} =${now}`);
        return now;
      });
      const whole = isOwn ? withLongerPlaces(changed, (cells) => longer(cells, endsWith)) : changed;
      return whole === plain ? xml : whole;
    }
    if (tables.some((table) => table.path === part))
      return xml.replace(
        /(\sref=")([^"]*)/g,
        (_, before: string, cells: string) => before + longer(cells, endsWith),
      );
    if (part !== workbook && !/\/charts\/[^/]*\.xml$/.test(part)) return xml;
    return withFormulas(xml, (formula) => formulaIn('')(formula, false));
  };
  if (lists.length === 0) return { parts, lists, grown };
  const changed = parts.map((part) => {
    if (!part.name.endsWith('.xml')) return part;
    const xml = part.data.toString('utf8');
    const now = toNew(part.name, xml);
    return now === xml ? part : { ...part, data: Buffer.from(now) };
  });
  return { parts: changed, lists, grown };
}

/** What was not asked for, and comes of new rows at the end of a list. */
export function grownNote(formulas: readonly string[]): string[] {
  if (formulas.length === 0) return [];
  const more = formulas.length > TOLD ? `; and ${formulas.length - TOLD} more` : '';
  return [`These now count the list's new rows too: ${formulas.slice(0, TOLD).join('; ')}${more}.`];
}

/** A total that leaves a new row out is wrong, and looks right. */
export function stoppingNote(formulas: readonly string[]): string[] {
  if (formulas.length === 0) return [];
  return [`These stop above the new cells, so widen them if they are to count them: ${formulas.join('; ')}.`];
}

/** What was not asked for, and belongs to new rows. */
export function goingOnNote(formulas: readonly CellEdit[]): string[] {
  if (formulas.length === 0) return [];
  return [`The list's formulas go on: ${formulas.map(({ ref, value }) => `${ref} ${value}`).join('; ')}.`];
}
