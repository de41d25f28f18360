// Where a cell or a range lies after rows or columns were put in or taken out, as formulas and a sheet's parts name it.
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { decodeEntities } from '../../formats/xml.ts';
import { columnLetters, columnNumber, MAX_COLUMN, MAX_ROW, type CellPosition } from '../references.ts';

/** Some rows or columns that come into a sheet, or leave it. */
export interface LineChange {
  axis: 'row' | 'column';
  /** The number of the first one. */
  first: number;
  count: number;
  isRemoval?: boolean;
  /** Whether the new rows begin the list of a column. What took that from its first row on takes them too. */
  opens?(column: number): boolean;
}

export const lastOf = ({ axis }: LineChange) => (axis === 'row' ? MAX_ROW : MAX_COLUMN);

/** The new number of a row or column. Null when it is gone. */
export function movedLine(line: number, { first, count, isRemoval }: LineChange): number | null {
  if (line < first) return line;
  if (!isRemoval) return line + count;
  return line < first + count ? null : line - count;
}

/** A span that `grows` also takes in what comes right behind it. */
export function movedSpan(
  from: number,
  to: number,
  change: LineChange,
  grows = false,
): readonly [number, number] | null {
  const { first, count, isRemoval } = change;
  if (isRemoval) {
    const end = to < first ? to : Math.max(first - 1, to - count);
    const start = movedLine(from, change) ?? first;
    return end < start ? null : [start, end];
  }
  const isRightBehind = grows && to === first - 1;
  const end = to >= first || isRightBehind ? to + count : to;
  return [movedLine(from, change) ?? from, Math.min(end, lastOf(change))];
}

const CORNER = /^(\$?)([A-Z]{0,3})(\$?)(\d{0,7})$/i;

/** A cell, a range, or whole rows or columns, such as "3:4". Null when all of it is gone. */
export function movedRange(cells: string, change: LineChange, grows: boolean): string | null {
  const corners = cells.split(':').map((corner) => CORNER.exec(corner));
  const [start, end = start] = corners;
  const isRow = change.axis === 'row';
  const lineOf = (corner: RegExpExecArray | null | undefined) => {
    const [, , letters = '', , digits = ''] = corner ?? [];
    // The dollar sign of "$3" is read as that of letters that are missing.
    return isRow ? Number(digits) : letters && columnNumber(letters);
  };
  const [from, to] = [Number(lineOf(start)), Number(lineOf(end))];
  if (!from || !to) return cells;
  // "D2:D2" is a list of one row, "B2:E2" is a part of a row, and "B:B" is one column, whatever comes beside it.
  const across = isRow ? 2 : 4;
  const isOneCell = Boolean(start?.[across]) && start?.[across] === end?.[across];
  const isList = from < to || (from === to && end !== start && isOneCell);
  const moved = movedSpan(from, to, change, grows && isList);
  if (!moved) return null;
  const opens = grows && isList && from === change.first && change.opens?.(columnNumber(start?.[2] ?? ''));
  const lines = opens ? [from, moved[1]] : moved;
  const written = corners.map((corner, index) => {
    const [, one = '', letters = '', other = '', digits = ''] = corner ?? [];
    const line = lines[index] ?? moved[0];
    return isRow ? one + letters + other + line : one + columnLetters(line) + other + digits;
  });
  return written.join(':');
}

// The columns of a table stand in brackets, and may be named like a cell: "Sales[Q1]".
const CELL = String.raw`\$?[A-Z]{1,3}\$?\d{1,7}`;
const REFERENCE = new RegExp(
  String.raw`"(?:[^"]|"")*"|(?:(?<sheet>'(?:[^']|'')+'|(?:\[\d+\])?[\p{L}_][\p{L}\p{N}_.:]*)!)?(?<![\p{L}\p{N}_.$])(?<cells>${CELL}(?::${CELL})?|\$?\d+:\$?\d+|\$?[A-Z]{1,3}:\$?[A-Z]{1,3})(?![\p{L}\p{N}_.(!\[])|\[(?:'.|[^\[\]'])*\]`,
  'giu',
);
const LOST = '#REF!';

/** A formula with other cells in the place of those that it names, by sheet. Null is for cells that are gone. */
export const withReferences = (
  formula: string,
  own: string,
  change: (sheet: string, cells: string) => string | null,
): string =>
  formula.replace(REFERENCE, (written: string, ...found: unknown[]) => {
    const { sheet, cells } = found.at(-1) as Record<string, string | undefined>;
    if (!cells) return written;
    const moved = change(sheet?.replace(/^'|'$/g, '').replaceAll("''", "'") ?? own, cells);
    return moved === null ? LOST : written.slice(0, written.length - cells.length) + moved;
  });

/** "C$2:C7" ends in each row with that row, and is no total of the list. */
export const SUM_SO_FAR = /\$\d+:\$?[A-Za-z]+\d/;

/** `own` is the sheet that the formula stands in, and `changed` the one whose rows or columns have changed. */
export function movedFormulaOf(own: string, changed: string, change: LineChange) {
  return (formula: string, cell?: CellPosition): string => {
    const isSoFar = cell?.row === change.first - 1 && SUM_SO_FAR.test(formula);
    return withReferences(formula, own, (sheet, cells) =>
      sheet.toLowerCase() === changed.toLowerCase() ? movedRange(cells, change, !isSoFar) : cells,
    );
  };
}

const FORMULAS =
  /(<((?:\w+:)?(?:f|formula\d?|definedName|calculatedColumnFormula))(?:\s[^<>]*)?(?<!\/)>)([^<]+)(<\/\2>)/g;

/** All formulas of a part, those of its charts, formats and names included. */
export function withFormulas(xml: string, change: (formula: string) => string): string {
  return xml.replace(FORMULAS, (written, opening: string, _: string, formula: string, closing: string) => {
    const plain = decodeEntities(formula);
    const changed = change(plain);
    return changed === plain ? written : opening + escapeXml(changed) + closing;
  });
}
