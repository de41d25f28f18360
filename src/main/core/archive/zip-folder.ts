// Packs a folder into an archive file without holding its files in memory. It may hold more than 4 GiB.
import { createWriteStream } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { OWNER_ONLY } from '../store/atomic-file.ts';
import { listFiles } from './zip.ts';

/** For what is the user's own, so that nobody else can read it. Gives the number of entries written. */
export async function zipFolder(folder: string, archive: string): Promise<number> {
  const { ZipFile } = await import('yazl');
  await mkdir(path.dirname(archive), { recursive: true });
  const output = createWriteStream(archive, { mode: OWNER_ONLY });
  const zip = new ZipFile();
  // A file that cannot be read is told of by the archive, and not by its stream.
  zip.on('error', (error) => output.destroy(error));
  const names = listFiles(folder);
  for (const name of names) zip.addFile(path.join(folder, name), name, { mode: 0o100600 });
  zip.end();
  try {
    await pipeline(zip.outputStream, output);
  } catch (error) {
    await rm(archive, { force: true }).catch(() => {});
    throw error;
  }
  return names.length;
}
