// Looking through a folder of our own and clearing it out, where a failure is no reason to stop.
import { readdirSync, rmSync } from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';

/** Empty for a folder that is missing or cannot be read. */
export function fileNamesIn(folder: string): string[] {
  return orElse(() => readdirSync(folder), []);
}

/** Removes a file, or a folder with all that is in it. What cannot be removed now is left for the next time. */
export function removeQuietly(path: string): void {
  try {
    rmSync(path, { force: true, recursive: true });
  } catch {
    // Locked by a scanner or a backup, most likely.
  }
}
