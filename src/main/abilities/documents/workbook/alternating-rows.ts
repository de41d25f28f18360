// Rows that take turns in their look, such as white and grey, go on doing so below new rows.
import { attribute } from '../formats/xml.ts';
import type { NewRows } from './insert-rows.ts';
import { placedRows, type PlacedRow } from './placed-cells.ts';

const lookOf = (row: PlacedRow | undefined) =>
  row?.cells.map(({ column, tag }) => `${column}:${attribute(tag, 's')}`).join(' ') ?? '';

/** From a sheet in which the rows below the new ones have already moved down. */
export function withTurnsKept(xml: string, { first, count }: NewRows): string {
  if (count % 2 === 0) return xml;
  const rows = new Map(Array.from(placedRows(xml), (row) => [row.row, row]));
  const below = first + count;
  const turns = [rows.get(below), rows.get(first - 1)] as const;
  const [one, other] = turns.map(lookOf);
  if (!one || !other || one === other || lookOf(rows.get(first - 2)) !== one) return xml;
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
