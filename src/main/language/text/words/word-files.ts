// Where the shipped word lists lie. No host is needed to find them, so the text passes stay plain functions.
import { existsSync } from 'node:fs';
import { join } from 'node:path';

/** As a source this module is five folders below the program's root; in a bundle, packaged or not, fewer. */
const MOST_FOLDERS_UP = 5;

export function wordFilePath(name: string): string {
  const pathAt = (up: number) => join(import.meta.dirname, '../'.repeat(up), 'resources', 'words', name);
  const paths = Array.from({ length: MOST_FOLDERS_UP }, (_, up) => pathAt(up));
  return paths.find((path) => existsSync(path)) ?? pathAt(MOST_FOLDERS_UP);
}
