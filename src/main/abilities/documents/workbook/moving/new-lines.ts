// What new rows and columns look like, and which joined cells go on through them: those of the place that they come to.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import type { CellEdit } from '../edit.ts';
import type { ChangeOfLook } from './moved-lines.ts';
import type { LineChange } from './moved-references.ts';
import { partText, stringsIn, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { placedCells } from '../placed-cells.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import { parseRange, parseRef, toRef } from '../references.ts';
import { addsUp, isCounted } from '../formulas/running-formulas.ts';
import { SheetView } from '../sheet-view.ts';

interface Place {
  parts: readonly ArchivePart[];
  sheet: SheetEntry;
}

interface Change extends Place {
  layout: WorkbookLayout;
}

/** The neighbour that holds more of what the new column is filled with, numbers or words; else the one before. */
function columnLike(xml: string, { first }: LineChange, edits: readonly CellEdit[]): number {
  const isNumber = (value: unknown) =>
    typeof value === 'number' || (typeof value === 'string' && /^=|^[\d.,]+$/.test(value));
  const values = edits.filter(({ ref, value }) => parseRef(ref)?.column === first && value !== null);
  const isOfNumbers = values.filter(({ value }) => isNumber(value)).length * 2 > values.length;
  const alike = (column: number) =>
    Array.from(placedCells(xml)).filter(
      (cell) =>
        cell.column === column &&
        cell.content !== '' &&
        /^(?:n|)$/.test(attribute(cell.tag, 't')) === isOfNumbers,
    ).length;
  return first > 1 && (values.length === 0 || alike(first - 1) >= alike(first)) ? first - 1 : first;
}

/**
 * A row right below joined cells, such as a name beside its two dates, belongs to them when it goes on behind the name and
 * has none of its own.
 */
function joinedAbove(xml: string, { first, count }: LineChange, edits: readonly CellEdit[]): Set<string> {
  const above = Array.from(elementsOf(xml, 'mergeCell'), (merged) => parseRange(attribute(merged, 'ref')))
    .filter((range) => range !== null)
    .filter(({ from, to }) => to.row === first - 1 && from.row < to.row);
  const written = edits
    .filter(({ value }) => value !== null && value !== '')
    .map(({ ref }) => parseRef(ref))
    .filter((place) => place !== null)
    .filter(({ row }) => row >= first && row < first + count)
    .map(({ column }) => column);
  const isNamed = above.some(({ to }) => to.column < Math.min(...written));
  const hasOwn = written.some((column) =>
    above.some(({ from, to }) => column >= from.column && column <= to.column),
  );
  const joined = written.length > 0 && isNamed && !hasOwn ? above : [];
  return new Set(joined.map(({ from, to }) => `${toRef(from.column, from.row)}:${toRef(to.column, to.row)}`));
}

/** New rows right below a heading begin its list. A lone text is a heading itself, and a total no part of the list. */
export function withOpening(
  { parts, layout, sheet }: Change,
  change: LineChange,
  edits: readonly CellEdit[],
): LineChange {
  const { axis, first, count, isRemoval } = change;
  const given = edits.filter(({ ref, value }) => {
    const { row = 0 } = parseRef(ref) ?? {};
    return row >= first && row < first + count && value !== null && value !== '';
  });
  const isEntry = given.length > 1 || given.some(({ value }) => isCounted(value));
  const isTotal = given.some(({ value }) => addsUp(value, first + count - 1));
  if (axis === 'column' || isRemoval || !isEntry || isTotal) return change;
  const view = new SheetView(partText(parts, sheet.path), stringsIn(partText(parts, layout.sharedStrings)));
  return { ...change, opens: (column) => view.beginsList({ column, row: first }) };
}

export function lookOfNew(
  { parts, sheet }: Place,
  change: LineChange,
  edits: readonly CellEdit[],
): ChangeOfLook {
  if (change.isRemoval) return {};
  const xml = partText(parts, sheet.path);
  return change.axis === 'column'
    ? { like: columnLike(xml, change, edits) }
    : { joined: joinedAbove(xml, change, edits) };
}
