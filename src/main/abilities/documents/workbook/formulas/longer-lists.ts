// Rows that are written right below a list belong to it, wherever something takes the whole of a column: formulas, names, charts,
// tables, filters, pivot tables and colours by value. Formulas that take only the last rows are told of, since only their author
// knows whether they are to count the new ones.
import { listNote } from '../../../../../shared/text/strings.ts';
import { partText, withPartChanged } from '../../formats/document-package.ts';
import { attribute } from '../../formats/xml.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import type { CellValue } from '../cells.ts';
import type { CellEdit } from '../edit.ts';
import { withCellFormulas, withOtherFormulas, withoutSharing } from '../moving/moved-lines.ts';
import { SUM_SO_FAR, withReferences } from '../moving/moved-references.ts';
import { stringsIn, tablesOf, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { withPivotSources } from '../pivots.ts';
import { filledPlaces, parseRange, type CellPosition, type CellRange } from '../references.ts';
import { addsUp, isCounted } from './running-formulas.ts';
import { SheetView } from '../sheet-view.ts';

/** Of a range, to tell whether it begins with its list. */
const MOST_COLUMNS = 50;
const TOLD = 5;
/** Finds the last of the rows that `edits` add right below a range. A remark and a total are none. */
function lastRowOf(view: SheetView, edits: readonly CellEdit[]): (range: CellRange) => number {
  const given = Map.groupBy(filledPlaces(edits), ({ row }) => row);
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
    // A word alone may be a remark, but not in a list of words.
    const isEntry = valuesIn(to.row).some(isCounted) ? isCounted : (value: CellValue) => value !== null;
    const isNext = (row: number) => {
      const own = (given.get(row) ?? []).filter(({ column }) => column >= first && column <= last);
      const isNew = own.length > 1 || own.some(({ value }) => isEntry(value));
      return isNew && !valuesIn(row).some(isEntry) && !own.some(({ value }) => addsUp(value, row));
    };
    let end = to.row;
    while (isNext(end + 1)) end++;
    return end;
  };
}

const HOLDS_FOR_LIST =
  /<(?:\w+:)?(?:conditionalFormatting|dataValidation|autoFilter|table|worksheetSource)\s[^<>]*>/g;

/** Filters, colours by value, drop-downs, tables and what a pivot table counts. */
const withLongerPlaces = (xml: string, longer: (cells: string) => string) =>
  xml.replace(HOLDS_FOR_LIST, (tag) =>
    tag.replace(
      /(\s(?:sq)?ref=")([^"]*)/,
      (_, name: string, places: string) => name + places.split(' ').map(longer).join(' '),
    ),
  );

/** Each such as "I2 =SUM(G2:G7)". */
interface NamedFormulas {
  /** They now take the new rows in. */
  grown: string[];
  /** They take only the last rows of the list, and not these. */
  stopping: string[];
}

/** `edits` are yet to be written. */
export function withLongerLists(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  edits: readonly CellEdit[],
): NamedFormulas & { parts: readonly ArchivePart[] } {
  const strings = stringsIn(partText(parts, layout.sharedStrings));
  const plain = withoutSharing(partText(parts, sheet.path));
  const view = new SheetView(plain, strings);
  const lastOf = lastRowOf(view, edits);
  const grown: string[] = [];
  const stopping: string[] = [];
  const longer = (cells: string, stops?: (range: CellRange) => void) => {
    const range = cells.includes(':') ? parseRange(cells) : null;
    const last = range ? lastOf(range) : 0;
    if (!range || last <= range.to.row) return cells;
    const { from, to } = range;
    const width = Math.min(to.column - from.column + 1, MOST_COLUMNS);
    const columns = Array.from({ length: width }, (_, index) => from.column + index);
    if (columns.every((column) => view.beginsList({ column, row: from.row })))
      return cells.replace(/\d+$/, String(last));
    stops?.(range);
    return cells;
  };
  const change = (own: string) => (formula: string, cell?: CellPosition & { ref: string }) => {
    const isOwn = own === sheet.name;
    const place = cell && `${isOwn ? '' : `${own}!`}${cell.ref}`;
    // A balance and a window end in each row with that row.
    const endsHere = (cells: string) => isOwn && parseRange(cells)?.to.row === cell?.row;
    const now = withReferences(formula, own, (name, cells) => {
      const isOther = name.toLowerCase() !== sheet.name.toLowerCase();
      if (isOther || (endsHere(cells) && SUM_SO_FAR.test(formula))) return cells;
      return longer(cells, () => {
        if (place && !endsHere(cells)) stopping.push(`${place} =${formula}`);
      });
    });
    if (now !== formula && place) grown.push(`${place} =${now}`);
    return now;
  };
  const others = withOtherFormulas(parts, layout, sheet, change);
  let changed = withPartChanged(others, sheet.path, (xml) => {
    const now = withLongerPlaces(withCellFormulas(plain, change(sheet.name)), (cells) => longer(cells));
    return now === plain ? xml : now;
  });
  for (const { path, table } of tablesOf(parts, sheet.path))
    // Below a row of totals nothing goes on.
    if (!(Number(attribute(table, 'totalsRowCount')) > 0))
      changed = withPartChanged(changed, path, (xml) => withLongerPlaces(xml, (cells) => longer(cells)));
  changed = withPivotSources(changed, sheet.name, (xml) => withLongerPlaces(xml, (cells) => longer(cells)));
  return { parts: changed, grown, stopping };
}

/** What was not asked for, and comes of new rows at the end of a list. */
export const grownNote = (formulas: readonly string[]) =>
  listNote("These now count the list's new rows too", formulas, TOLD, '; ');

/** A total that leaves a new row out is wrong, and looks right. */
export const stoppingNote = (formulas: readonly string[]) =>
  listNote('These stop above the new cells, so widen them if they are to count them', formulas, TOLD, '; ');

/** What was not asked for, and belongs to new rows. */
export const goingOnNote = (formulas: readonly CellEdit[]) =>
  listNote(
    "The list's formulas go on",
    formulas.map(({ ref, value }) => `${ref} ${value}`),
    TOLD,
    '; ',
  );
