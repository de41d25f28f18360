// Names for new files: what they may hold, and "a (2).txt" where "a.txt" is taken.
import { open, rm } from 'node:fs/promises';
import { extname } from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { trimBothOf, trimEndOf } from '../../../shared/text/spacing.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';

const MOST_COPIES = 999;
/** A file's whole name can have 255. The rest is for what is added to it: a number, an ending, ".part". */
const MOST_BYTES = 200;
/** What Windows allows in no file's name. */
const FORBIDDEN = /[<>:"/\\|?*\u0000-\u001F]/g;
/** What it takes for a device, whatever ending follows. */
const DEVICE = /^(?:con|prn|aux|nul|(?:com|lpt)\d)$/i;
/** Of a name that is made from a title. */
const MOST_CHARS = 80;

/** `instead` takes the place of each character that a file's name cannot hold. */
export function replaceForbidden(name: string, instead: string): string {
  return name.replace(FORBIDDEN, instead);
}

/** A title as the name of a file, without its ending, or of a folder. Empty where nothing is left; such a name stays as it is. */
export function nameFrom(title: string, most = MOST_CHARS): string {
  const plain = trimBothOf(collapseSpaces(replaceForbidden(title, ' ')), /[. ]/);
  // The cut can leave a dot at the end, which Windows would drop.
  const name = trimEndOf(cutText(plain, most), /[. ]/);
  return DEVICE.test(name) ? `_${name}` : name;
}

/** An Arabic letter takes two bytes, so half of a long name may be too much already. */
export function shortEnough(name: string): string {
  const bytes = Buffer.from(name);
  if (bytes.length <= MOST_BYTES) return name;
  // The last letter may have been cut in two.
  const whole = bytes
    .subarray(0, MOST_BYTES)
    .toString()
    .replace(/\uFFFD+$/, '');
  return whole.trimEnd();
}

/** "a.txt" for the first copy, "a (2).txt" for the second. */
function numbered(wanted: string, copy: number | string): string {
  if (copy === 1) return wanted;
  const extension = extname(wanted);
  return `${wanted.slice(0, wanted.length - extension.length)} (${copy})${extension}`;
}

/** The name that a numbered copy goes back to: "a.txt" for "a (2).txt". */
export function withoutCopyNumber(path: string): string {
  return path.replace(/ \(\d{1,3}\)(?=\.[^./\\]*$)/, '');
}

/** A name that is free at this moment. Whoever creates the file asks `createUnderFreeName`. */
export function uniquePath(wanted: string, exists: (path: string) => boolean): string {
  for (let copy = 1; copy <= MOST_COPIES; copy++) {
    const path = numbered(wanted, copy);
    if (!exists(path)) return path;
  }
  return numbered(wanted, String(Date.now()));
}

/** `create` must fail with EEXIST on a name that is taken, so that two callers can never get the same one. */
export async function createUnderFreeName(
  wanted: string,
  create: (path: string) => Promise<void>,
): Promise<string> {
  for (let copy = 1; ; copy++) {
    const path = numbered(wanted, copy);
    try {
      await create(path);
      return path;
    } catch (error) {
      if (errorCode(error) !== 'EEXIST') throw error;
    }
  }
}

async function writeNew(path: string, bytes: Uint8Array): Promise<void> {
  const file = await open(path, 'wx');
  try {
    await file.writeFile(bytes);
  } catch (error) {
    // On a full disk, an empty or half a file would pass for the whole.
    await rm(path, { force: true });
    throw error;
  } finally {
    await file.close();
  }
}

/** Gives the path that the new file got. */
export function writeUnderFreeName(wanted: string, bytes: Uint8Array): Promise<string> {
  return createUnderFreeName(wanted, (path) => writeNew(path, bytes));
}
