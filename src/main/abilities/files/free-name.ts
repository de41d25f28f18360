// Creating a file under a name that is not taken: "a.txt", then "a (2).txt", and so on.
import { extname } from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';

const MOST_COPIES = 999;

/** "a.txt" for the first copy, "a (2).txt" for the second. */
function numbered(wanted: string, copy: number | string): string {
  if (copy === 1) return wanted;
  const extension = extname(wanted);
  return `${wanted.slice(0, wanted.length - extension.length)} (${copy})${extension}`;
}

/** A name that is free at this moment. Whoever creates the file asks `createUnderFreeName`. */
export function uniquePath(wanted: string, exists: (path: string) => boolean): string {
  for (let copy = 1; copy <= MOST_COPIES; copy++) {
    const path = numbered(wanted, copy);
    if (!exists(path)) return path;
  }
  return numbered(wanted, String(Date.now()));
}

/** `create` must fail with EEXIST on a name that is taken, so that two callers can never get the same one. */
export async function createUnderFreeName(
  wanted: string,
  create: (path: string) => Promise<void>,
): Promise<string> {
  for (let copy = 1; ; copy++) {
    const path = numbered(wanted, copy);
    try {
      await create(path);
      return path;
    } catch (error) {
      if (errorCode(error) !== 'EEXIST') throw error;
    }
  }
}
