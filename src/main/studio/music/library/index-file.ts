// The index on disk: one JSON array, read and written entry by entry, because as one text it can grow past what a
// text may hold.
import { createReadStream } from 'node:fs';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { setAside, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { entryFromJson, entryToJson, type LibraryEntry } from './entry.ts';

const CHUNK_BYTES = 4 * 1024 * 1024;

/** Inside a text a quotation mark is escaped, so this is found between entries only. */
const BETWEEN = Buffer.from('},{"file":');
const FIRST = '[{"file":';

async function* entryTexts(file: string): AsyncGenerator<string> {
  let rest = Buffer.alloc(0);
  let isFirst = true;
  const whole = (text: string, end: string) => {
    const body = isFirst ? text.slice(1) : `{"file":${text}`;
    if (isFirst && !text.startsWith(FIRST)) throw new Error('it is not a music index');
    isFirst = false;
    return body + end;
  };
  for await (const chunk of createReadStream(file, { highWaterMark: CHUNK_BYTES })) {
    rest = Buffer.concat([rest, chunk]);
    let start = 0;
    for (let at = rest.indexOf(BETWEEN); at >= 0; at = rest.indexOf(BETWEEN, start)) {
      yield whole(rest.toString('utf8', start, at), '}');
      start = at + BETWEEN.length;
    }
    rest = rest.subarray(start);
  }
  const text = rest.toString('utf8').trimEnd();
  if (!text.endsWith(']')) throw new Error('it breaks off');
  if (text !== '[]') yield whole(text.slice(0, -1), '');
}

/** A damaged file is set aside, and what could be read of it is kept. */
export async function readIndex(file: string): Promise<LibraryEntry[]> {
  const entries: LibraryEntry[] = [];
  try {
    for await (const text of entryTexts(file)) entries.push(entryFromJson(text));
  } catch (error) {
    // What merely can't be read now may be sound.
    if (errorCode(error) === '') setAside(file);
    else if (errorCode(error) !== 'ENOENT') throw error;
  }
  return entries;
}

function* pieces(entries: readonly LibraryEntry[]): Generator<Uint8Array> {
  yield Buffer.from('[');
  for (const [at, entry] of entries.entries()) yield Buffer.from((at > 0 ? ',' : '') + entryToJson(entry));
  yield Buffer.from(']');
}

/** Throws when it could not be written; the file is then as it was. */
export function writeIndex(file: string, entries: readonly LibraryEntry[]): void {
  writeFileAtomic(file, pieces(entries));
}
