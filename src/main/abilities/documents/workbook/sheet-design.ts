// How a new sheet is laid out: what each of its rows and columns is, and so how wide it is and on which side its cells begin.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { isTotalRow } from './amounts.ts';
import { isFormula } from './cells.ts';
import { cellsIn } from './formula.ts';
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

const WIDTH = { least: 9, most: 60, margin: 2, toFill: 24 };
/** The button to filter by lies at the bottom of a header's end. A header that ends above its numbers stands over it. */
const HEADER = { usual: 18, aboveButton: 33 };
const BUTTON_CHARS = 3;

const isEmpty = (cell: NewCell | undefined) => !cell || cell.value === null || cell.value === '';
const shownValue = ({ value, result }: NewCell) => (isFormula(value) ? result : value);
const isText = (cell: NewCell | undefined) => !cell || typeof (shownValue(cell) ?? '') === 'string';
/** A day is read like a name, and not compared like a number. */
const isNumber = (cell: NewCell) => typeof shownValue(cell) === 'number' && measureOf(cell.format) !== 'day';

/** Which rows say what others come to: by their name, or since they sum up cells above their own, or add to such a sum. */
function totalsIn(rows: Cells): boolean[] {
  const totals: boolean[] = [];
  const addsUp = ({ formula }: NewCell, row: number, column: number) =>
    (formula ? (cellsIn(formula) ?? []) : []).some(({ sheet, range: { from, to } }) => {
      const isAbove = !sheet && to.row <= row && column + 1 >= from.column && column + 1 <= to.column;
      return isAbove && (from.row < to.row || (formula?.kind === 'sum' && totals[from.row - 1]));
    });
  for (const [row, cells] of rows.entries())
    totals.push(
      row > 0 &&
        (isTotalRow(cells.map(({ value }) => value)) ||
          cells.some((cell, column) => addsUp(cell, row, column))),
    );
  return totals;
}

/** Whether a row names the columns of another list further down. */
function namesColumns(rows: Cells, row: number): boolean {
  const filled = (rows[row] ?? []).flatMap((cell, column) => (isEmpty(cell) ? [] : column));
  const isAfterGap = (rows[row - 1] ?? []).every(isEmpty);
  const next = rows[row + 1] ?? [];
  return (
    isAfterGap &&
    filled.length > 1 &&
    filled.every((column) => isText(rows[row]?.[column])) &&
    filled.some((column) => !isEmpty(next[column]) && !isText(next[column]))
  );
}

export function designOf(rows: Cells, isFromRight: boolean): SheetDesign {
  const hasHeader = rows.length > 1;
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  const columns = Array.from({ length: width }, (_, column) => column);
  const totals = totalsIn(rows);
  const headings = rows.map((_, index) => index > 0 && namesColumns(rows, index));
  const firstTotal = totals.indexOf(true);
  const listRows =
    firstTotal > 1 ? rows.slice(0, firstTotal).findLastIndex((row) => !row.every(isEmpty)) + 1 : rows.length;
  const held = columns.map((column) =>
    rows.slice(hasHeader ? 1 : 0).flatMap((row) => (row[column] && !isEmpty(row[column]) ? row[column] : [])),
  );
  const ofNumbers = held.map((cells, column) => {
    const numbers = cells.filter(isNumber).length;
    // Beside names in the first column, a number is one too.
    return column === 0
      ? numbers > 0 && numbers === cells.length
      : numbers > 0 && numbers >= cells.length / 2;
  });
  const toFill = columns.map(
    (column) => hasHeader && !isEmpty(rows[0]?.[column]) && held[column]?.length === 0,
  );
  const isToFill = toFill.includes(true);

  const widths = columns.map((column) => {
    const longest = rows.reduce((length, row, index) => {
      const shown = row[column] ? shownText(row[column]).length : 0;
      const isBold = (index === 0 && hasHeader) || totals[index] || headings[index];
      const more = (isBold ? Math.floor(shown / 8) : 0) + (index === 0 && hasHeader ? BUTTON_CHARS : 0);
      return Math.max(length, shown + more + (ofNumbers[column - 1] && !ofNumbers[column] ? 1 : 0));
    }, 0);
    return clamp(longest + WIDTH.margin, toFill[column] ? WIDTH.toFill : WIDTH.least, WIDTH.most);
  });

  function kindOf(row: number): CellLook['kind'] {
    if (row === 0 && hasHeader) return 'header';
    if (totals[row]) return totals[row - 1] ? 'total' : 'first total';
    return headings[row] ? 'heading' : 'plain';
  }

  return {
    widths,
    listRows,
    headerHeight: !isFromRight && ofNumbers.includes(true) ? HEADER.aboveButton : HEADER.usual,
    lookOf(cell, row, column) {
      const kind = kindOf(row);
      const isLikeText = !cell || isEmpty(cell) || !isNumber(cell);
      const isAtRight = isFromRight || ofNumbers[column] || (column > 0 && !isLikeText);
      const isIndented = !isAtRight && ofNumbers[column - 1] === true;
      return {
        format: kind === 'header' ? '' : (cell?.format ?? ''),
        kind,
        side: isAtRight ? 'right' : isIndented || !isText(cell) ? 'left' : '',
        isIndented,
        isFromRight: isFromRight && typeof cell?.value === 'string' && isRtl(cell.value),
        isBoxed: isToFill && row > 0 && row < listRows,
      };
    },
  };
}
