// The JSON of a record with a long list, which would stall the keys if it were made or read in one go.
import { asList, asRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { pacer } from '../process/pacer.ts';

const ROWS_PER_PIECE = 50;
const BYTES_PER_PIECE = 128 * 1024;

/**
 * The record in pieces made on demand: of each of its lists, a few rows at a time. `list` comes last, after at least one
 * other field. It has the rows of now; one that changes in place may be written as it is by then.
 */
export function jsonPieces(record: UnknownRecord, list: string, indent?: number): Iterable<string> {
  const json = (value: unknown) => JSON.stringify(value, null, indent);
  const lineEnd = indent ? '\n' : '';
  const inner = (text: string) => text.slice(1, -1 - lineEnd.length);
  const { [list]: all, ...rest } = record;
  const fields = Object.entries({ ...rest, [list]: asList(all) })
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) =>
      Array.isArray(value) ? { name, rows: [...value] } : inner(json({ [name]: value })),
    );
  return (function* () {
    for (const [at, field] of fields.entries()) {
      const before = at > 0 ? ',' : '{';
      if (typeof field === 'string') {
        yield before + field;
        continue;
      }
      yield `${before}${lineEnd}${json(field.name)}:[`;
      for (let start = 0; start < field.rows.length; start += ROWS_PER_PIECE)
        yield (start > 0 ? ',' : '') + inner(json(field.rows.slice(start, start + ROWS_PER_PIECE)));
      yield `${lineEnd}]`;
    }
    yield `${lineEnd}}`;
  })();
}

/**
 * The record in indented JSON, whoever wrote it. Each row then begins and ends on a line of its own, and no text holds a
 * line break. Throws when it is laid out in another way.
 */
export async function readJsonPieces(bytes: Buffer, list: string): Promise<UnknownRecord> {
  const first = bytes.indexOf('{', bytes.indexOf(`${JSON.stringify(list)}:`));
  const margin = bytes.toString('latin1', bytes.lastIndexOf('\n', first), first);
  if (!/^\n +$/.test(margin)) throw new SyntaxError('Its rows are not on lines of their own.');
  const rowEnd = `${margin}}`;
  const rows: unknown[] = [];
  const pace = pacer();
  let start = first;
  for (let end = 0; end >= 0;) {
    end = bytes.indexOf(`${rowEnd},${margin}{`, start + BYTES_PER_PIECE);
    const last = end < 0 ? bytes.indexOf(`${rowEnd}\n`, start) : end;
    if (last < 0) throw new SyntaxError('Its list does not end.');
    rows.push(...asList(JSON.parse(`[${bytes.toString('utf8', start, last + rowEnd.length)}]`)));
    start = last + rowEnd.length + 1;
    await pace();
  }
  const rest = asRecord(JSON.parse(bytes.toString('utf8', 0, first) + bytes.toString('utf8', start)));
  return { ...rest, [list]: rows };
}
