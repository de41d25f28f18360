// Every store has a second copy beside its file: the same content, for the day on which the file is damaged. What the user
// deletes or forgets leaves both at once, so a copy that cannot be made is removed rather than left as it was.
import fs from 'node:fs';
import { sameStamp, stampOf } from './file-stamp.ts';
import { removeQuietly } from './upkeep.ts';

export function copyOf(file: string): string {
  return `${file}.bak`;
}

/** For whoever lists a folder of stored files. */
export function withoutCopies(names: readonly string[]): string[] {
  const copies = new Set(names.map(copyOf));
  return names.filter((name) => !copies.has(name));
}

const unfinished = (copy: string) => `${copy}.tmp`;

/** Call once the file holds its new content. */
export function copyStored(file: string): void {
  const copy = copyOf(file);
  try {
    fs.copyFileSync(file, unfinished(copy));
    fs.renameSync(unfinished(copy), copy);
  } catch {
    for (const path of [unfinished(copy), copy]) removeQuietly(path);
  }
}

/** `copyStored` for many megabytes. Whoever writes the file meanwhile makes a copy too. */
export async function copyStoredGently(file: string): Promise<void> {
  const copy = copyOf(file);
  const gathered = `${unfinished(copy)}-gently`;
  const before = stampOf(file);
  try {
    await fs.promises.copyFile(file, gathered);
    if (sameStamp(before, stampOf(file))) fs.renameSync(gathered, copy);
  } catch {
    removeQuietly(copy);
  }
  removeQuietly(gathered);
}

/** Puts the copy in the place of a damaged file, of which `keep` keeps the bytes. At no time is there none of them. */
export function bringCopyBack(file: string, keep: () => void): void {
  const gathered = unfinished(copyOf(file));
  fs.copyFileSync(copyOf(file), gathered);
  keep();
  fs.renameSync(gathered, file);
}
