// The columns of a table, which the file also lists by their headings. A list that differs from the cells spoils the file.
import { escapeXml } from '../../../../../shared/text/escape-xml.ts';
import { putPart } from '../../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../../core/archive/zip-format.ts';
import { attribute, elementsOf } from '../../formats/xml.ts';
import { movedSpan, type LineChange } from './moved-references.ts';
import { tablesOf } from '../package.ts';
import { parseRange, toRef, type CellPosition } from '../references.ts';

const COLUMN = /<((?:\w+:)?tableColumn)(?=\s)[^<>]*(?:(?<=\/)>|>.*?<\/\1>)/gs;
/** Of a column that has no heading yet. No person writes it. */
const UNNAMED = '\u2060';

/** Throws where a table would be left without its headings or its rows. */
export function withTableColumns(xml: string, change: LineChange): string {
  const [table] = elementsOf(xml, 'table');
  const range = table && parseRange(attribute(table, 'ref'));
  if (!range) return xml;
  const { from, to } = range;
  const { first, count, isRemoval } = change;
  if (change.axis === 'row') {
    const heading = attribute(table, 'headerRowCount') === '0' ? 0 : 1;
    const left = movedSpan(from.row + heading, to.row, change);
    const isHeadless = heading > 0 && !movedSpan(from.row, from.row, change);
    if (isRemoval && (!left || isHeadless))
      throw new Error(
        `rows ${from.row} to ${to.row} are the table "${attribute(table, 'displayName')}", which needs its headings and one row — clear its cells instead`,
      );
    return xml;
  }
  const isInside = isRemoval
    ? first <= to.column && first + count > from.column
    : first > from.column && first <= to.column;
  if (!isInside) return xml;
  const columns = Array.from(xml.matchAll(COLUMN), ([written]) => written);
  const ids = columns.map((column) => Number(/\sid="(\d+)"/.exec(column)?.[1]));
  const added = Array.from(
    { length: count },
    (_, index) => `<tableColumn id="${Math.max(...ids) + 1 + index}" name="${UNNAMED}${index}"/>`,
  );
  const kept = isRemoval
    ? columns.filter((_, at) => from.column + at < first || from.column + at >= first + count)
    : columns.toSpliced(first - from.column, 0, ...added);
  if (kept.length === 0)
    throw new Error(
      `these columns are all of the table "${attribute(table, 'displayName')}" — clear its cells instead`,
    );
  return xml.replace(
    /(<((?:\w+:)?tableColumns)(?:\s[^<>]*)?>).*?(?=<\/\2>)/s,
    (_, opening: string) => opening.replace(/count="\d+"/, `count="${kept.length}"`) + kept.join(''),
  );
}

/** Gives new columns of a table the headings that their cells have by now. Throws for one without. */
export function withNewHeadings(
  parts: readonly ArchivePart[],
  sheetPath: string,
  headingAt: (place: CellPosition) => string,
): readonly ArchivePart[] {
  let changed = parts;
  for (const { path, xml, table, range } of tablesOf(parts, sheetPath)) {
    if (!xml.includes(UNNAMED)) continue;
    const hasHeadings = attribute(table, 'headerRowCount') !== '0';
    const names = new Set(
      Array.from(elementsOf(xml, 'tableColumn'), (each) => attribute(each, 'name').toLowerCase()),
    );
    const columns = names.size;
    let column = range.from.column - 1;
    const named = xml.replace(COLUMN, (written) => {
      column++;
      if (!written.includes(UNNAMED)) return written;
      const place = { column, row: range.from.row };
      const heading = hasHeadings ? headingAt(place) : `Column${columns + column}`;
      const ref = toRef(place.column, place.row);
      if (!heading || names.has(heading.toLowerCase()))
        throw new Error(`the new column lies in a table, so give it a heading of its own in ${ref}`);
      names.add(heading.toLowerCase());
      return written.replace(/name="[^"]*"/, () => `name="${escapeXml(heading)}"`);
    });
    changed = putPart(changed, path, Buffer.from(named));
  }
  return changed;
}
