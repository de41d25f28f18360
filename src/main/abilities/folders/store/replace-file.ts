// Writing a file of a folder so that it is there whole or not at all, piece by piece, without holding up the program.
import { createHash } from 'node:crypto';
import { mkdir, open, rm } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { pacer } from '../../../core/process/pacer.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import { temporaryNameOf } from '../../../core/store/temporary-name.ts';

/** Gives the SHA-256 of what was written. A link in its place is replaced, and never followed. */
export async function replaceFile(path: string, pieces: Iterable<string>): Promise<string> {
  const folder = dirname(path);
  await mkdir(folder, { recursive: true });
  // A name with a dot is never taken for something that the user put there.
  const temporary = temporaryNameOf(join(folder, `.${basename(path)}`));
  const hash = createHash('sha256');
  const pace = pacer();
  try {
    const file = await open(temporary, 'w');
    try {
      for (const piece of pieces) {
        hash.update(piece);
        await file.appendFile(piece);
        await pace();
      }
      await file.sync();
    } finally {
      await file.close();
    }
    await renameInTime(temporary, path);
  } catch (error) {
    await rm(temporary, { force: true });
    throw error;
  }
  return hash.digest('hex');
}
