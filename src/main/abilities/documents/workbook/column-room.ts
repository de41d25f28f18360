// Makes a column wider where a change gives it a number that no longer fits: a spreadsheet shows "###" in its place.
import { putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { partText } from '../formats/document-package.ts';
import { attribute, elementsOf } from '../formats/xml.ts';
import { GENERAL, type CellStyles } from './cell-styles.ts';
import { readCell } from './cells.ts';
import { type WorkbookLayout } from './package.ts';
import { parted, spansIn, withColumnSpans } from './moving/column-widths.ts';
import { placedCells } from './placed-cells.ts';
import { widestAs } from './number-formats.ts';

const USUAL_WIDTH = 8.43;
const USUAL_SIZE = 11;
/** Of a digit's width. */
const BOLD = 1.08;
const MARK = 0.55;
const MARGIN = 1;

interface WideNumber {
  column: number;
  style: number;
  value: number;
}

/** How much room the widest number of each column takes, in digits of the usual font. */
function roomNeeded(xml: string, styles: CellStyles): Map<number, number> {
  const formats = styles.formats;
  // In the same format, a smaller number needs no more room.
  const largest = new Map<string, WideNumber>();
  for (const cell of placedCells(xml)) {
    const style = Number(attribute(cell, 's'));
    // Without a format a number is rounded to fit.
    if ((formats[style] ?? GENERAL) === GENERAL || attribute(cell, 't') === 's') continue;
    const { value } = readCell(cell, []);
    if (typeof value !== 'number') continue;
    const like = `${cell.column} ${style} ${value < 0}`;
    const known = largest.get(like);
    if (!known || Math.abs(value) > Math.abs(known.value))
      largest.set(like, { column: cell.column, style, value });
  }
  const needed = new Map<number, number>();
  for (const { column, style, value } of largest.values()) {
    const text = widestAs(styles.formatOf(style), value);
    const marks = text.match(/[.,:' ]/g)?.length ?? 0;
    const { size, isBold } = styles.fontOf(style);
    const digits = text.length - marks * (1 - MARK);
    const room = digits * (size / USUAL_SIZE) * (isBold ? BOLD : 1) + MARGIN;
    needed.set(column, Math.max(needed.get(column) ?? 0, room));
  }
  return needed;
}

function widthsIn(xml: string): (column: number) => number {
  const head = xml.slice(0, xml.search(/<(?:\w+:)?sheetData[\s/>]/));
  const columns = spansIn(head);
  const [format] = elementsOf(head, 'sheetFormatPr');
  const usual = Number(format && attribute(format, 'defaultColWidth')) || USUAL_WIDTH;
  return (column) => {
    const own = columns.find(({ from, to }) => column >= from && column <= to);
    return Number(own && attribute(own, 'width')) || usual;
  };
}

/** The sheet with a column of its own width. What else is said of columns stays. */
const withWidth = (xml: string, column: number, width: number) =>
  withColumnSpans(xml, (spans) => {
    const all = parted(parted(spans, column), column + 1);
    const { attributes = '' } = all.find(({ from }) => from === column) ?? {};
    const kept = attributes.replace(/\s(?:width|customWidth|bestFit)\s*=\s*(?:"[^"]*"|'[^']*')/g, '');
    const own = { from: column, to: column, attributes: ` width="${width}" customWidth="1"${kept}` };
    return [...all.filter(({ from }) => from !== column), own];
  });

export function withRoom(
  before: readonly ArchivePart[],
  after: readonly ArchivePart[],
  { sheets }: WorkbookLayout,
  styles: CellStyles,
): readonly ArchivePart[] {
  let parts = after;
  for (const { path } of sheets) {
    const [old, now] = [partText(before, path), partText(after, path)];
    if (old === now) continue;
    const widthOf = widthsIn(now);
    const tooWide = [...roomNeeded(now, styles)].filter(([column, room]) => room > widthOf(column));
    if (tooWide.length === 0) continue;
    const had = roomNeeded(old, styles);
    // What was shown in a column no wider has room in this one too.
    const shownAlready = (width: number) =>
      Math.max(0, ...Array.from(had, ([column, room]) => (widthOf(column) <= width ? room : 0)));
    let xml = now;
    for (const [column, room] of tooWide)
      if (room > shownAlready(widthOf(column))) xml = withWidth(xml, column, Math.ceil(room + MARGIN));
    if (xml !== now) parts = putPart(parts, path, Buffer.from(xml));
  }
  return parts;
}
