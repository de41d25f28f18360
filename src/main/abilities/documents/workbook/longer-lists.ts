// What else belongs to a list that has become longer: a table takes the new rows in, and formulas that stop above them are
// told of, since only their author knows whether they are to count them.
import { posix } from 'node:path';
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { resolvePart } from '../formats/document-package.ts';
import { attribute, elementsOf } from '../formats/xml.ts';
import type { CellEdit } from './edit.ts';
import { cellsIn, parseFormula } from './formula.ts';
import { partText } from './package.ts';
import { parseRange, toRef, type CellPosition, type CellRange } from './references.ts';
import type { HeldCell, SheetView } from './sheet-view.ts';

const TOLD = 5;
/** "C$2:C7" ends in each row with that row, and is no total of the list. */
export const SUM_SO_FAR = /\$\d+:\$?[A-Za-z]+\d/;

/** "F9 =SUM(F2:F7)", for new numbers in F8. */
export function formulasThatStop(sheet: SheetView, changed: readonly CellPosition[]): string[] {
  const added = changed.filter(({ column, row }) => {
    const above = sheet.held({ column, row: row - 1 });
    const isNumber = (cell?: HeldCell) => cell?.formula !== undefined || typeof cell?.value === 'number';
    return !sheet.wasFilled({ column, row }) && isNumber(sheet.held({ column, row })) && isNumber(above);
  });
  if (added.length === 0) return [];
  const stops = ({ from, to }: CellRange) =>
    from.row < to.row &&
    added.some(({ column, row }) => row === to.row + 1 && column >= from.column && column <= to.column);
  return sheet.rows
    .flatMap(({ cells }) => cells)
    .flatMap((cell) => {
      const { formula } = sheet.held(cell) ?? {};
      const taken = formula ? (cellsIn(parseFormula(formula)) ?? []) : [];
      const isSoFar = (range: CellRange) => range.to.row === cell.row && SUM_SO_FAR.test(formula ?? '');
      const stopsAbove = taken.some(({ sheet: other, range }) => !other && stops(range) && !isSoFar(range));
      return stopsAbove ? `${cell.ref} =${formula}` : [];
    })
    .slice(0, TOLD);
}

/** A table without a row of totals goes on with what is written into an empty row right below it. */
export function withLongerTables(
  parts: readonly ArchivePart[],
  sheetPath: string,
  sheet: SheetView,
  changed: readonly CellPosition[],
): readonly ArchivePart[] {
  const folder = posix.dirname(sheetPath);
  const links = partText(parts, posix.join(folder, '_rels', `${posix.basename(sheetPath)}.rels`));
  let kept = parts;
  for (const link of elementsOf(links, 'Relationship')) {
    if (!attribute(link, 'Type').endsWith('/table')) continue;
    const path = resolvePart(folder, attribute(link, 'Target'));
    const xml = findPart(parts, path)?.toString('utf8') ?? '';
    const [table] = elementsOf(xml, 'table');
    const range = table && parseRange(attribute(table, 'ref'));
    if (!range || Number(attribute(table, 'totalsRowCount')) > 0) continue;
    const { from, to } = range;
    const columns = Array.from({ length: to.column - from.column + 1 }, (_, index) => from.column + index);
    const isNew = (row: number) =>
      changed.some((cell) => cell.row === row && columns.includes(cell.column)) &&
      !columns.some((column) => sheet.wasFilled({ column, row }));
    let last = to.row;
    while (isNew(last + 1)) last++;
    if (last === to.row) continue;
    const written = (row: number) => `ref="${toRef(from.column, from.row)}:${toRef(to.column, row)}"`;
    kept = putPart(kept, path, Buffer.from(xml.replaceAll(written(to.row), written(last))));
  }
  return kept;
}

const RULE = /<(?:\w+:)?(?:conditionalFormatting|dataValidation)\s[^<>]*>/g;

/** Colours by value and drop-downs that hold for all of a list do so for its next rows. A row that adds it up is none. */
export function withLongerRules(xml: string, sheet: SheetView, changed: readonly CellPosition[]): string {
  const rows = Map.groupBy(changed, ({ row }) => row);
  const isNext = (row: number, { from, to }: CellRange) => {
    const cells = rows.get(row)?.map((place) => sheet.held(place)) ?? [];
    const addsUp = cells.some((cell) =>
      cellsIn(parseFormula(cell?.formula ?? ''))?.some(
        ({ sheet: other, range }) => !other && range.from.row < range.to.row && range.to.row < row,
      ),
    );
    const isFilled = (column: number) => sheet.wasFilled({ column, row });
    const columns = Array.from(
      { length: Math.min(to.column - from.column, 50) + 1 },
      (_, at) => from.column + at,
    );
    return !addsUp && cells.some((cell) => typeof cell?.value === 'number') && !columns.some(isFilled);
  };
  const longer = (written: string) => {
    const range = written.includes(':') ? parseRange(written) : null;
    if (!range || range.from.row === range.to.row) return written;
    let last = range.to.row;
    while (isNext(last + 1, range)) last++;
    return last === range.to.row ? written : written.replace(/\d+$/, String(last));
  };
  return xml.replace(RULE, (tag) =>
    tag.replace(
      /(\ssqref=")([^"]*)/,
      (_, name: string, places: string) => name + places.split(' ').map(longer).join(' '),
    ),
  );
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
