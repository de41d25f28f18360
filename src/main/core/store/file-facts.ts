// Questions about a file, for callers to whom a missing file and an unreadable one are the same. None throws.
import fs from 'node:fs';
import { join } from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';

export function statOrNull(file: string): fs.Stats | null {
  return orElse(() => fs.statSync(file, { throwIfNoEntry: false }), null) ?? null;
}

export function isFolder(path: string): boolean {
  return statOrNull(path)?.isDirectory() ?? false;
}

/** In bytes; 0 when it cannot be told. */
export function sizeOf(file: string): number {
  return statOrNull(file)?.size ?? 0;
}

/** The empty text when the file cannot be read. */
export function textOf(file: string): string {
  return orElse(() => fs.readFileSync(file, 'utf8'), '');
}

const entriesOf = (folder: string) => orElse(() => fs.readdirSync(folder, { withFileTypes: true }), []);

/** Nobody counts on, and it has to be quick. */
export const MANY_FILES = 10_000;

/** Those in a folder and below it, as far as `most`. */
export function countFiles(folder: string, most: number): number {
  const folders = [folder];
  let count = 0;
  for (let next = folders.pop(); next !== undefined && count < most; next = folders.pop()) {
    for (const entry of entriesOf(next)) {
      if (entry.isDirectory()) folders.push(join(next, entry.name));
      else count += 1;
    }
  }
  return Math.min(count, most);
}
