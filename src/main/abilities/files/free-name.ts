// Creating a file under a name that is not taken: "a.txt", then "a (2).txt", and so on.
import { extname } from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';

/** `create` must fail with EEXIST on a name that is taken, so that two callers can never get the same one. */
export async function createUnderFreeName(
  wanted: string,
  create: (path: string) => Promise<void>,
): Promise<string> {
  const extension = extname(wanted);
  const stem = wanted.slice(0, wanted.length - extension.length);
  for (let copy = 1; ; copy++) {
    const path = copy === 1 ? wanted : `${stem} (${copy})${extension}`;
    try {
      await create(path);
      return path;
    } catch (error) {
      if (errorCode(error) !== 'EEXIST') throw error;
    }
  }
}
