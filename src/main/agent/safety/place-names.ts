// How a card names a file or a folder.
import { relative } from 'node:path';
import { isInside } from '../../core/files/inside-folder.ts';
import { homeFolder } from '../../core/files/known-folders.ts';

/** As people know it: "Documents/list.txt". */
export function placeOf(path: string): string {
  const home = homeFolder();
  return path && isInside(home, path) ? relative(home, path) || path : path;
}
