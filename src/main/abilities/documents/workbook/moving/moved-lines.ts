// Puts empty rows or columns into a sheet, or takes some out. Whatever lies behind moves, and all that refers to it follows:
// formulas, joined cells, filters, drawings and names. A range that ends right above new ones takes them in, so that a total
// counts them.
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { partText, withPartChanged } from '../../formats/document-package.ts';
import { attribute, decodeEntities, elementsOf, type Splice, spliced } from '../../formats/xml.ts';
import { CellStyles } from '../cell-styles.ts';
import { copiedFormula } from '../formulas/book.ts';
import { withAnchors, withPageBreaks, withPlaces, withWidths } from './moved-places.ts';
import { lastOf, movedFormulaOf, movedLine, withFormulas, type LineChange } from './moved-references.ts';
import { linkedParts, type SheetEntry, type WorkbookLayout } from '../package.ts';
import { withPivotSources } from '../pivots.ts';
import {
  allCells,
  placedCells,
  placedRows,
  prefixOf,
  type PlacedCell,
  type PlacedRow,
} from '../placed-cells.ts';
import { toRef } from '../references.ts';
import { withTableColumns } from './table-columns.ts';

/** Formulas that are written once for several cells would read differently some rows further down. */
export function withoutSharing(xml: string): string {
  if (!/\st=["']shared/.test(xml)) return xml;
  const first = new Map<string, { formula: string; ref: string }>();
  const splices: Splice[] = [];
  for (const { content, ref, tag } of placedCells(xml)) {
    const [formula] = content.includes('shared') ? elementsOf(content, 'f') : [];
    if (!formula || attribute(formula, 't') !== 'shared') continue;
    const group = attribute(formula, 'si');
    const own = decodeEntities(formula.content);
    if (own) first.set(group, { formula: own, ref });
    const known = first.get(group);
    if (!known) continue;
    const prefix = prefixOf(tag);
    const written = escapeXml(own || copiedFormula(known.formula, known.ref, ref));
    const text = content.replace(
      /<(?:\w+:)?f\s[^<>]*?(?:\/>|>[^<]*<\/(?:\w+:)?f>)/,
      () => `<${prefix}f>${written}</${prefix}f>`,
    );
    splices.push({ start: tag.end, end: tag.end + content.length, text });
  }
  return spliced(xml, splices);
}

const OWN_PLACE = /(?:^|\s)(?:r|spans)\s*=\s*(?:"[^"]*"|'[^']*')/g;

export const placed = (name: string, attributes: string, place: string, isEmpty: boolean) => {
  const others = attributes.replace(OWN_PLACE, '').trim();
  return `<${name} r="${place}"${others && ` ${others}`}${isEmpty ? '/>' : '>'}`;
};

/** The rows and cells behind, with their new places. Cells of a new column have the colours that those around them share. */
function withCellsMoved(xml: string, change: LineChange, like: number, styles: CellStyles): string {
  const { axis, first, count, isRemoval } = change;
  const splices: Splice[] = [];
  const put = (start: number, end: number, text: string) => splices.push({ start, end, text });
  const isFull = (line: number) => !isRemoval && line >= first && line + count > lastOf(change);
  const newCells = ({ cells, row, tag }: PlacedRow) => {
    const near = cells.filter(({ column }) => column >= first - 2 && column <= first + 1);
    const own = near.find(({ column }) => column === like);
    const others = near.filter((cell) => cell !== own).map((cell) => Number(attribute(cell, 's')));
    const style = own && styles.withShared(Number(attribute(own, 's')), others);
    if (!style || isRemoval) return '';
    const columns = Array.from({ length: count }, (_, index) => first + index);
    return columns.map((column) => `<${prefixOf(tag)}c r="${toRef(column, row)}" s="${style}"/>`).join('');
  };
  for (const place of placedRows(xml)) {
    const { row, tag, cells, start, end, contentEnd } = place;
    const newRow = axis === 'row' ? movedLine(row, change) : row;
    if (axis === 'row' && row < first) continue;
    if (axis === 'row' && isFull(row))
      throw new Error(`row ${row} is filled, so there is no room for new rows above it`);
    if (newRow === null) {
      put(start, end, '');
      continue;
    }
    put(tag.start, tag.end, placed(tag.name, tag.attributes, String(newRow), tag.kind === 'empty'));
    let added = axis === 'column' ? newCells(place) : '';
    for (const cell of cells) {
      const column = axis === 'column' ? movedLine(cell.column, change) : cell.column;
      if (axis === 'column' && isFull(cell.column))
        throw new Error(`${cell.ref} is filled, so there is no room for new columns before it`);
      if (column === null) {
        put(cell.start, cell.end, '');
        continue;
      }
      const opening = placed(
        cell.tag.name,
        cell.attributes,
        toRef(column, newRow),
        cell.tag.kind === 'empty',
      );
      const isBehind = cell.column >= first;
      put(cell.tag.start, cell.tag.end, (isBehind ? added : '') + opening);
      if (isBehind) added = '';
    }
    if (added && tag.kind !== 'empty') put(contentEnd, contentEnd, added);
  }
  return spliced(xml, splices);
}

type FormulaChange = (formula: string, cell?: PlacedCell) => string;

/** The formulas of a sheet. Those of its rules stand in no cell. */
export function withCellFormulas(xml: string, change: FormulaChange): string {
  const pieces: string[] = [];
  let from = 0;
  for (const cell of allCells(xml)) {
    if (!cell.content.includes('f>')) continue;
    pieces.push(
      xml.slice(from, cell.tag.end),
      withFormulas(cell.content, (formula) => change(formula, cell)),
    );
    from = cell.tag.end + cell.content.length;
  }
  return pieces.join('') + withFormulas(xml.slice(from), (formula) => change(formula));
}

const CHART = /\/charts\/[^/]*\.xml$/;

/** What may take a sheet's cells from elsewhere: the formulas of other sheets, of names and of charts. */
export function withOtherFormulas(
  parts: readonly ArchivePart[],
  { sheets, workbook }: WorkbookLayout,
  { name, path }: SheetEntry,
  changeIn: (own: string) => FormulaChange,
): ArchivePart[] {
  // Each program writes the quotation marks in a name in a way of its own.
  const [mentioned = ''] = name.split(/["&'<>]/).toSorted((one, other) => other.length - one.length);
  return parts.map((part) => {
    const sheet = sheets.find((each) => each.path === part.name);
    const isOther = sheet
      ? sheet.path !== path && part.data.includes(mentioned)
      : part.name === workbook || CHART.test(part.name);
    if (!isOther) return part;
    const xml = part.data.toString('utf8');
    const plain = sheet ? withoutSharing(xml) : xml;
    const change = changeIn(sheet?.name ?? '');
    const changed = sheet
      ? withCellFormulas(plain, change)
      : withFormulas(plain, (formula) => change(formula));
    return changed === plain ? part : { ...part, data: Buffer.from(changed) };
  });
}

/** A name of the program's own, such as what is printed, that has lost its cells. */
const LOST_NAME = /<((?:\w+:)?definedName)\s[^<>]*name="_xlnm\.[^<>]*>[^<]*#REF![^<]*<\/\1>/g;

/** New columns look like the column `like`. */
export function withLinesMoved(
  parts: readonly ArchivePart[],
  layout: WorkbookLayout,
  sheet: SheetEntry,
  change: LineChange,
  like = change.first - 1,
): ArchivePart[] {
  const { name, path } = sheet;
  let changed = withOtherFormulas(parts, layout, sheet, (own) => movedFormulaOf(own, name, change));
  const rewrite = (part: string, toNew: (xml: string) => string) => {
    changed = withPartChanged(changed, part, toNew);
  };
  const styles = new CellStyles(partText(parts, layout.styles));
  rewrite(path, (xml) => {
    const cells = withCellsMoved(withoutSharing(xml), change, like, styles);
    const moved = withCellFormulas(cells, movedFormulaOf(name, name, change));
    return withPageBreaks(withWidths(withPlaces(moved, change), change, like), change);
  });
  rewrite(layout.styles, () => styles.xml);
  rewrite(layout.workbook, (xml) => xml.replace(LOST_NAME, ''));
  for (const part of linkedParts(parts, path)) {
    if (/table/i.test(part)) rewrite(part, (xml) => withPlaces(withTableColumns(xml, change), change));
    if (/comment/i.test(part) && part.endsWith('.xml')) rewrite(part, (xml) => withPlaces(xml, change));
    if (/drawing/i.test(part)) rewrite(part, (xml) => withAnchors(xml, change));
  }
  return withPivotSources(changed, name, (xml) => withPlaces(xml, change));
}
