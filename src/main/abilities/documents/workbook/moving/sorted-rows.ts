// Sorts the rows of a list. Each goes to its new place whole: its looks and height, comments, links and pictures with it. What a
// formula elsewhere takes from a row, it still takes from that row afterwards.
import { putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { partText } from '../../formats/document-package.ts';
import { attribute } from '../../formats/xml.ts';
import { readCell, type CellValue } from '../cells.ts';
import { followedFormula, withOthersFollowed, withPlacesFollowed, type ShiftOf } from './moved-cells.ts';
import { placed, withoutSharing } from './moved-lines.ts';
import { withFormulas, withReferences } from './moved-references.ts';
import { stringsIn, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { placedRows, type PlacedCell, type PlacedRow } from '../placed-cells.ts';
import {
  columnLetters,
  overlap,
  parseRange,
  toRef,
  type CellPosition,
  type CellRange,
} from '../references.ts';

export interface SortOrder {
  /** Without the heading and the totals. */
  range: CellRange;
  by: readonly { column: number; isDescending: boolean }[];
}

type Moves = ReadonlyMap<number, number>;

const BY_WORDS = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

/** Numbers come before words, and empty cells last, whichever way the rest is sorted. */
function compared(one: CellValue, other: CellValue, isDescending: boolean): number {
  const rank = (value: CellValue) => (value === null || value === '' ? 3 : typeof value === 'number' ? 0 : 1);
  if (rank(one) !== rank(other))
    return rank(one) === 3 || rank(other) === 3
      ? rank(one) - rank(other)
      : (rank(one) - rank(other)) * (isDescending ? -1 : 1);
  const order =
    typeof one === 'number' && typeof other === 'number'
      ? one - other
      : BY_WORDS.compare(String(one ?? ''), String(other ?? ''));
  return isDescending ? -order : order;
}

/** From the number of each row to its new one. */
function movesOf(rows: readonly PlacedRow[], { range, by }: SortOrder, strings: readonly string[]): Moves {
  const numbers = Array.from(
    { length: range.to.row - range.from.row + 1 },
    (_, index) => range.from.row + index,
  );
  const values = new Map(
    rows.map(({ row, cells }) => [
      row,
      new Map(cells.map((cell) => [cell.column, readCell(cell, strings).value])),
    ]),
  );
  const valueAt = (row: number, column: number) => values.get(row)?.get(column) ?? null;
  const sorted = numbers.toSorted((one, other) => {
    for (const { column, isDescending } of by) {
      const order = compared(valueAt(one, column), valueAt(other, column), isDescending);
      if (order !== 0) return order;
    }
    return one - other;
  });
  return new Map(sorted.map((row, index) => [row, range.from.row + index]));
}

/** Ranges of more rows stay. */
const shiftsOf =
  ({ range }: SortOrder, moves: Moves): ShiftOf =>
  ({ from, to }) => {
    const isInside = from.column >= range.from.column && to.column <= range.to.column;
    return from.row === to.row && isInside ? (moves.get(from.row) ?? from.row) - from.row : 0;
  };

/** Throws where a row counts with others of its list, as a running balance does. */
function refuseOthers(formula: string, sheet: string, at: CellPosition, { range }: SortOrder): void {
  withReferences(formula, sheet, (name, cells) => {
    const taken = parseRange(cells.replaceAll('$', ''));
    const isOwn = taken && name.toLowerCase() === sheet.toLowerCase() && overlap(taken, range);
    const isWhole = taken && taken.from.row <= range.from.row && taken.to.row >= range.to.row;
    if (isOwn && !isWhole && !(taken.from.row === at.row && taken.to.row === at.row))
      throw new Error(
        `${toRef(at.column, at.row)} counts with other rows of the list (${cells}), so it would be wrong after sorting. Leave totals out of "range"; a running balance cannot be sorted.`,
      );
    return cells;
  });
}

/** Where rows take turns in their look, such as white and grey, the looks stay where they are. */
function takeTurns(rows: readonly PlacedRow[]): boolean {
  const looks = rows.map(({ cells }) =>
    cells.map(({ column, tag }) => `${column}:${attribute(tag, 's')}`).join(' '),
  );
  return looks.length > 2 && looks[0] !== looks[1] && looks.every((look, index) => look === looks[index % 2]);
}

function withCellsSorted(
  xml: string,
  sheet: string,
  order: SortOrder,
  strings: readonly string[],
): { xml: string; moves: Moves } {
  const { range } = order;
  const rows = Array.from(placedRows(xml)).filter(({ row }) => row >= range.from.row && row <= range.to.row);
  const moves = movesOf(rows, order, strings);
  const isInside = ({ column }: CellPosition) => column >= range.from.column && column <= range.to.column;
  const isWhole = rows.every(({ cells }) => cells.every((cell) => isInside(cell) || !cell.content));
  const keepsLooks = takeTurns(rows);
  const from = new Map(Array.from(moves, ([old, news]) => [news, old]));
  const rowAt = (row: number) => rows.find((each) => each.row === row);

  const shiftOf = shiftsOf(order, moves);
  const followed = (text: string, at?: CellPosition) =>
    withFormulas(text, (formula) => followedFormula(formula, sheet, sheet, shiftOf, at));

  function written(cell: PlacedCell, row: number): string {
    refuseOthers(
      /<(?:\w+:)?f[\s>]/.test(cell.content) ? (readCell(cell, strings).formula ?? '') : '',
      sheet,
      cell,
      order,
    );
    const style = keepsLooks ? rowAt(row)?.cells.find(({ column }) => column === cell.column) : undefined;
    const attributes = style
      ? cell.attributes.replace(/(\bs\s*=\s*["'])\d+/, `$1${attribute(style.tag, 's') || 0}`)
      : cell.attributes;
    const opening = placed(cell.tag.name, attributes, toRef(cell.column, row), cell.tag.kind === 'empty');
    return cell.tag.kind === 'empty' ? opening : `${opening}${followed(cell.content)}</${cell.tag.name}>`;
  }

  const news = Array.from(from, ([row, old]) => {
    const [source, own] = [rowAt(old), rowAt(row)];
    const like = (isWhole ? source : own) ?? source;
    if (!like) return '';
    const cells = [
      ...(source?.cells ?? []).filter((cell) => isWhole || isInside(cell)),
      ...(isWhole ? [] : (own?.cells ?? []).filter((cell) => !isInside(cell))),
    ].toSorted((one, other) => one.column - other.column);
    const inside = cells.map((cell) =>
      isWhole || isInside(cell) ? written(cell, row) : followed(xml.slice(cell.start, cell.end), cell),
    );
    return `${placed(like.tag.name, like.tag.attributes, String(row), false)}${inside.join('')}</${like.tag.name}>`;
  });
  const [first, last] = [rows[0], rows.at(-1)];
  if (!first || !last) return { xml, moves };
  const end = xml.search(/<\/(?:\w+:)?sheetData>/);
  const others = (start: number, stop: number) => followed(xml.slice(start, stop));
  const all = [others(0, first.start), ...news, others(last.end, end), xml.slice(end)];
  return { xml: all.join(''), moves };
}

export function withRowsSorted(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  order: SortOrder,
): ArchivePart[] {
  const strings = stringsIn(partText(parts, layout.sharedStrings));
  const { xml, moves } = withCellsSorted(
    withoutSharing(partText(parts, sheet.path)),
    sheet.name,
    order,
    strings,
  );
  const shiftOf = shiftsOf(order, moves);
  const placed = withPlacesFollowed(xml, shiftOf, (joined, cells) => {
    if (joined.from.row < joined.to.row && overlap(joined, order.range))
      throw new Error(`${cells} are joined over several rows, which sorting would tear apart`);
  });
  return withOthersFollowed(putPart(parts, sheet.path, Buffer.from(placed)), layout, sheet, shiftOf);
}

/** "rows 5 to 10 by column D". */
export const sortNote = ({ range, by }: SortOrder) =>
  `Sorted rows ${range.from.row} to ${range.to.row} by column ${by.map(({ column, isDescending }) => columnLetters(column) + (isDescending ? ', the largest first' : '')).join(', then ')}. Each row went along whole, with its looks, comments and links.`;
