// How a new sheet is laid out: what each of its rows and columns is, and so how wide it is and on which side its cells begin.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { isTotalRow } from './amounts.ts';
import { isFormula } from './cells.ts';
import { cellsIn } from './formula.ts';
import { namesColumns } from './list-header.ts';
import { shownText, type NewCell } from './new-cells.ts';
import type { CellLook } from './new-styles.ts';
import { measureOf } from './number-formats.ts';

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
const isText = (cell: NewCell | undefined) => !cell || typeof (shownValue(cell) ?? '') === 'string';
/** A day is read like a name, and not compared like a number. */
const isNumber = (cell: NewCell) => typeof shownValue(cell) === 'number' && measureOf(cell.format) !== 'day';

/**
 * Which rows below the header say what others come to: by their name, or since they sum up cells above their own, or add to
 * such a sum. In a list of its own further down, such as the cost of each room, only cells of that list count.
 */
function totalsIn(rows: Cells, header: number, headings: readonly boolean[]): boolean[] {
  const totals: boolean[] = [];
  const ownList = (row: number) => {
    const start = rows.slice(0, row).findLastIndex((above) => above.every(isEmpty)) + 1;
    return start > header && headings[start] ? start : 0;
  };
  const addsUp = ({ formula }: NewCell, row: number, column: number) =>
    (formula ? (cellsIn(formula) ?? []) : []).some(({ sheet, range: { from, to } }) => {
      const isInColumn = !sheet && column + 1 >= from.column && column + 1 <= to.column;
      const isAbove = isInColumn && to.row <= row && from.row > ownList(row);
      return isAbove && (from.row < to.row || (formula?.kind === 'sum' && totals[from.row - 1]));
    });
  for (const [row, cells] of rows.entries())
    totals.push(
      row > Math.max(0, header) &&
        (isTotalRow(cells.map(({ value }) => value)) ||
          cells.some((cell, column) => addsUp(cell, row, column))),
    );
  return totals;
}

/** What is worked out from the totals ends with what people look for, such as the pay for a month's hours. */
function resultsIn(rows: Cells, totals: readonly boolean[], headings: readonly boolean[]): boolean[] {
  const first = totals.indexOf(true);
  return rows.map((cells, row) => {
    const start = rows.slice(0, row).findLastIndex((above) => above.every(isEmpty)) + 1;
    // A list of its own, such as who owes whom, ends with one more of its rows.
    if (start > first && headings[start]) return false;
    const isLast = !cells.every(isEmpty) && (rows[row + 1] ?? []).every(isEmpty);
    return first >= 0 && row > first && isLast && cells.some(({ formula }) => formula);
  });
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

/** `header` is the row that names the columns, or -1. */
export function designOf(rows: Cells, header: number, isFromRight: boolean): SheetDesign {
  const hasHeader = header >= 0;
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  const columns = Array.from({ length: width }, (_, column) => column);
  const values = rows.map((cells) => cells.map(({ value }) => value));
  const headings = rows.map(
    (row, index) =>
      (index !== header && opensGroup(rows, index, header)) ||
      // Above the list, a name and its value look like a heading of two columns.
      ((index > header || (index < header && isEmpty(row[0]))) && namesColumns(values, index)),
  );
  const totals = totalsIn(rows, header, headings);
  const results = resultsIn(rows, totals, headings);
  const firstTotal = totals.indexOf(true);
  const listRows =
    firstTotal > header + 1
      ? rows.slice(0, firstTotal).findLastIndex((row) => !row.every(isEmpty)) + 1
      : rows.length;
  const isInList = (row: number) => row >= header && row < listRows;
  const held = columns.map((column) =>
    rows.slice(header + 1).flatMap((row) => (row[column] && !isEmpty(row[column]) ? row[column] : [])),
  );
  const ofNumbers = held.map((cells, column) => {
    const numbers = cells.filter(isNumber).length;
    // Beside names in the first column, a number is one too.
    return column === 0
      ? numbers > 0 && numbers === cells.length
      : numbers > 0 && numbers >= cells.length / 2;
  });
  const ofTexts = held.map((cells) => cells.filter(isText).length > cells.length / 2);
  const toFill = columns.map(
    (column) => hasHeader && !isEmpty(rows[header]?.[column]) && held[column]?.length === 0,
  );
  const isToFill = toFill.includes(true);

  // Many empty columns are for ticks or initials.
  const roomToFill = clamp(
    Math.floor(WIDTH.toFillAll / toFill.filter(Boolean).length),
    WIDTH.least,
    WIDTH.toFill,
  );

  function widthOf(column: number, headerLines: number): number {
    const longest = rows.reduce((length, row, index) => {
      // A line of its own runs on over the empty cells beside it.
      const isAlone = index !== header && width > 1 && column === 0 && row.slice(1).every(isEmpty);
      const shown = row[column] && !isAlone ? shownText(row[column]) : '';
      const isBold = index === header || totals[index] || results[index] || headings[index];
      const letters = index === header ? lengthIn(headerLines, shown) : shown.length;
      const more =
        (isBold ? Math.ceil(letters / (isFromRight ? 4 : 8)) : 0) + (index === header ? BUTTON_CHARS : 0);
      return Math.max(length, letters + more + (ofNumbers[column - 1] && !ofNumbers[column] ? 1 : 0));
    }, 0);
    return clamp(longest + WIDTH.margin, toFill[column] ? roomToFill : WIDTH.least, WIDTH.most);
  }
  const inOneLine = columns.map((column) => widthOf(column, 1));
  const isWrapped = sum(inOneLine) > WIDTH.ofPage;
  const widths = isWrapped ? columns.map((column) => widthOf(column, 2)) : inOneLine;

  function kindOf(row: number): CellLook['kind'] {
    if (row === header) return 'header';
    if (totals[row]) return totals[row - 1] ? 'total' : 'first total';
    if (results[row]) return 'total';
    return headings[row] ? 'heading' : 'plain';
  }

  return {
    widths,
    listRows,
    headerHeight: isWrapped || (!isFromRight && ofNumbers.includes(true)) ? HEADER.aboveButton : HEADER.usual,
    lookOf(cell, row, column) {
      // A column with nothing in it parts two lists.
      const isGap = row === header && isEmpty(cell) && held[column]?.length === 0;
      const kind = isGap ? 'plain' : kindOf(row);
      const isLikeText = !cell || isEmpty(cell) || !isNumber(cell);
      // Around the list, texts name the values beside them.
      const isOutside = !isInList(row) && kind === 'plain';
      const isLikeColumn = ofTexts[column] === true && kind.endsWith('total');
      const isValue = column > 0 && !isLikeText && !isLikeColumn;
      // Over what it names.
      const isTitle = kind === 'heading' && (rows[row] ?? []).slice(1).every(isEmpty);
      const named = kind === 'heading' ? rows[row + 1]?.[column] : undefined;
      const isOverNumber = isTitle ? false : named && !isEmpty(named) ? isNumber(named) : undefined;
      const isAtRight =
        isFromRight || (isOverNumber ?? (isOutside ? !isText(cell) : ofNumbers[column] || isValue));
      const isIndented = !isAtRight && ofNumbers[column - 1] === true;
      return {
        format: kind === 'header' ? '' : (cell?.format ?? ''),
        kind,
        side: isAtRight ? 'right' : isIndented || !isText(cell) ? 'left' : '',
        isIndented,
        isWrapped:
          (isWrapped && kind === 'header') ||
          (column > 0 && typeof cell?.value === 'string' && isText(cell) && cell.value.length > WIDTH.most),
        isFromRight: isFromRight && typeof cell?.value === 'string' && isRtl(cell.value),
        isBoxed: isToFill && row > header && row < listRows,
      };
    },
  };
}
