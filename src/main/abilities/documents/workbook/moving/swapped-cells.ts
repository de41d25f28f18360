// Two places of a sheet change what stands in them: cells, parts of rows, or whole rows and columns. Looks, comments and links
// go along. The borders stay, since they belong to the place.
import { findPart, putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import { CellStyles } from '../cell-styles.ts';
import { readCell, type CellValue } from '../cells.ts';
import { headerOf } from '../list-header.ts';
import { withColumnSpans } from './column-widths.ts';
import { followedFormula, withOthersFollowed, withPlacesFollowed, type ShiftOf } from './moved-cells.ts';
import { linkedParts, placed, withoutSharing } from './moved-lines.ts';
import { withFormulas, withReferences } from './moved-references.ts';
import { partText, stringsIn, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { placedRows, prefixOf, type PlacedCell, type PlacedRow } from '../placed-cells.ts';
import {
  columnLetters,
  isWithin,
  MAX_COLUMN,
  MAX_ROW,
  overlap,
  parseRange,
  toRef,
  type CellPosition,
  type CellRange,
} from '../references.ts';
import { withColumnsInOrder } from './table-columns.ts';

/** Two places of the same size. Whole columns end at the last row, and whole rows at the last column. */
export interface Swap {
  one: CellRange;
  other: CellRange;
}

const isFilled = (cell: PlacedCell) => /<(?:\w+:)?(?:v|f|is)[\s/>]/.test(cell.content);

/**
 * A column goes from its headings down, whatever stands above them. A range that holds all of its columns or rows counts as
 * whole too, so that their widths or heights go along.
 */
function settled({ one, other }: Swap, rows: readonly PlacedRow[], strings: readonly string[]): Swap {
  const values: CellValue[][] = [];
  for (const { row, cells } of rows) {
    const line: CellValue[] = (values[row - 1] = []);
    for (const cell of cells) {
      const { value, formula } = readCell(cell, strings);
      line[cell.column - 1] = formula === undefined ? value : `=${formula}`;
    }
  }
  const grid = Array.from(values, (line) => Array.from(line ?? [], (value) => value ?? null));
  const heading = Math.max(0, headerOf(grid)) + 1;
  const filled = rows.flatMap(({ cells }) => cells).filter(isFilled);
  const both = [one, other];
  const isWholeColumn = both.every(
    ({ from, to }) =>
      from.row <= heading &&
      from.row === one.from.row &&
      !filled.some(({ column, row }) => column >= from.column && column <= to.column && row > to.row),
  );
  const isWholeRow = both.every((range) =>
    filled.every(
      ({ column, row }) =>
        row < range.from.row ||
        row > range.to.row ||
        (column >= range.from.column && column <= range.to.column),
    ),
  );
  const whole = ({ from, to }: CellRange): CellRange => {
    const first = to.row === MAX_ROW ? heading : from.row;
    if (isWholeColumn) return { from: { ...from, row: first }, to: { ...to, row: MAX_ROW } };
    return isWholeRow ? { from: { ...from, column: 1 }, to: { ...to, column: MAX_COLUMN } } : { from, to };
  };
  return { one: whole(one), other: whole(other) };
}

/** Cells that are joined across both places stay, such as a heading over several columns. Throws for others that would tear. */
function joinedAcross(xml: string, { one, other }: Swap): CellRange[] {
  return Array.from(elementsOf(xml, 'mergeCell'), (merged) => attribute(merged, 'ref')).flatMap((written) => {
    const joined = parseRange(written);
    const places = joined ? [one, other].filter((place) => overlap(joined, place)) : [];
    if (!joined || places.length === 0 || places.some((place) => isWithin(joined, place))) return [];
    if (places.length === 2) return [joined];
    throw new Error(`${written} are joined, and only a part of them would move`);
  });
}

const at = (place: CellPosition): CellRange => ({ from: place, to: place });

function shiftsOf({ one, other }: Swap, staying: readonly CellRange[]): ShiftOf {
  const there = { columns: other.from.column - one.from.column, rows: other.from.row - one.from.row };
  const back = { columns: -there.columns, rows: -there.rows };
  return (cells) => {
    if (staying.some((joined) => isWithin(cells, joined))) return null;
    return isWithin(cells, one) ? there : isWithin(cells, other) ? back : null;
  };
}

/** Such as a running balance, which takes the row above. */
function refuseRunning(formula: string, sheet: string, place: CellPosition): void {
  withReferences(formula, sheet, (_, cells) => {
    const taken = parseRange(cells);
    if (taken && taken.from.row === taken.to.row && Math.abs(taken.from.row - place.row) === 1)
      throw new Error(
        `${toRef(place.column, place.row)} counts with the row beside it (${cells}), so it would be wrong elsewhere — swap only the cells before it`,
      );
    return cells;
  });
}

const ROWS_OF_TURNS = [0, 1, 2, 3];

/** Whether a cell has its look from rows that take turns, such as white and grey. */
const isInTurns = ({ column, row }: CellPosition, styleAt: (place: CellPosition) => number) =>
  [1, -1].some((way) => {
    const [one, two, three, four] = ROWS_OF_TURNS.map((down) => styleAt({ column, row: row + down * way }));
    return one === three && two === four && one !== two;
  });

interface SheetToChange {
  xml: string;
  name: string;
  rows: readonly PlacedRow[];
  strings: readonly string[];
  styles: CellStyles;
}

function withCellsSwapped({ xml, name, rows, strings, styles }: SheetToChange, shiftOf: ShiftOf): string {
  const held = new Map(
    rows.flatMap(({ cells }) => cells).map((cell) => [toRef(cell.column, cell.row), cell]),
  );
  const styleAt = ({ column, row }: CellPosition) =>
    Number(attribute(held.get(toRef(column, row)) ?? { attributes: '' }, 's'));
  const followed = (text: string, place?: CellPosition) =>
    withFormulas(text, (formula) => followedFormula(formula, name, name, shiftOf, place));
  const moved = new Map<number, { column: number; text: string }[]>();
  const put = (row: number, column: number, text: string) => {
    const cells = moved.get(row);
    if (cells) cells.push({ column, text });
    else moved.set(row, [{ column, text }]);
  };
  for (const cell of held.values()) {
    const shift = shiftOf(at(cell));
    if (!shift) {
      put(cell.row, cell.column, followed(xml.slice(cell.start, cell.end), cell));
      continue;
    }
    const target = { column: cell.column + shift.columns, row: cell.row + shift.rows };
    if (shift.rows !== 0) refuseRunning(readCell(cell, strings).formula ?? '', name, cell);
    const keepsLook = shift.rows !== 0 && isInTurns(cell, styleAt) && isInTurns(target, styleAt);
    const style = keepsLook ? styleAt(target) : styles.withBordersOf(styleAt(cell), styleAt(target));
    const others = cell.attributes.replace(/(?:^|\s)s\s*=\s*(?:"[^"]*"|'[^']*')/, '');
    const look = style > 0 ? `${others} s="${style}"` : others;
    const isEmpty = cell.tag.kind === 'empty';
    const opening = placed(cell.tag.name, look, toRef(target.column, target.row), isEmpty);
    put(
      target.row,
      target.column,
      isEmpty ? opening : `${opening}${followed(cell.content)}</${cell.tag.name}>`,
    );
    // The borders of a place that is left empty stay.
    const ownStyle = styles.withBordersOf(0, styleAt(cell));
    if (ownStyle > 0 && !held.has(toRef(target.column, target.row)))
      put(
        cell.row,
        cell.column,
        `<${prefixOf(cell.tag)}c r="${toRef(cell.column, cell.row)}" s="${ownStyle}"/>`,
      );
  }
  const [first, last] = [rows[0], rows.at(-1)];
  if (!first || !last) return xml;
  const byRow = new Map(rows.map((row) => [row.row, row]));
  const prefix = prefixOf(first.tag);
  const numbers = [...new Set([...byRow.keys(), ...moved.keys()])].toSorted((one, other) => one - other);
  const written = numbers.map((row) => {
    const cells = (moved.get(row) ?? []).toSorted((one, other) => one.column - other.column);
    // The height of a whole row goes along.
    const back = shiftOf({ from: { column: 1, row }, to: { column: MAX_COLUMN, row } });
    const like = back ? byRow.get(row + back.rows) : byRow.get(row);
    const opening = placed(`${prefix}row`, like?.tag.attributes ?? '', String(row), false);
    return `${opening}${cells.map(({ text }) => text).join('')}</${prefix}row>`;
  });
  return xml.slice(0, first.start) + written.join('') + xml.slice(last.end);
}

/** How wide whole columns are goes along. */
function withWidthsSwapped(xml: string, { one, other }: Swap, shiftOf: ShiftOf): string {
  const bounds = [one, other].flatMap(({ from, to }) => [from.column, to.column + 1]);
  return withColumnSpans(xml, (spans) =>
    spans.flatMap(({ from, to, others }) => {
      const starts = [from, ...bounds.filter((bound) => bound > from && bound <= to)].toSorted(
        (first, second) => first - second,
      );
      return [...new Set(starts)].map((start, index, all) => {
        const end = (all[index + 1] ?? to + 1) - 1;
        const shift = shiftOf({ from: { column: start, row: MAX_ROW }, to: { column: end, row: MAX_ROW } });
        const columns = shift?.columns ?? 0;
        return { from: start + columns, to: end + columns, others };
      });
    }),
  );
}

/** Throws a reason that the model can act on. */
export function withPlacesSwapped(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  asked: Swap,
): ArchivePart[] {
  const plain = withoutSharing(partText(parts, sheet.path));
  const strings = stringsIn(partText(parts, layout.sharedStrings));
  const rows = [...placedRows(plain)];
  const swap = settled(asked, rows, strings);
  if (overlap(swap.one, swap.other)) throw new Error('the two places to swap lie over each other');
  const shiftOf = shiftsOf(swap, joinedAcross(plain, swap));
  const stylesXml = partText(parts, layout.styles);
  const styles = new CellStyles(stylesXml);
  const cells = withCellsSwapped({ xml: plain, name: sheet.name, rows, strings, styles }, shiftOf);
  const placedAnew = withPlacesFollowed(withWidthsSwapped(cells, swap, shiftOf), shiftOf);
  // Rules for a column name the cells of its first row.
  const end = placedAnew.search(/<\/(?:\w+:)?sheetData>/);
  const isInRows = swap.one.from.row === swap.other.from.row;
  const rules = placedAnew.slice(end);
  const follow = (xml: string) =>
    withFormulas(xml, (formula) => followedFormula(formula, sheet.name, sheet.name, shiftOf));
  const xml = placedAnew.slice(0, end) + (isInRows ? follow(rules) : rules);

  let changed = withOthersFollowed(putPart(parts, sheet.path, Buffer.from(xml)), layout, sheet, shiftOf);
  if (styles.xml !== stylesXml) changed = putPart(changed, layout.styles, Buffer.from(styles.xml));
  const now = new Map(
    Array.from(placedRows(xml), ({ cells: own }) => own)
      .flat()
      .map((cell) => [toRef(cell.column, cell.row), cell]),
  );
  const headingAt = ({ column, row }: CellPosition) => {
    const cell = now.get(toRef(column, row));
    return cell ? String(readCell(cell, strings).value ?? '') : '';
  };
  for (const part of linkedParts(parts, sheet.path)) {
    const table = /table/i.test(part) ? findPart(changed, part)?.toString('utf8') : undefined;
    if (table)
      changed = putPart(
        changed,
        part,
        Buffer.from(withColumnsInOrder(isInRows ? follow(table) : table, headingAt)),
      );
  }
  return changed;
}

const WRONG = '"swap" names two places of the same size: ["B3", "D5"], ["C", "E"] or ["A5:F5", "A9:F9"]';

/** "B3", "C3:D9", the column "C" or the row "5". */
function placeNamed(text: string): CellRange {
  const plain = text.replaceAll('$', '').trim();
  const [first = '', last = first] = plain.split(':').map((corner) => corner.trim());
  const end = columnLetters(MAX_COLUMN);
  const range = /^[A-Z]{1,3}$/i.test(first)
    ? parseRange(`${first}1:${last}${MAX_ROW}`)
    : parseRange(/^\d+$/.test(first) ? `A${first}:${end}${last}` : plain);
  if (!range) throw new Error(WRONG);
  return range;
}

/** Throws for what are not two places of the same size. */
export function swapOf([first, second, ...more]: readonly string[]): Swap {
  const [one, other] = [placeNamed(first ?? ''), placeNamed(second ?? '')];
  const sizeOf = ({ from, to }: CellRange) => `${to.column - from.column} ${to.row - from.row}`;
  if (more.length > 0 || sizeOf(one) !== sizeOf(other)) throw new Error(WRONG);
  return { one, other };
}

function nameOf({ from, to }: CellRange): string {
  const [isColumn, isRow] = [to.row === MAX_ROW, to.column === MAX_COLUMN];
  const corners = [from, to].map(({ column, row }) =>
    isColumn ? columnLetters(column) : isRow ? String(row) : toRef(column, row),
  );
  return `${isColumn ? 'column ' : isRow ? 'row ' : ''}${[...new Set(corners)].join(':')}`;
}

/** "column C and column E". */
export const swapNote = ({ one, other }: Swap) =>
  `Swapped ${nameOf(one)} and ${nameOf(other)}, with their looks, comments and links. Formulas follow them.`;
