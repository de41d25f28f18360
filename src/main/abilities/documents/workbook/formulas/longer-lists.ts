// Rows that are written right below a list belong to it, wherever something takes the whole of a column: formulas, names, charts,
// tables, filters and colours by value. Formulas that take only the last rows are told of, since only their author knows whether
// they are to count the new ones.
import { attribute, elementsOf } from '../../formats/xml.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import type { CellValue } from '../cells.ts';
import type { CellEdit } from '../edit.ts';
import { cellsIn, parseFormula } from './formula.ts';
import { linkedParts, withCellFormulas, withOtherFormulas, withoutSharing } from '../moving/moved-lines.ts';
import { SUM_SO_FAR, withReferences } from '../moving/moved-references.ts';
import { partText, stringsIn, withPartChanged, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { parseRange, parseRef, type CellPosition, type CellRange } from '../references.ts';
import { addsUp, isCounted } from './running-formulas.ts';
import { SheetView, type HeldCell } from '../sheet-view.ts';

/** Of a range, to tell whether it begins with its list. */
const MOST_COLUMNS = 50;
const TOLD = 5;
const isNumber = (cell?: HeldCell) => cell?.formula !== undefined || typeof cell?.value === 'number';

/** "F9 =SUM(F2:F7)", for new numbers in F8. A new total is none of them. */
export function formulasThatStop(sheet: SheetView, changed: readonly CellPosition[]): string[] {
  const added = changed.filter(({ column, row }) => {
    const own = sheet.held({ column, row });
    const isTotal = own?.formula !== undefined && addsUp(`=${own.formula}`, row);
    const isNew = !sheet.wasFilled({ column, row }) && isNumber(own) && !isTotal;
    return isNew && isNumber(sheet.held({ column, row: row - 1 }));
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
      const { formula = '' } = sheet.held(cell) ?? {};
      const stopsAbove = (cellsIn(parseFormula(formula)) ?? []).some(
        ({ sheet: other, range }) => !other && stops(range, cell) && !isSoFar(formula, range, cell),
      );
      return stopsAbove ? `${cell.ref} =${formula}` : [];
    })
    .slice(0, TOLD);
}

const isSoFar = (formula: string, { to }: CellRange, cell?: CellPosition) =>
  to.row === cell?.row && SUM_SO_FAR.test(formula);

/** Finds the last of the rows that `edits` add right below a range. A remark and a total are none. */
function lastRowOf(view: SheetView, edits: readonly CellEdit[]): (range: CellRange) => number {
  const given = Map.groupBy(
    edits.flatMap(({ ref, value }) => {
      const place = parseRef(ref);
      return place && value !== null && value !== '' ? { ...place, value } : [];
    }),
    ({ row }) => row,
  );
  const valueAt = (place: CellPosition) => {
    const { formula, value = null } = view.held(place) ?? {};
    return formula === undefined ? value : `=${formula}`;
  };
  return ({ from, to }) => {
    if (from.row === to.row || !given.has(to.row + 1)) return to.row;
    const rows = [view.headingRow(to.row), to.row];
    const isFilled = (column: number) => rows.some((row) => view.isFilled({ column, row }));
    let [first, last] = [from.column, to.column];
    while (isFilled(first - 1)) first--;
    while (isFilled(last + 1)) last++;
    const valuesIn = (row: number) =>
      Array.from({ length: Math.min(last - first, MOST_COLUMNS) + 1 }, (_, index) =>
        valueAt({ column: first + index, row }),
      );
    // Words alone may be a remark, but not in a list of words.
    const isEntry = valuesIn(to.row).some(isCounted) ? isCounted : (value: CellValue) => value !== null;
    const isNext = (row: number) => {
      const own = (given.get(row) ?? []).filter(({ column }) => column >= first && column <= last);
      const isNew = own.some(({ value }) => isEntry(value)) && !valuesIn(row).some(isEntry);
      return isNew && !own.some(({ value }) => addsUp(value, row));
    };
    let end = to.row;
    while (isNext(end + 1)) end++;
    return end;
  };
}

const HOLDS_FOR_LIST = /<(?:\w+:)?(?:conditionalFormatting|dataValidation|autoFilter|table)\s[^<>]*>/g;

/** Filters, colours by value, drop-downs and tables. */
const withLongerPlaces = (xml: string, longer: (cells: string) => string) =>
  xml.replace(HOLDS_FOR_LIST, (tag) =>
    tag.replace(
      /(\s(?:sq)?ref=")([^"]*)/,
      (_, name: string, places: string) =>
        name +
        places
          .split(' ')
          .map((cells) => longer(cells))
          .join(' '),
    ),
  );

/** `edits` are yet to be written. Names the formulas that take the new rows in, such as "I2 =SUM(G2:G7)". */
export function withLongerLists(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  edits: readonly CellEdit[],
): { parts: readonly ArchivePart[]; grown: string[] } {
  const strings = stringsIn(partText(parts, layout.sharedStrings));
  const plain = withoutSharing(partText(parts, sheet.path));
  const view = new SheetView(plain, strings);
  const lastOf = lastRowOf(view, edits);
  const longer = (cells: string, isLeftOut?: (range: CellRange) => boolean) => {
    const range = cells.includes(':') ? parseRange(cells) : null;
    const last = range && !isLeftOut?.(range) ? lastOf(range) : 0;
    const isWhole = (column: number) => view.beginsList({ column, row: range?.from.row ?? 0 });
    const columns = Array.from({ length: MOST_COLUMNS }, (_, index) => (range?.from.column ?? 0) + index);
    const grows =
      range && last > range.to.row && columns.every((column) => column > range.to.column || isWhole(column));
    return grows ? cells.replace(/\d+$/, String(last)) : cells;
  };
  const grown: string[] = [];
  const change = (own: string) => (formula: string, cell?: CellPosition & { ref: string }) => {
    const isOwn = own === sheet.name;
    const now = withReferences(formula, own, (name, cells) =>
      name.toLowerCase() === sheet.name.toLowerCase()
        ? longer(cells, (range) => isOwn && isSoFar(formula, range, cell))
        : cells,
    );
    if (now !== formula && cell) grown.push(`${isOwn ? '' : `${own}!`}${cell.ref} =${now}`);
    return now;
  };
  const others = withOtherFormulas(parts, layout, sheet, change);
  let changed = withPartChanged(others, sheet.path, (xml) => {
    const now = withLongerPlaces(withCellFormulas(plain, change(sheet.name)), longer);
    return now === plain ? xml : now;
  });
  for (const part of linkedParts(parts, sheet.path)) {
    const [table] = /table/i.test(part) ? elementsOf(partText(parts, part), 'table') : [];
    // Below a row of totals nothing goes on.
    if (table && !(Number(attribute(table, 'totalsRowCount')) > 0))
      changed = withPartChanged(changed, part, (xml) => withLongerPlaces(xml, longer));
  }
  return { parts: changed, grown };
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
