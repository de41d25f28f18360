// The JSON of a record with a long list, which would stall the keys if it were made in one go.
import { asList, type UnknownRecord } from '../../../shared/basics/records.ts';

const ROWS_PER_PIECE = 200;

/** The record as it is now, in pieces made on demand. The list comes last, after at least one other field. */
export function jsonPieces(record: UnknownRecord, list: string, indent?: number): Iterable<string> {
  const json = (value: unknown) => JSON.stringify(value, null, indent);
  const { [list]: all, ...rest } = record;
  const opening = `${json(rest).slice(0, -1)},${json(list)}:[`;
  const rows = [...asList(all)];
  return (function* () {
    yield opening;
    for (let start = 0; start < rows.length; start += ROWS_PER_PIECE) {
      const piece = json(rows.slice(start, start + ROWS_PER_PIECE)).slice(1, -1);
      yield (start > 0 ? ',' : '') + piece;
    }
    yield ']}';
  })();
}
