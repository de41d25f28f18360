// Moving and copying a file or a folder, also to another drive, where the system itself only renames.
import fs from 'node:fs/promises';
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { renameInTime } from '../store/atomic-file.ts';
import { holdUnfinished } from '../store/unfinished-files.ts';
import { flushFile } from './write-whole.ts';

/**
 * Whatever fails, everything is still whole in its old place or in its new one. Nothing may be at `to` yet. `signal` ends
 * the copying to another drive.
 */
export async function movePath(from: string, to: string, signal?: AbortSignal): Promise<void> {
  try {
    await fs.rename(from, to);
  } catch (error) {
    if (errorCode(error) !== 'EXDEV') throw error;
    await copyPath(from, to, signal);
    await removeOriginal(from, to);
  }
}

export interface Copied {
  files: number;
  bytes: number;
}

/** Under another name until it is complete and on the disk, which may be a stick that is pulled out next. Nothing may be at `to` yet, but for a file that another is to replace. */
export async function copyPath(from: string, to: string, signal?: AbortSignal): Promise<Copied> {
  const partial = `${to}.${process.pid}.part`;
  const release = holdUnfinished(partial);
  const copied = { files: 0, bytes: 0 };
  const written: string[] = [];
  async function filter(path: string, copy: string): Promise<boolean> {
    signal?.throwIfAborted();
    const stats = await fs.lstat(path);
    if (stats.isFile()) written.push(copy);
    if (!stats.isDirectory()) {
      copied.files++;
      copied.bytes += stats.size;
    }
    return true;
  }
  try {
    await fs.cp(from, partial, { recursive: true, preserveTimestamps: true, verbatimSymlinks: true, filter });
    for (const copy of written) {
      signal?.throwIfAborted();
      await flushFile(copy);
    }
    signal?.throwIfAborted();
    await renameInTime(partial, to);
    return copied;
  } catch (error) {
    await fs.rm(partial, { recursive: true, force: true });
    throw error;
  } finally {
    release();
  }
}

async function removeOriginal(from: string, to: string): Promise<void> {
  try {
    await fs.rm(from, { recursive: true, maxRetries: 5 });
  } catch (error) {
    throw new Error(`it was copied to ${to}, but could not be removed from ${from}: ${errorMessage(error)}`);
  }
}
