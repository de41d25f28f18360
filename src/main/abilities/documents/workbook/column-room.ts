// Makes a column wider where a change gives it a number that no longer fits: a spreadsheet shows "###" in its place.
import { putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { attribute, elementsOf, tagsOf } from '../formats/xml.ts';
import { GENERAL, type CellStyles } from './cell-styles.ts';
import { readCell } from './cells.ts';
import { partText, type WorkbookLayout } from './package.ts';
import { localName, placedCells, prefixOf } from './placed-cells.ts';
import { widestAs } from './shown-numbers.ts';

const USUAL_WIDTH = 8.43;
const USUAL_SIZE = 11;
/** Of a digit's width. */
const BOLD = 1.08;
const MARK = 0.55;
const MARGIN = 1;

/** How much room the widest number of each column takes, in digits of the usual font. */
function roomNeeded(xml: string, styles: CellStyles): Map<number, number> {
  const needed = new Map<number, number>();
  const largest = new Map<string, number>();
  for (const cell of placedCells(xml)) {
    const { value } = readCell(cell, []);
    const style = Number(attribute(cell, 's'));
    const format = styles.formatOf(style);
    // Without a format a number is rounded to fit.
    if (typeof value !== 'number' || attribute(cell, 't') === 's' || format === GENERAL) continue;
    // In the same format, a smaller number needs no more room.
    const like = `${cell.column} ${style} ${value < 0}`;
    if (Math.abs(value) <= (largest.get(like) ?? -1)) continue;
    largest.set(like, Math.abs(value));
    const text = widestAs(format, value);
    const marks = text.match(/[.,:' ]/g)?.length ?? 0;
    const { size, isBold } = styles.fontOf(style);
    const digits = text.length - marks * (1 - MARK);
    const room = digits * (size / USUAL_SIZE) * (isBold ? BOLD : 1) + MARGIN;
    needed.set(cell.column, Math.max(needed.get(cell.column) ?? 0, room));
  }
  return needed;
}

function widthsIn(xml: string): (column: number) => number {
  const head = xml.slice(0, xml.search(/<(?:\w+:)?sheetData[\s/>]/));
  const columns = [...elementsOf(head, 'col')];
  const [format] = elementsOf(head, 'sheetFormatPr');
  const usual = Number(format && attribute(format, 'defaultColWidth')) || USUAL_WIDTH;
  return (column) => {
    const own = columns.find(
      (each) => column >= Number(attribute(each, 'min')) && column <= Number(attribute(each, 'max')),
    );
    return Number(own && attribute(own, 'width')) || usual;
  };
}

/** The sheet with a column of its own width. What else is said of columns stays. */
function withWidth(xml: string, column: number, width: number): string {
  const data = [...tagsOf(xml)].find((tag) => localName(tag) === 'sheetData');
  if (!data) return xml;
  const prefix = prefixOf(data);
  const made = (from: number, to: number, others: string) =>
    `<${prefix}col min="${from}" max="${to}"${others}/>`;
  const own = ` width="${width}" customWidth="1"`;
  const head = [...tagsOf(xml.slice(0, data.start))];
  const columns = head.filter((tag) => localName(tag) === 'col' && tag.kind !== 'close');
  const around = columns.find(
    (tag) => column >= Number(attribute(tag, 'min')) && column <= Number(attribute(tag, 'max')),
  );
  if (around) {
    const [min, max] = [Number(attribute(around, 'min')), Number(attribute(around, 'max'))];
    const others = ` ${around.attributes}`.replace(/\s(?:min|max)\s*=\s*(?:"[^"]*"|'[^']*')/g, '');
    const kept = others.replace(/\s(?:width|customWidth|bestFit)\s*=\s*(?:"[^"]*"|'[^']*')/g, '');
    const pieces = [
      min < column ? made(min, column - 1, others) : '',
      made(column, column, own + kept),
      max > column ? made(column + 1, max, others) : '',
    ];
    return xml.slice(0, around.start) + pieces.join('') + xml.slice(around.end);
  }
  const next = columns.find((tag) => Number(attribute(tag, 'min')) > column);
  const closing = head.find((tag) => localName(tag) === 'cols' && tag.kind === 'close');
  const at = next?.start ?? closing?.start;
  const written = made(column, column, own);
  return at === undefined
    ? `${xml.slice(0, data.start)}<${prefix}cols>${written}</${prefix}cols>${xml.slice(data.start)}`
    : xml.slice(0, at) + written + xml.slice(at);
}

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
    const had = roomNeeded(old, styles);
    const widthOf = widthsIn(now);
    // What was shown in a column no wider has room in this one too.
    const shownAlready = (width: number) =>
      Math.max(0, ...Array.from(had, ([column, room]) => (widthOf(column) <= width ? room : 0)));
    let xml = now;
    for (const [column, room] of roomNeeded(now, styles))
      if (room > widthOf(column) && room > shownAlready(widthOf(column)))
        xml = withWidth(xml, column, Math.ceil(room + MARGIN));
    if (xml !== now) parts = putPart(parts, path, Buffer.from(xml));
  }
  return parts;
}
