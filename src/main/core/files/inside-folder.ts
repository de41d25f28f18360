// Whether one path lies in another, by the rules of the system that the program runs on.
import { isAbsolute, relative, resolve, sep } from 'node:path';

/** A folder counts as lying in itself. Links are not followed. */
export function isInside(folder: string, path: string): boolean {
  const way = relative(resolve(folder), resolve(path));
  return !isAbsolute(way) && way !== '..' && !way.startsWith(`..${sep}`);
}
