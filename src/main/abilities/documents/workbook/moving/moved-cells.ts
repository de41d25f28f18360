// Rows of a list that change places: what names their cells elsewhere follows them. Their comments, links and pictures go along.
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { withOtherFormulas } from './moved-lines.ts';
import { withReferences } from './moved-references.ts';
import { linkedParts, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { parseRange, type CellPosition, type CellRange } from '../references.ts';
import { withPartChanged } from '../../formats/document-package.ts';

/** How many rows further down some cells go. 0 where they stay, or do not go as one. */
export type ShiftOf = (cells: CellRange) => number;

/** `at` is where a formula stands, when that is in the same sheet and stays: in a row it counts with what stands there now. */
function followed(cells: string, shiftOf: ShiftOf, at?: CellPosition): string {
  const area = parseRange(cells.replaceAll('$', ''));
  const shift = area ? shiftOf(area) : 0;
  const isOwnRow = area?.from.row === at?.row && area?.to.row === at?.row;
  return shift === 0 || isOwnRow ? cells : cells.replace(/\d+/g, (row) => String(Number(row) + shift));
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
  const shiftAt = (row: string | undefined, column: string | undefined) => {
    const place = { row: Number(row) + 1, column: Number(column) + 1 };
    return shiftOf({ from: place, to: place });
  };
  return xml
    .replace(/<((?:\w+:)?shape)\s(?:(?!<\/\1>).)*<\/\1>/gs, (shape) => {
      const rows = shiftAt(/:Row>(\d+)</.exec(shape)?.[1], /:Column>(\d+)</.exec(shape)?.[1]);
      return shape
        .replace(/(?<=:Row>)\d+/, (row) => String(Number(row) + rows))
        .replace(/(?<=:Anchor>)[^<]*/, (anchor) =>
          anchor
            .split(',')
            .map((part, at) => (at % 4 === 2 ? ` ${Math.max(0, Number(part) + rows)}` : part))
            .join(','),
        );
    })
    .replace(/<((?:\w+:)?(?:one|two)CellAnchor)[\s>](?:(?!<\/\1>).)*<\/\1>/gs, (anchor) => {
      if (!/<(?:\w+:)?pic[\s>]/.test(anchor)) return anchor;
      const rows = shiftAt(/row>(\d+)</.exec(anchor)?.[1], /col>(\d+)</.exec(anchor)?.[1]);
      return anchor.replace(/(?<=row>)\d+(?=<)/g, (row) => String(Number(row) + rows));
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
