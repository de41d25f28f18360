// Names that every file system accepts, for folders, sub-folders and files.
import { toText } from '../../../../shared/basics/records.ts';
import { nameFrom } from '../../files/free-name.ts';

export const ORIGINALS = 'originals';
export const OWN_FOLDER = '.dorvane';
export const INDEX_FILE = 'INDEX.md';

const isReserved = (segment: string) => segment.toLowerCase() === ORIGINALS || segment === OWN_FOLDER;

/** A sub-folder's path within its folder, with "/" between the names. Empty for the folder itself. */
export function safeSub(value: unknown): string {
  return toText(value)
    .split(/[/\\]+/)
    .map((segment) => segment.trim())
    .filter((segment) => segment && segment !== '.' && segment !== '..' && !isReserved(segment))
    .map((segment) => nameFrom(segment))
    .filter((segment) => segment && !isReserved(segment))
    .join('/');
}

/** The path of something in a sub-folder. */
export function inSub(sub: string, name: string): string {
  return sub ? `${sub}/${name}` : name;
}

/** The folder that a relative path lies in; empty for the folder itself. */
export function parentOf(path: string): string {
  return path.slice(0, Math.max(0, path.lastIndexOf('/')));
}

/** In any letter case: on Windows that is the same directory. */
export function isWithinSub(sub: string, wanted: string): boolean {
  return !wanted || `${sub}/`.toLowerCase().startsWith(`${wanted}/`.toLowerCase());
}
