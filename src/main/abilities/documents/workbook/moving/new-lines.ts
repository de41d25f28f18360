// What new rows and columns have of the place that they come to.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import type { CellEdit } from '../edit.ts';
import type { LineChange } from './moved-references.ts';
import { stringsIn, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { placedCells } from '../placed-cells.ts';
import { partText } from '../../formats/document-package.ts';
import { attribute } from '../../formats/xml.ts';
import { filledPlaces } from '../references.ts';
import { addsUp, isCounted } from '../formulas/running-formulas.ts';
import { SheetView } from '../sheet-view.ts';

export interface Change {
  parts: readonly ArchivePart[];
  layout: WorkbookLayout;
  sheet: SheetEntry;
}

/** The column whose look a new one takes: the neighbour that holds more of what it is filled with, numbers or words. */
export function columnLike(xml: string, { first }: LineChange, edits: readonly CellEdit[]): number {
  const values = filledPlaces(edits).filter(({ column }) => column === first);
  const isOfNumbers = values.filter(({ value }) => isCounted(value)).length * 2 > values.length;
  const alike = (column: number) =>
    Array.from(placedCells(xml)).filter(
      (cell) =>
        cell.column === column &&
        cell.content !== '' &&
        /^(?:n|)$/.test(attribute(cell.tag, 't')) === isOfNumbers,
    ).length;
  return first > 1 && (values.length === 0 || alike(first - 1) >= alike(first)) ? first - 1 : first;
}

/** New rows right below a heading begin its list. A lone text is a heading itself, and a total no part of the list. */
export function withOpening(
  { parts, layout, sheet }: Change,
  change: LineChange,
  edits: readonly CellEdit[],
): LineChange {
  const { axis, first, count, isRemoval } = change;
  const given = filledPlaces(edits).filter(({ row }) => row >= first && row < first + count);
  const isEntry = given.length > 1 || given.some(({ value }) => isCounted(value));
  const isTotal = given.some(({ value }) => addsUp(value, first + count - 1));
  if (axis === 'column' || isRemoval || !isEntry || isTotal) return change;
  const view = new SheetView(partText(parts, sheet.path), stringsIn(partText(parts, layout.sharedStrings)));
  return { ...change, opens: (column) => view.beginsList({ column, row: first }) };
}
