// Cells that change places inside a sheet, whole: with their looks, comments, links and pictures. Sorting and swapping both
// stand on it.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { linkedParts, withOtherFormulas } from './moved-lines.ts';
import { withReferences } from './moved-references.ts';
import { withPartChanged, type SheetEntry, type WorkbookLayout } from '../package.ts';
import {
  columnLetters,
  columnNumber,
  MAX_COLUMN,
  MAX_ROW,
  parseRange,
  type CellPosition,
  type CellRange,
} from '../references.ts';

interface Shift {
  columns: number;
  rows: number;
}

/** How far some cells go. Null where they stay, or do not go as one. */
export type ShiftOf = (cells: CellRange) => Shift | null;

const CORNER = /^(\$?)([A-Z]*)(\$?)(\d*)$/i;

/** Whole columns, such as "C:C", go where their last cells go, and whole rows likewise. */
function areaOf(cells: string): CellRange | null {
  const plain = cells.replaceAll('$', '');
  const [first = '', last = first] = plain.split(':');
  if (/^[A-Z]+:[A-Z]+$/i.test(plain)) return parseRange(`${first}${MAX_ROW}:${last}${MAX_ROW}`);
  const end = columnLetters(MAX_COLUMN);
  return parseRange(/^\d+:\d+$/.test(plain) ? `${end}${first}:${end}${last}` : plain);
}

function shifted(cells: string, { columns, rows }: Shift): string {
  const corners = cells.split(':').map((corner) => {
    const [, one = '', letters = '', other = '', digits = ''] = CORNER.exec(corner) ?? [];
    const column = letters && columnLetters(columnNumber(letters) + columns);
    return one + column + other + (digits && String(Number(digits) + rows));
  });
  return corners.join(':');
}

/**
 * A formula in the row or the column that some cells leave counts with what stands there now. Any other follows them. `at` is
 * where the formula stands, when that is in the same sheet and stays.
 */
function followed(cells: string, shiftOf: ShiftOf, at?: CellPosition): string {
  const area = areaOf(cells);
  const shift = area && shiftOf(area);
  if (!area || !shift) return cells;
  const isOwnRow = area.from.row === at?.row && area.to.row === at.row;
  const isOwnColumn = area.from.column === at?.column && area.to.column === at.column;
  return (isOwnRow && shift.rows !== 0) || (isOwnColumn && shift.columns !== 0)
    ? cells
    : shifted(cells, shift);
}

/** `own` is the sheet that the formula stands in, and `changed` the one whose cells have moved. */
export const followedFormula = (
  formula: string,
  own: string,
  changed: string,
  shiftOf: ShiftOf,
  at?: CellPosition,
) =>
  withReferences(formula, own, (sheet, cells) =>
    sheet.toLowerCase() === changed.toLowerCase() ? followed(cells, shiftOf, at) : cells,
  );

const PLACE = /(<(?:\w+:)?(\w+)(?=\s)[^<>]*?\s(?:ref|sqref)=")([^"]*)(?=")/g;

/** Joined cells, links, comments and formats of some cells. `check` throws where joined cells would be torn apart. */
export const withPlacesFollowed = (
  xml: string,
  shiftOf: ShiftOf,
  check: (joined: CellRange, written: string) => void = () => undefined,
): string =>
  xml.replace(PLACE, (_, before: string, tag: string, places: string) => {
    const moved = places.split(' ').map((cells) => {
      const place = parseRange(cells);
      if (tag === 'mergeCell' && place) check(place, cells);
      return followed(cells, shiftOf);
    });
    return before + moved.join(' ');
  });

/** The boxes of comments and the pictures that stand in a cell. They count from 0. */
function withDrawingsFollowed(xml: string, shiftOf: ShiftOf): string {
  const shiftAt = (row: string | undefined, column: string | undefined): Shift => {
    const place = { row: Number(row) + 1, column: Number(column) + 1 };
    return shiftOf({ from: place, to: place }) ?? { columns: 0, rows: 0 };
  };
  return xml
    .replace(/<((?:\w+:)?shape)\s(?:(?!<\/\1>).)*<\/\1>/gs, (shape) => {
      const { rows, columns } = shiftAt(/:Row>(\d+)</.exec(shape)?.[1], /:Column>(\d+)</.exec(shape)?.[1]);
      const byPart = [columns, 0, rows, 0];
      return shape
        .replace(/(?<=:Row>)\d+/, (row) => String(Number(row) + rows))
        .replace(/(?<=:Column>)\d+/, (column) => String(Number(column) + columns))
        .replace(/(?<=:Anchor>)[^<]*/, (anchor) =>
          anchor
            .split(',')
            .map((part, at) =>
              at % 2 === 0 ? ` ${Math.max(0, Number(part) + (byPart[at % 4] ?? 0))}` : part,
            )
            .join(','),
        );
    })
    .replace(/<((?:\w+:)?(?:one|two)CellAnchor)[\s>](?:(?!<\/\1>).)*<\/\1>/gs, (anchor) => {
      if (!/<(?:\w+:)?pic[\s>]/.test(anchor)) return anchor;
      const { rows, columns } = shiftAt(/row>(\d+)</.exec(anchor)?.[1], /col>(\d+)</.exec(anchor)?.[1]);
      return anchor
        .replace(/(?<=row>)\d+(?=<)/g, (row) => String(Number(row) + rows))
        .replace(/(?<=col>)\d+(?=<)/g, (column) => String(Number(column) + columns));
    });
}

/** All that speaks of the cells outside of their sheet's own part: other sheets, names, charts, comments and pictures. */
export function withOthersFollowed(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  shiftOf: ShiftOf,
): ArchivePart[] {
  let changed = withOtherFormulas(
    parts,
    layout,
    sheet,
    (own) => (formula) => followedFormula(formula, own, sheet.name, shiftOf),
  );
  for (const part of linkedParts(parts, sheet.path)) {
    if (/comment/i.test(part) && part.endsWith('.xml'))
      changed = withPartChanged(changed, part, (xml) => withPlacesFollowed(xml, shiftOf));
    if (/drawing/i.test(part))
      changed = withPartChanged(changed, part, (xml) => withDrawingsFollowed(xml, shiftOf));
  }
  return changed;
}
