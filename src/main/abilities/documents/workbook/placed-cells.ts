// The cells of a sheet, each with its place. A program may leave the places out: then a cell lies beside the one before it.
import { attribute, tagsOf, type XmlElement, type XmlTag } from '../formats/xml.ts';
import { parseRef, toRef, type CellPosition } from './references.ts';

export interface PlacedCell extends XmlElement, CellPosition {
  /** Such as "B7". */
  ref: string;
  tag: XmlTag;
  start: number;
  end: number;
}

export interface PlacedRow {
  row: number;
  tag: XmlTag;
  start: number;
  end: number;
  /** Where another cell goes at the end. */
  contentEnd: number;
  cells: PlacedCell[];
}

const OWN_PLACE = /(?:^|\s)r\s*=\s*["']([^"']*)["']/;

/** An element's name without its prefix. */
export const localName = ({ name }: XmlTag) => name.slice(name.indexOf(':') + 1);

/** With its colon, or nothing. */
export const prefixOf = ({ name }: XmlTag) => name.slice(0, name.indexOf(':') + 1);

/** In the order of the file. */
export function* placedRows(xml: string): Generator<PlacedRow> {
  let last = 0;
  let row: PlacedRow | undefined;
  let opened: XmlTag | undefined;
  const begin = (tag: XmlTag): PlacedRow => {
    last = Number(attribute(tag, 'r')) || last + 1;
    return { row: last, tag, start: tag.start, end: tag.end, contentEnd: tag.end, cells: [] };
  };
  const addCell = (tag: XmlTag, closing: XmlTag) => {
    opened = undefined;
    if (!row) return;
    const next = { column: (row.cells.at(-1)?.column ?? 0) + 1, row: row.row };
    const [, written = ''] = OWN_PLACE.exec(tag.attributes) ?? [];
    const place = parseRef(written) ?? next;
    row.cells.push({
      ...place,
      ref: toRef(place.column, place.row),
      attributes: tag.attributes,
      content: tag === closing ? '' : xml.slice(tag.end, closing.start),
      tag,
      start: tag.start,
      end: closing.end,
    });
  };
  for (const tag of tagsOf(xml)) {
    const name = localName(tag);
    if (name === 'c') {
      if (tag.kind === 'empty') addCell(tag, tag);
      else if (tag.kind === 'open') opened = tag;
      else if (opened) addCell(opened, tag);
    } else if (name === 'row') {
      // One that is not closed ends where the next begins.
      if (row) yield tag.kind === 'close' ? { ...row, end: tag.end, contentEnd: tag.start } : row;
      row = tag.kind === 'close' ? undefined : begin(tag);
      if (row && tag.kind === 'empty') {
        yield row;
        row = undefined;
      }
    }
  }
  if (row) yield row;
}

let latest: { xml: string; rows: readonly PlacedRow[] } | undefined;

/** All at once, for a change: each of its parts looks at the same sheet, and reading a large one takes most of the time. */
export function allRows(xml: string): readonly PlacedRow[] {
  if (latest?.xml !== xml) latest = { xml, rows: [...placedRows(xml)] };
  return latest.rows;
}

export const allCells = (xml: string) => allRows(xml).flatMap(({ cells }) => cells);

export function* placedCells(xml: string): Generator<PlacedCell> {
  for (const { cells } of placedRows(xml)) yield* cells;
}

/** By hand or by a filter. Also of a column. */
export const isHidden = (element: { attributes: string }) =>
  /^(?:1|true)$/.test(attribute(element, 'hidden'));
