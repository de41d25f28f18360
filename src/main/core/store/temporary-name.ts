// Where the new content of a file waits to take its place: beside it, under a name that tells whose it is. What a program
// that was killed has left there goes when a later one first writes in that folder.
import { readdir } from 'node:fs/promises';
import path from 'node:path';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { pidAlive } from '../process/running.ts';
import { statOrNull } from './file-facts.ts';
import { removeQuietly } from './upkeep.ts';

/** No other program names its files so, which matters among the user's own. */
const TEMPORARY_NAME = /\.dorvane-(\d+)\.tmp$/;

const cleared = new Set<string>();

/** In a shared folder the writer may run on another computer, where it has not stopped for so long. */
const ABANDONED_AFTER_MS = 10 * MINUTE_MS;

/** A worker, or a second copy of the program, may be writing there now. */
async function removeAbandoned(folder: string): Promise<void> {
  for (const name of await readdir(folder).catch(() => [])) {
    const writer = TEMPORARY_NAME.exec(name)?.[1];
    if (!writer || pidAlive(Number(writer))) continue;
    const file = path.join(folder, name);
    const writtenAt = statOrNull(file)?.mtimeMs ?? Infinity;
    if (Date.now() - writtenAt > ABANDONED_AFTER_MS) removeQuietly(file);
  }
}

export function temporaryNameOf(file: string): string {
  const folder = path.dirname(file);
  if (!cleared.has(folder)) void removeAbandoned(folder);
  cleared.add(folder);
  return `${file}.dorvane-${process.pid}.tmp`;
}
