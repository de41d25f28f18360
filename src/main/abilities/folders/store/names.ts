// Names that every file system accepts, for folders, sub-folders and files.
import { toText } from '../../../../shared/basics/records.ts';
import { trimBothOf, trimEndOf } from '../../../../shared/text/spacing.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { replaceForbidden } from '../../files/free-name.ts';

export const ORIGINALS = 'originals';
export const OWN_FOLDER = '.dorvane';
export const INDEX_FILE = 'INDEX.md';

const MAX_NAME_CHARS = 80;
const DEVICE = /^(?:con|prn|aux|nul|(?:com|lpt)\d)$/i;

/** A safe name is safe already, so that the name of a folder's directory can be its id. */
export function safeName(value: unknown, fallback = 'Untitled'): string {
  const plain = trimBothOf(collapseSpaces(replaceForbidden(toText(value), ' ')), /[. ]/);
  // The cut can leave a dot at the end, which Windows would drop.
  const name = trimEndOf(cutText(plain, MAX_NAME_CHARS), /[. ]/) || fallback;
  return DEVICE.test(name) ? `_${name}` : name;
}

const isReserved = (segment: string) => segment.toLowerCase() === ORIGINALS || segment === OWN_FOLDER;

/** A sub-folder's path within its folder, with "/" between the names. Empty for the folder itself. */
export function safeSub(value: unknown): string {
  return toText(value)
    .split(/[/\\]+/)
    .map((segment) => segment.trim())
    .filter((segment) => segment && segment !== '.' && segment !== '..' && !isReserved(segment))
    .map((segment) => safeName(segment, ''))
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

export function isWithinSub(sub: string, wanted: string): boolean {
  return !wanted || sub === wanted || sub.startsWith(`${wanted}/`);
}
