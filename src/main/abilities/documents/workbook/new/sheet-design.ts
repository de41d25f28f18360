// How a new sheet is laid out: what each of its rows and columns is, and so how wide it is and on which side its cells begin.
import { clamp, sum, widthOfRows } from '../../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../../shared/language/direction.ts';
import { isFormula } from '../cells.ts';
import { cellsIn, type CellsTaken } from '../formulas/formula.ts';
import { isTotalRow, type SheetList } from '../list-header.ts';
import type { NewCell } from './draft-book.ts';
import type { CellLook } from './new-styles.ts';
import { measureOf, widestAs } from '../number-formats.ts';

type Cells = readonly (readonly NewCell[])[];

export interface SheetDesign {
  /** In characters. */
  widths: number[];
  /** How many rows the list at the top has, its header among them. Whatever sums it up stays where it is when it is sorted. */
  listRows: number;
  /** Of the header, in points. */
  headerHeight: number;
  lookOf(cell: NewCell | undefined, row: number, column: number): CellLook;
}

/** Printed, a sheet that is wider than a page on its side gets smaller letters. */
const WIDTH = { least: 9, most: 60, margin: 2, toFill: 24, toFillAll: 72, ofPage: 125 };
/** The button to filter by lies at the bottom of a header's end. A header that ends above its numbers stands over it. */
const HEADER = { usual: 18, aboveButton: 33 };
const BUTTON_CHARS = 3;

const isEmpty = (cell: NewCell | undefined) => !cell || cell.value === null || cell.value === '';
const shownValue = ({ value, result }: NewCell) => (isFormula(value) ? result : value);
function textIn(cell: NewCell): string {
  const value = shownValue(cell);
  return typeof value === 'number' ? widestAs(cell.format, value) : String(value ?? '');
}
const isText = (cell: NewCell | undefined) => !cell || typeof (shownValue(cell) ?? '') === 'string';
/** A day is read like a name, and not compared like a number. */
const isNumber = (cell: NewCell) => typeof shownValue(cell) === 'number' && measureOf(cell.format) !== 'day';

/** Which rows of a list say what others come to: by their name, or since they sum up cells above their own, add to such a sum, or compare several. */
function totalsIn(rows: Cells, lists: readonly SheetList[]): boolean[] {
  const totals: boolean[] = [];
  const addsUp = ({ formula }: NewCell, row: number, column: number, start: number) => {
    const taken = formula ? (cellsIn(formula) ?? []) : [];
    const isTotal = ({ sheet, range: { from, to } }: CellsTaken) =>
      !sheet && from.row === to.row && from.row <= row && totals[from.row - 1] === true;
    if (taken.length > 1 && taken.every(isTotal)) return true;
    return taken.some(({ sheet, range: { from, to } }) => {
      const isInColumn = !sheet && column + 1 >= from.column && column + 1 <= to.column;
      const isAbove = isInColumn && to.row <= row && from.row > start;
      return isAbove && (from.row < to.row || (formula?.kind === 'sum' && totals[from.row - 1]));
    });
  };
  for (const { header, from, to } of lists)
    for (const [index, cells] of rows.slice(from, to).entries()) {
      const row = from + index;
      totals.push(
        row > Math.max(0, header) &&
          (isTotalRow(cells.map(({ value }) => value)) ||
            cells.some((cell, column) => addsUp(cell, row, column, from))),
      );
    }
  return totals;
}

/** A lone text above filled rows is the title of the sheet, or of a part of it such as "Income". */
function opensGroup(rows: Cells, row: number, header: number): boolean {
  const filled = (at: number) => (rows[at] ?? []).filter((cell) => !isEmpty(cell)).length;
  const isFirst = row === 0 || row === header + 1 || filled(row - 1) === 0;
  const isAbove = filled(row + 1) > 1 || (row === 0 && header > 0);
  return isFirst && isAbove && filled(row) === 1 && !isEmpty(rows[row]?.[0]) && isText(rows[row]?.[0]);
}

/** How long the longest line of a text is that is broken between its words. */
function lengthIn(lines: number, text: string): number {
  if (lines === 1) return text.length;
  const breaks = Array.from(text.matchAll(/\s+/g), ({ index }) => Math.max(index, text.length - index - 1));
  return Math.min(text.length, ...breaks);
}

interface ListDesign extends SheetList {
  /** The last row of its own, without what sums it up. */
  end: number;
  /** Beyond these columns it has nothing. */
  width: number;
  ofNumbers: boolean[];
  ofTexts: boolean[];
  /** Has a heading and nothing else. */
  toFill: boolean[];
}

function listDesign(
  rows: Cells,
  list: SheetList,
  columns: readonly number[],
  totals: readonly boolean[],
): ListDesign {
  const { header, to } = list;
  const own = rows.slice(header + 1, to);
  const held = columns.map((column) =>
    own.flatMap((row) => (row[column] && !isEmpty(row[column]) ? row[column] : [])),
  );
  const isNamed = (column: number) => header >= 0 && !isEmpty(rows[header]?.[column]);
  const firstTotal = totals.findIndex((isTotal, row) => isTotal && row > header && row < to);
  // Another list may follow, below its title.
  const isPart = (row: Cells[number]) =>
    to === rows.length || row.filter((cell) => !isEmpty(cell)).length > 1;
  const end =
    firstTotal > header + 1
      ? rows.slice(0, firstTotal).findLastIndex((row) => !row.every(isEmpty)) + 1
      : to === rows.length
        ? to
        : Math.max(header, rows.slice(0, to).findLastIndex(isPart)) + 1;
  return {
    ...list,
    end,
    width: columns.findLastIndex((column) => isNamed(column) || held[column]?.length !== 0) + 1,
    ofNumbers: held.map((cells, column) => {
      const numbers = cells.filter(isNumber).length;
      // Beside names in the first column, a number is one too.
      return column === 0
        ? numbers > 0 && numbers === cells.length
        : numbers > 0 && numbers >= cells.length / 2;
    }),
    ofTexts: held.map((cells) => cells.filter(isText).length > cells.length / 2),
    toFill: columns.map((column) => isNamed(column) && held[column]?.length === 0),
  };
}

/** `main` is the row that names the columns of the largest list, or -1. */
export function designOf(
  rows: Cells,
  given: readonly SheetList[],
  main: number,
  isFromRight: boolean,
): SheetDesign {
  const width = widthOfRows(rows);
  const columns = Array.from({ length: width }, (_, column) => column);
  const totals = totalsIn(rows, given);
  const lists = given.map((list) => listDesign(rows, list, columns, totals));
  const [first] = lists;
  const listAt = (row: number) => lists.findLast(({ from }) => row >= from) ?? first;
  const isHeader = (row: number) => row >= 0 && listAt(row)?.header === row;
  const headings = rows.map((_, row) => !isHeader(row) && opensGroup(rows, row, listAt(row)?.header ?? -1));

  // Many empty columns are for ticks or initials.
  const roomToFill = ({ toFill }: ListDesign) =>
    clamp(Math.floor(WIDTH.toFillAll / toFill.filter(Boolean).length), WIDTH.least, WIDTH.toFill);

  function widthOf(column: number, headerLines: number): number {
    const longest = rows.reduce((length, row, index) => {
      // A line of its own runs on over the empty cells beside it.
      const isAbove = index < (listAt(index)?.header ?? 0) && column < width - 1 && isText(row[column]);
      const isAlone =
        !isHeader(index) && width > 1 && (column === 0 || isAbove) && row.slice(column + 1).every(isEmpty);
      const shown = row[column] && !isAlone ? textIn(row[column]) : '';
      const isBold = isHeader(index) || totals[index] || headings[index];
      const letters = isHeader(index) ? lengthIn(headerLines, shown) : shown.length;
      const { ofNumbers = [] } = listAt(index) ?? {};
      const more =
        (isBold ? Math.ceil(letters / (isFromRight ? 4 : 8)) : 0) + (index === main ? BUTTON_CHARS : 0);
      return Math.max(length, letters + more + (ofNumbers[column - 1] && !ofNumbers[column] ? 1 : 0));
    }, 0);
    const toFill = lists.filter((list) => list.toFill[column]).map(roomToFill);
    return clamp(longest + WIDTH.margin, Math.max(WIDTH.least, ...toFill), WIDTH.most);
  }
  const inOneLine = columns.map((column) => widthOf(column, 1));
  const isWrapped = sum(inOneLine) > WIDTH.ofPage;
  const widths = isWrapped ? columns.map((column) => widthOf(column, 2)) : inOneLine;

  function kindOf(row: number): CellLook['kind'] {
    if (isHeader(row)) return 'header';
    if (totals[row]) return totals[row - 1] ? 'total' : 'first total';
    return headings[row] ? 'heading' : 'plain';
  }

  return {
    widths,
    listRows: listAt(main)?.end ?? rows.length,
    headerHeight:
      isWrapped || (!isFromRight && lists.some(({ ofNumbers }) => ofNumbers.includes(true)))
        ? HEADER.aboveButton
        : HEADER.usual,
    lookOf(cell, row, column) {
      const list = listAt(row);
      const { ofNumbers = [], ofTexts = [], toFill = [] } = list ?? {};
      const isInList = list !== undefined && row >= list.header && row < list.end;
      // Beside a list, and in a column with nothing in it that parts two lists, there is nothing to draw.
      const isBeside = isEmpty(cell) && column >= (list?.width ?? 0);
      const isGap = isHeader(row) && isEmpty(cell) && !ofNumbers[column] && !ofTexts[column];
      const kind = isBeside || isGap ? 'plain' : kindOf(row);
      const isLikeText = !cell || isEmpty(cell) || !isNumber(cell);
      // Around the list, texts name the values beside them.
      const isOutside = !isInList && kind === 'plain';
      const isLikeColumn = ofTexts[column] === true && kind.endsWith('total');
      const isValue = column > 0 && !isLikeText && !isLikeColumn;
      // Over what it names.
      const isTitle = kind === 'heading' && (rows[row] ?? []).slice(1).every(isEmpty);
      const isAtRight =
        isFromRight || (!isTitle && (isOutside ? !isText(cell) : ofNumbers[column] || isValue));
      const before = rows[row]?.[column - 1];
      const isBehindNumber = isOutside ? before !== undefined && isNumber(before) : ofNumbers[column - 1];
      const isIndented = !isAtRight && isBehindNumber === true;
      return {
        format: kind === 'header' ? '' : (cell?.format ?? ''),
        kind,
        side: isAtRight ? 'right' : isIndented || !isText(cell) ? 'left' : '',
        isIndented,
        isWrapped:
          (isWrapped && kind === 'header') ||
          (column > 0 && typeof cell?.value === 'string' && isText(cell) && cell.value.length > WIDTH.most),
        isFromRight: isFromRight && typeof cell?.value === 'string' && isRtl(cell.value),
        isBoxed: toFill.includes(true) && isInList && !isBeside && row > list.header,
      };
    },
  };
}
