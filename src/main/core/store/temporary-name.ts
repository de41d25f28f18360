// Where the new content of a file waits to take its place: beside it, under a name that tells whose it is. What a program
// that was killed has left there goes when the next one first writes in that folder.
import { readdir } from 'node:fs/promises';
import path from 'node:path';
import { pidAlive } from '../process/running.ts';
import { removeQuietly } from './upkeep.ts';

/** No other program names its files so, which matters among the user's own. */
const TEMPORARY_NAME = /\.dorvane-(\d+)\.tmp$/;

const cleared = new Set<string>();

/** A worker, or a second copy of the program, may be writing there now. */
async function removeAbandoned(folder: string): Promise<void> {
  for (const name of await readdir(folder).catch(() => [])) {
    const writer = TEMPORARY_NAME.exec(name)?.[1];
    if (writer && !pidAlive(Number(writer))) removeQuietly(path.join(folder, name));
  }
}

export function temporaryNameOf(file: string): string {
  const folder = path.dirname(file);
  if (!cleared.has(folder)) void removeAbandoned(folder);
  cleared.add(folder);
  return `${file}.dorvane-${process.pid}.tmp`;
}
