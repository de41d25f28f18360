// Decides what a changed cell is to hold and to look like: as its neighbours do, unless it has a look of its own.
import { GENERAL, TEXT, type CellStyles } from './cell-styles.ts';
import { isFormula, type CellValue } from './cells.ts';
import { meaningOf } from './column-headings.ts';
import { exactnessOf, type DateCells } from './dates.ts';
import { parseFormula } from './formulas/formula.ts';
import { beginsWithMinutes, measureOf } from './number-formats.ts';
import type { CellPosition } from './references.ts';
import { resultFormat } from './formulas/result-format.ts';
import type { SheetView } from './sheet-view.ts';
import {
  decimalMarkOf,
  looksLikeNumber,
  typedDate,
  typedValue,
  type ColumnSays,
  type TypedValue,
} from './typed-text.ts';

export interface CellChange extends CellPosition {
  value: CellValue;
}

/** More tell no more of a column. */
const ROWS_LOOKED_AT = 100;

interface Neighbour {
  style: number;
  /** It lies in the same column, so it holds the same kind of thing. */
  isAlike: boolean;
}

function lookOf(place: CellPosition, sheet: SheetView): number | null {
  const style = sheet.held(place)?.style ?? 0;
  return style > 0 || sheet.isFilled(place) ? style : null;
}

/** How a cell looks that goes on with its column. Null where there is nothing to go on with. */
export function lookOfColumn(
  { column, row }: CellPosition,
  sheet: SheetView,
  styles: CellStyles,
): number | null {
  const rows = sheet.rowsLike(row, (style) => styles.fillOf(style));
  const style = rows && lookOf({ column, row: rows.first }, sheet);
  if (!style) return style;
  const nearest = rows.nearest.map((each) => sheet.held({ column, row: each })?.style ?? 0);
  return styles.withShared(style, nearest, rows.takeTurns);
}

/** The cell of the row that this one is like, or else the one before it. */
function neighbourOf({ column, row }: CellPosition, sheet: SheetView, styles: CellStyles): Neighbour | null {
  const alike = lookOfColumn({ column, row }, sheet, styles);
  if (alike !== null) return { style: alike, isAlike: true };
  // A single cell before it may be the label of this one.
  const [before = null, other = null] = [1, 2].map((left) => lookOf({ column: column - left, row }, sheet));
  return before === null || other === null
    ? null
    : { style: styles.withShared(before, [other]), isAlike: false };
}

/** What the column says of a text that looks like a number. Its cells count for more than its heading. */
function columnSays(
  { column, row }: CellPosition,
  text: string,
  sheet: SheetView,
  format: string,
): ColumnSays {
  const heading = sheet.headingRow(row);
  const texts: string[] = [];
  let hasNumbers = false;
  for (let other = row - 1; other > Math.max(heading, row - ROWS_LOOKED_AT); other--) {
    const value = sheet.held({ column, row: other })?.value;
    if (typeof value === 'number') hasNumbers = true;
    else if (typeof value === 'string' && typedValue(value)) texts.push(value);
  }
  const named = sheet.held({ column, row: heading })?.value;
  const { isNamed } = meaningOf(heading < row && typeof named === 'string' ? named : '');
  const losesPart = String(typedValue(text)?.value) !== text.trim();
  return {
    keepsTexts: hasNumbers ? isNamed && losesPart : isNamed || texts.length > 0,
    decimalMark: decimalMarkOf(texts),
    ...(beginsWithMinutes(format) && { secondsLook: format }),
  };
}

export function formatOfResult(formula: string, row: number, sheet: SheetView, styles: CellStyles): string {
  return resultFormat(parseFormula(formula.slice(1)), {
    formatsIn: (cells) =>
      Array.from(sheet.stylesIn(cells), (style) => styles.formatOf(style)).map((format) =>
        format === GENERAL ? '' : format,
      ),
    isElsewhere: ({ sheet: other, range }) => other !== '' || range.from.row !== row,
    formulaAt({ sheet: other, range }) {
      const known = other ? '' : sheet.held(range.from)?.formula;
      return known ? parseFormula(known) : undefined;
    },
  });
}

/** Of the nearest number above in the same list. */
function formatOfColumn({ column, row }: CellPosition, sheet: SheetView, styles: CellStyles): string {
  const heading = Math.max(sheet.headingRow(row), row - ROWS_LOOKED_AT);
  for (let other = row - 1; other > heading; other--) {
    const cell = sheet.held({ column, row: other });
    if (typeof cell?.value === 'number') return styles.formatOf(cell.style);
  }
  return GENERAL;
}

const isTime = (format: string) => ['day', 'clock', 'length'].includes(measureOf(format));

/** The format for a value in a cell that has `format`. */
function fittingFormat(
  format: string,
  value: CellValue,
  typed: TypedValue | null,
  made: () => string,
): string {
  // Hours that are counted in numbers do not look like times.
  if (isFormula(value))
    return format === GENERAL || format === TEXT || (isTime(format) && made() !== '' && !isTime(made()))
      ? made() || GENERAL
      : format;
  if (typed) {
    const decimalsOf = (look: string) => (exactnessOf(look) ? (/\.(0+)/.exec(look)?.[1]?.length ?? 0) : 0);
    const needsOwn =
      format === GENERAL ||
      isTime(format) !== isTime(typed.look) ||
      decimalsOf(typed.look) > decimalsOf(format);
    return needsOwn ? typed.look || GENERAL : format;
  }
  return format;
}

/** What the cell is to hold, and the number of its style. */
export function settled(
  change: CellChange,
  sheet: SheetView,
  styles: CellStyles,
  dates: DateCells,
): { value: CellValue; style: number } {
  const { value } = change;
  const own = sheet.held(change);
  const hasOwnLook = own !== undefined && (own.style > 0 || sheet.isFilled(change));
  const neighbour = hasOwnLook ? null : neighbourOf(change, sheet, styles);
  const style = hasOwnLook ? own.style : (neighbour?.style ?? (own ? 0 : sheet.styleBehind(change)));
  if (value === null || value === '') return { value, style };
  const ownFormat = styles.formatOf(style);
  // A number in the place of a text looks like the other numbers of its column.
  const wasText = ownFormat === TEXT || (ownFormat === GENERAL && typeof own?.value === 'string');
  const format = typeof value === 'number' && wasText ? formatOfColumn(change, sheet, styles) : ownFormat;
  if (typeof value === 'string' && !isFormula(value) && format === TEXT) return { value, style };
  const isText = typeof value === 'string' && !isFormula(value);
  const mayCount = isText && (looksLikeNumber(value) || typedDate(value) !== null);
  const says = mayCount && columnSays(change, value, sheet, format);
  const typed = says ? typedValue(value, { ...says, keepsTexts: says.keepsTexts && !isTime(format) }) : null;
  const made = () => (isFormula(value) ? formatOfResult(value, change.row, sheet, styles) : '');
  // What lies beside it holds another kind of thing.
  const isFromOther = neighbour !== null && !neighbour.isAlike && !isText;
  const wanted =
    isText && !typed
      ? format
      : fittingFormat(isFromOther ? otherFormat(format, value) : format, value, typed, made);
  const isDay = typed && measureOf(typed.look) === 'day';
  return {
    value: isDay ? dates.serialOf(typed.value) : (typed?.value ?? value),
    style: styles.withFormat(style, wanted),
  };
}

/** A number goes on with the amounts beside it, and not with their dates. */
function otherFormat(format: string, value: CellValue): string {
  return isFormula(value) || isTime(format) ? GENERAL : format;
}
