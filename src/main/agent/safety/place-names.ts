// How a card names a file or a folder.
import { relative } from 'node:path';
import { isInside } from '../../core/files/inside-folder.ts';
import { homeFolder } from '../../core/files/known-folders.ts';

/** As people know it: "Documents/list.txt". "~" says nothing to most of them. */
export function placeOf(written: string): string {
  const home = homeFolder();
  const path = written.replace(/^~(?=$|[\\/])/, home);
  return path && isInside(home, path) ? relative(home, path) || path : path;
}
