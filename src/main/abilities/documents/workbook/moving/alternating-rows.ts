// Rows that take turns in their look, such as white and grey, go on doing so below rows that come or go.
import { attribute, elementsOf } from '../../formats/xml.ts';
import type { LineChange } from './moved-references.ts';
import { placedRows, type PlacedRow } from '../placed-cells.ts';
import { parseRange } from '../references.ts';

const lookOf = (row: PlacedRow | undefined) =>
  row?.cells.map(({ column, tag }) => `${column}:${attribute(tag, 's')}`).join(' ') ?? '';

/** Rows that belong together by joined cells differ for that reason. */
const isInBlocks = (xml: string, row: number) =>
  Array.from(elementsOf(xml, 'mergeCell'), (merged) => parseRange(attribute(merged, 'ref'))).some(
    (range) => range && range.from.row < range.to.row && range.from.row <= row && range.to.row >= row - 1,
  );

/** From a sheet in which the rows below have already moved. */
export function withTurnsKept(xml: string, { first, count, isRemoval }: LineChange): string {
  const below = isRemoval ? first : first + count;
  if (count % 2 === 0 || isInBlocks(xml, below)) return xml;
  const rows = new Map(Array.from(placedRows(xml), (row) => [row.row, row]));
  // Above the change they still take turns: it is the one or the other that now stands right above.
  const [above, second] = [rows.get(first - 1), rows.get(first - 2)];
  const turns = [rows.get(below), isRemoval ? second : above] as const;
  const [one, other] = turns.map(lookOf);
  if (!one || !other || one === other || lookOf(isRemoval ? above : second) !== one) return xml;
  const pieces: string[] = [];
  let from = 0;
  for (let index = 0; lookOf(rows.get(below + index)) === (index % 2 === 0 ? one : other); index++) {
    const like = turns[(index + 1) % 2]?.cells ?? [];
    for (const [position, { tag }] of (rows.get(below + index)?.cells ?? []).entries()) {
      const style = attribute(like[position]?.tag ?? tag, 's');
      const opening = xml.slice(tag.start, tag.end).replace(/(\ss=["'])\d+/, `$1${style}`);
      pieces.push(xml.slice(from, tag.start), opening);
      from = tag.end;
    }
  }
  return pieces.join('') + xml.slice(from);
}
