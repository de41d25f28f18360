// Replacing what one of the user's own files holds. A power cut at any moment leaves the old content or the new.
import { randomUUID } from 'node:crypto';
import { existsSync } from 'node:fs';
import fs from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';
import { inTime, isLockedError, renameInTime } from '../store/atomic-file.ts';
import { temporaryNameOf } from '../store/temporary-name.ts';
import { encodeHelperArg } from '../win32/commands.ts';
import { isContextAvailable, query } from '../win32/helper.ts';

/** What a disk answers that did not take all of it. Many a network drive only says that it flushes nothing on demand. */
const LOST_CODES = ['EIO', 'ENOSPC', 'EDQUOT'];

async function flush(handle: fs.FileHandle): Promise<void> {
  await handle.sync().catch((error: unknown) => {
    if (LOST_CODES.includes(errorCode(error))) throw error;
  });
}

/** Without creating the file afresh, which would take its attributes away. */
async function fill(file: string, bytes: Uint8Array, flag: 'r+' | 'wx'): Promise<void> {
  const handle = await fs.open(file, flag);
  try {
    await handle.truncate();
    await handle.writeFile(bytes);
    await flush(handle);
  } finally {
    await handle.close();
  }
}

/** Returns once what a program has written there has reached the disk. */
export async function flushFile(file: string): Promise<void> {
  // Windows flushes only what may be written.
  const { mode } = await fs.stat(file);
  const isShut = !(mode & 0o200);
  if (isShut) await fs.chmod(file, mode | 0o200);
  // A scanner reads what is new.
  const handle = await inTime(() => fs.open(file, 'r+'));
  try {
    await flush(handle);
  } finally {
    await handle.close();
    if (isShut) await fs.chmod(file, mode);
  }
}

/** What has several names, or belongs to somebody else, would be another file once it is replaced. */
async function canBeReplaced(file: string): Promise<boolean> {
  const stats = await fs.stat(file);
  // Windows has no such numbers.
  const { uid, gid } = { uid: process.getuid?.() ?? stats.uid, gid: process.getgid?.() ?? stats.gid };
  return stats.isFile() && stats.nlink === 1 && stats.uid === uid && stats.gid === gid;
}

/** Windows' own way keeps who may read the file, and is open to its helper alone. A rename does elsewhere. */
async function takePlace(temporary: string, file: string, isThere: boolean): Promise<void> {
  if (isThere && isContextAvailable())
    await query('replacefile', [file, temporary].map(encodeHelperArg).join('|'));
  if (existsSync(temporary)) await renameInTime(temporary, file);
}

async function replace(file: string, bytes: Uint8Array, isThere: boolean): Promise<void> {
  // A name of its own length, as that of the file may have no room for an ending.
  const temporary = temporaryNameOf(join(dirname(file), `.${randomUUID().slice(0, 8)}`));
  try {
    // A copy has the permissions and attributes of the file, and on Windows whatever else goes with it.
    if (isThere) await fs.copyFile(file, temporary);
    await fill(temporary, bytes, isThere ? 'r+' : 'wx');
    await takePlace(temporary, file, isThere);
  } catch (error) {
    await fs.rm(temporary, { force: true });
    throw error;
  }
}

/** Follows links. Where another program's hold or the folder does not let the file be replaced, it is written in place. */
export async function writeWhole(path: string, bytes: Uint8Array): Promise<void> {
  const file = await fs.realpath(path).catch((error: unknown) => {
    if (errorCode(error) === 'ENOENT') return null;
    throw error;
  });
  // A link that leads to nothing yet makes its target.
  if (!file && (await fs.lstat(path).catch(() => null))) return fs.writeFile(path, bytes, { flush: true });
  // Renaming asks only the folder, and the file may be for reading.
  if (file) await fs.access(file, fs.constants.W_OK);
  try {
    if (!file || (await canBeReplaced(file))) return await replace(file ?? path, bytes, file !== null);
  } catch (error) {
    if (!isLockedError(error)) throw error;
  }
  await fill(file ?? path, bytes, file ? 'r+' : 'wx');
}
