// Replacing a file so that a crash at any moment leaves either the old content or the new.
import fs from 'node:fs';
import path from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { removeQuietly } from './upkeep.ts';

/** What Windows answers while a virus scanner or an indexer has the file open. */
const LOCKED_CODES = ['EPERM', 'EBUSY', 'EACCES'];
const RENAME_TRIES = 5;
const RENAME_WAIT_STEP_MS = 25;
/** A scanner reads a large download for longer, and these waits block nobody. */
const GENTLE_RENAME_TRIES = 10;
const GENTLE_RENAME_WAIT_STEP_MS = 50;

export const OWNER_ONLY = 0o600;

/** Pieces are written one after the other, each made only when its turn comes. */
type Content = string | Uint8Array | Iterable<Uint8Array>;

export interface WriteOptions {
  mode?: number;
  /** Where the new content waits; by default beside the file, under this process's id. */
  temporary?: string;
  /** Runs once the new content is safely on disk, just before it takes the file's place. */
  beforeReplace?: () => void;
}

export function isLockedError(error: unknown): boolean {
  return LOCKED_CODES.includes(errorCode(error));
}

/** Returns only once the bytes have reached the disk. Creates the folder. */
export function writeDurably(file: string, content: Content, mode?: number): void {
  fs.mkdirSync(path.dirname(file), { recursive: true });
  const descriptor = fs.openSync(file, 'w', mode);
  const pieces = typeof content === 'string' || content instanceof Uint8Array ? [content] : content;
  try {
    for (const piece of pieces) fs.writeFileSync(descriptor, piece);
    fs.fsyncSync(descriptor);
  } finally {
    fs.closeSync(descriptor);
  }
}

/** Waits out a lock, blocking for at most 250 ms. */
export function renamePatiently(from: string, to: string): void {
  for (let attempt = 1; ; attempt++) {
    try {
      return fs.renameSync(from, to);
    } catch (error) {
      if (!isLockedError(error) || attempt === RENAME_TRIES) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RENAME_WAIT_STEP_MS * attempt);
    }
  }
}

/** For what must be gone now: a file, or a folder with all that is in it. Waits out a lock as `renamePatiently` does. */
export function removePatiently(path: string): void {
  const maxRetries = RENAME_TRIES - 1;
  fs.rmSync(path, { recursive: true, force: true, maxRetries, retryDelay: RENAME_WAIT_STEP_MS });
}

/** Waits out a lock for up to two seconds, without blocking. */
export async function renameInTime(from: string, to: string): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await fs.promises.rename(from, to);
    } catch (error) {
      if (!isLockedError(error) || attempt === GENTLE_RENAME_TRIES) throw error;
      await sleep(GENTLE_RENAME_WAIT_STEP_MS * attempt);
    }
  }
}

/** Throws when the file could not be replaced; it is then as it was. */
export function writeFileAtomic(file: string, content: Content, options: WriteOptions = {}): void {
  const { mode, temporary = `${file}.${process.pid}.tmp`, beforeReplace } = options;
  try {
    writeDurably(temporary, content, mode);
    beforeReplace?.();
    renamePatiently(temporary, file);
  } catch (error) {
    removeQuietly(temporary);
    throw error;
  }
}

/** Moves a file that cannot be used out of the way, keeping its bytes for someone to rescue. Throws when it cannot. */
export function setAside(file: string): void {
  const nameAt = (time: number) => `${file}.damaged-${time.toString(36)}`;
  let time = Date.now();
  while (fs.existsSync(nameAt(time))) time++;
  try {
    renamePatiently(file, nameAt(time));
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error;
  }
}
