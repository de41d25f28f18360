// For finding out whether a secret has reached the disk.
import { readdirSync, readFileSync, statSync } from 'node:fs';
import path from 'node:path';

/** The content of every file under a folder. */
export function textsBelow(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => path.join(folder, name))
    .filter((file) => statSync(file, { throwIfNoEntry: false })?.isFile())
    .map((file) => readFileSync(file, 'latin1'));
}
