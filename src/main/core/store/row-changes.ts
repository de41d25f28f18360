// What differs between two states of a record that a long list makes large. It is small enough to be written at each
// change, and can be applied again to a record that has it already.
import { asList, asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';

export interface RowChanges {
  /** The name of the long list. */
  list: string;
  /** All that the record holds beside the list. */
  rest: UnknownRecord;
  /** The ids of the rows that came, went or changed. */
  changed: readonly string[];
  /** Those that are there now, in order, each with its place. */
  put: readonly { at: number; row: unknown }[];
}

const idOf = (row: unknown) => asString(asRecord(row).id);

/** A row that did not change is the same object, and such rows keep their order. */
export function rowChanges(list: string, before: unknown, after: unknown): RowChanges {
  const { [list]: rows, ...rest } = asRecord(after);
  const now = asList(rows);
  const others = new Set(asList(asRecord(before)[list])).symmetricDifference(new Set(now));
  const changed = new Set([...others].map(idOf));
  const put = now.flatMap((row, at) => (changed.has(idOf(row)) ? [{ at, row }] : []));
  return { list, rest, changed: [...changed], put };
}

export function withRowChanges({ list, rest, changed, put }: RowChanges, record: unknown): UnknownRecord {
  const ids = new Set(changed);
  const rows = asList(asRecord(record)[list]).filter((row) => !ids.has(idOf(row)));
  for (const { at, row } of put) rows.splice(at, 0, row);
  return { ...rest, [list]: rows };
}
