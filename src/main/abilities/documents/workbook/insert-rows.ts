// Puts new, empty rows into a sheet. Whatever lies below moves down, and all that refers to it follows: formulas, joined
// cells, filters, drawings and names. A range that ends right above takes the new rows in, so that a total counts them.
import { withTurnsKept } from './alternating-rows.ts';
import { posix } from 'node:path';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { attribute, decodeEntities, elementsOf } from '../formats/xml.ts';
import { movedFormula } from './book.ts';
import type { SheetEntry, WorkbookLayout } from './package.ts';
import { partText } from './package.ts';
import { placedRows, prefixOf } from './placed-cells.ts';
import { MAX_ROW, toRef } from './references.ts';

export interface NewRows {
  /** The number of the first one. */
  first: number;
  count: number;
}

const CELL = String.raw`(\$?[A-Z]{1,3}\$?)(\d{1,7})`;
const RANGE = new RegExp(`^${CELL}(?::${CELL})?$`, 'i');
const REFERENCE = new RegExp(
  String.raw`"(?:[^"]|"")*"|(?:(?<sheet>'(?:[^']|'')+'|[\p{L}_][\p{L}\p{N}_.:]*)!)?(?<![\p{L}\p{N}_.$])(?<cells>\$?[A-Z]{1,3}\$?\d{1,7}(?::\$?[A-Z]{1,3}\$?\d{1,7})?|\$?\d+:\$?\d+)(?![\p{L}\p{N}_.(!\[])`,
  'giu',
);

/** A cell, a range, or whole rows such as "3:4". */
function shiftedRange(cells: string, { first, count }: NewRows, grows: boolean): string {
  const moved = (row: number) => (row >= first ? row + count : row);
  const rows = /^(\$?)(\d+):(\$?)(\d+)$/.exec(cells);
  if (rows) return `${rows[1]}${moved(Number(rows[2]))}:${rows[3]}${moved(Number(rows[4]))}`;
  const [, start = '', top = '', end, bottom = ''] = RANGE.exec(cells) ?? [];
  if (!start) return cells;
  if (end === undefined) return `${start}${moved(Number(top))}`;
  const isRightAbove = grows && Number(bottom) === first - 1 && Number(top) < first - 1;
  return `${start}${moved(Number(top))}:${end}${isRightAbove ? Number(bottom) + count : moved(Number(bottom))}`;
}

/** `own` is the sheet that the formula stands in, and `changed` the one with the new rows. */
function shiftedFormula(formula: string, own: string, changed: string, rows: NewRows): string {
  return formula.replace(REFERENCE, (written: string, ...found: unknown[]) => {
    const { sheet, cells } = found.at(-1) as Record<string, string | undefined>;
    if (!cells) return written;
    const name = sheet?.replace(/^'|'$/g, '').replaceAll("''", "'") ?? own;
    if (name.toLowerCase() !== changed.toLowerCase()) return written;
    return written.slice(0, written.length - cells.length) + shiftedRange(cells, rows, true);
  });
}

const FORMULAS = /(<((?:\w+:)?(?:f|formula\d?|definedName))(?:\s[^<>]*)?(?<!\/)>)([^<]+)(<\/\2>)/g;

function withFormulas(xml: string, change: (formula: string) => string): string {
  return xml.replace(FORMULAS, (written, opening: string, _: string, formula: string, closing: string) => {
    const plain = decodeEntities(formula);
    const changed = change(plain);
    return changed === plain ? written : opening + escapeXml(changed) + closing;
  });
}

/** Formulas that are written once for several cells would read differently some rows further down. */
function withoutSharing(xml: string): string {
  const first = new Map<string, { formula: string; ref: string }>();
  const pieces: string[] = [];
  let from = 0;
  for (const { cells } of placedRows(xml)) {
    for (const { content, ref, tag } of cells) {
      const [formula] = content.includes('shared') ? elementsOf(content, 'f') : [];
      if (!formula || attribute(formula, 't') !== 'shared') continue;
      const group = attribute(formula, 'si');
      const own = decodeEntities(formula.content);
      if (own) first.set(group, { formula: own, ref });
      const known = first.get(group);
      if (!known) continue;
      const prefix = prefixOf(tag);
      const text = escapeXml(own || movedFormula(known.formula, known.ref, ref));
      pieces.push(
        xml.slice(from, tag.end),
        content.replace(
          /<(?:\w+:)?f\s[^<>]*?(?:\/>|>[^<]*<\/(?:\w+:)?f>)/,
          () => `<${prefix}f>${text}</${prefix}f>`,
        ),
      );
      from = tag.end + content.length;
    }
  }
  return pieces.join('') + xml.slice(from);
}

/** The rows and cells below, with their new places. */
function withRowsMoved(xml: string, { first, count }: NewRows): string {
  const pieces: string[] = [];
  let from = 0;
  const put = (start: number, end: number, text: string) => {
    pieces.push(xml.slice(from, start), text);
    from = end;
  };
  const placed = (name: string, attributes: string, place: string, isEmpty: boolean) => {
    const others = attributes.replace(/(?:^|\s)r\s*=\s*(?:"[^"]*"|'[^']*')/, '').trim();
    return `<${name} r="${place}"${others && ` ${others}`}${isEmpty ? '/>' : '>'}`;
  };
  for (const { row, tag, cells } of placedRows(xml)) {
    if (row < first) continue;
    if (row + count > MAX_ROW)
      throw new Error(`row ${row} is filled, so there is no room for new rows above it`);
    put(tag.start, tag.end, placed(tag.name, tag.attributes, String(row + count), tag.kind === 'empty'));
    for (const cell of cells) {
      const place = toRef(cell.column, cell.row + count);
      put(
        cell.tag.start,
        cell.tag.end,
        placed(cell.tag.name, cell.attributes, place, cell.tag.kind === 'empty'),
      );
    }
  }
  return pieces.join('') + xml.slice(from);
}

const TAG_WITH_PLACE =
  /<((?:\w+:)?\w+)(?=\s)[^<>]*\s(?:ref|sqref|activeCell|topLeftCell)="[^<>]*>|(?<=<xm:sqref>)[^<]*/g;
const PLACE = /(?<=\s(?:ref|sqref|activeCell|topLeftCell)=")[^"]*/g;
/** What stays as large as it is when rows are put in right below. */
const NEVER_GROWS = /(?:mergeCell|hyperlink|selection|omment|pane|f)$/;

/** Whatever names cells outside of formulas. */
function withPlaces(xml: string, rows: NewRows): string {
  const shifted = (cells: string, grows: boolean) =>
    cells
      .split(' ')
      .map((each) => shiftedRange(each, rows, grows))
      .join(' ');
  return xml.replace(TAG_WITH_PLACE, (written, tag?: string) =>
    tag ? written.replace(PLACE, (cells) => shifted(cells, !NEVER_GROWS.test(tag))) : shifted(written, true),
  );
}

/** A drawing counts rows from 0. */
function withAnchors(xml: string, { first, count }: NewRows): string {
  return xml.replace(/(<((?:\w+:)?[Rr]ow)>)(\d+)(?=<\/\2>)/g, (_, opening: string, __, row: string) => {
    const moved = Number(row) >= first - 1 ? Number(row) + count : Number(row);
    return `${opening}${moved}`;
  });
}

function linkedParts(parts: readonly ArchivePart[], path: string): string[] {
  const folder = posix.dirname(path);
  const links = partText(parts, posix.join(folder, '_rels', `${posix.basename(path)}.rels`));
  return Array.from(elementsOf(links, 'Relationship'), (link) => {
    const target = attribute(link, 'Target');
    return posix.join('/', target.startsWith('/') ? '' : folder, target).slice(1);
  });
}

export function withNewRows(
  parts: readonly ArchivePart[],
  { sheets, workbook }: WorkbookLayout,
  { name, path }: SheetEntry,
  rows: NewRows,
): ArchivePart[] {
  let changed = [...parts];
  const rewrite = (part: string, change: (xml: string) => string) => {
    const text = findPart(changed, part)?.toString('utf8');
    const news = text === undefined ? undefined : change(text);
    if (news !== undefined && news !== text) changed = putPart(changed, part, Buffer.from(news));
  };
  const inOwn = (own: string) => (formula: string) => shiftedFormula(formula, own, name, rows);
  for (const sheet of sheets) {
    rewrite(sheet.path, (xml) => {
      const isOwn = sheet.path === path;
      const plain = isOwn || xml.includes(escapeXml(name)) ? withoutSharing(xml) : xml;
      const moved = withFormulas(isOwn ? withRowsMoved(plain, rows) : plain, inOwn(sheet.name));
      return isOwn ? withTurnsKept(withPlaces(moved, rows), rows) : moved;
    });
  }
  rewrite(workbook, (xml) => withFormulas(xml, inOwn('')));
  for (const part of linkedParts(parts, path)) {
    if (/table|comment/i.test(part)) rewrite(part, (xml) => withPlaces(xml, rows));
    if (/drawing/i.test(part)) rewrite(part, (xml) => withAnchors(xml, rows));
  }
  for (const { name: part } of parts) {
    if (/\/charts\/[^/]*\.xml$/.test(part)) rewrite(part, (xml) => withFormulas(xml, inOwn('')));
    const ofSheet = ` sheet="${escapeXml(name)}"`;
    if (/pivotCacheDefinition/.test(part))
      rewrite(part, (xml) => (xml.includes(ofSheet) ? withPlaces(xml, rows) : xml));
  }
  return changed;
}
