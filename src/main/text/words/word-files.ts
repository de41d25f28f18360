// Where the shipped word lists lie. No host is needed to find them, so the text passes stay plain functions.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { asRecord, asString } from '../../../shared/basics/records.ts';

/** From the sources this module is four folders below the project's root; from a bundle, fewer. */
const MOST_FOLDERS_UP = 4;

/** The packaged program's copy of a file of resources/words, else the project's. */
export function wordFilePath(name: string): string {
  const packaged = asString(asRecord(process).resourcesPath);
  const roots = Array.from({ length: MOST_FOLDERS_UP + 1 }, (_, up) =>
    join(import.meta.dirname, '../'.repeat(up)),
  );
  const paths = roots.map((root) => join(root, 'resources', 'words', name));
  if (packaged) paths.unshift(join(packaged, 'words', name), join(packaged, 'resources', 'words', name));
  return paths.find((path) => existsSync(path)) ?? paths.at(-1) ?? name;
}
