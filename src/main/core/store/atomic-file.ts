// Reading a file of our own whole, and replacing it so that a crash at any moment leaves either the old content or the new.
// A reading has three bad ends, and they are not the same: the file is missing, it is damaged, or it cannot be read now.
// Only what is missing or damaged gives way to something new, and what is damaged is set aside first.
import fs from 'node:fs';
import path from 'node:path';
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { sleep } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { fileSetAside, unsaved } from './file-troubles.ts';
import { bringCopyBack, copyOf } from './second-copy.ts';
import { temporaryNameOf } from './temporary-name.ts';
import { removeQuietly } from './upkeep.ts';

/** What Windows answers while a virus scanner or an indexer has the file open. */
const LOCKED_CODES = ['EPERM', 'EBUSY', 'EACCES'];
const FULL_CODES = ['ENOSPC', 'EDQUOT'];
const RENAME_TRIES = 5;
const RENAME_WAIT_STEP_MS = 25;
/** A scanner reads a large download for longer, and these waits block nobody. */
const GENTLE_TRIES = 10;
const GENTLE_WAIT_STEP_MS = 50;

export const OWNER_ONLY = 0o600;

/** Pieces are written one after the other, each made only when its turn comes. */
type Content = string | Uint8Array | Iterable<Uint8Array>;

export interface WriteOptions {
  mode?: number;
  /** Where the new content waits; by default beside the file. */
  temporary?: string;
  /** Runs once the new content is safely on disk, just before it takes the file's place. */
  beforeReplace?: () => void;
}

/** Files whose last reading failed. Whoever writes one now has not seen what it holds. */
const unseen = new Map<string, 'damaged' | UnreadableNow>();

function waitABit(attempt: number): void {
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RENAME_WAIT_STEP_MS * attempt);
}

/** A file is there, and what it holds is not known. In words for the user. */
export class UnreadableNow extends Error {
  /** What the system answered. */
  readonly code: string;

  constructor(cause?: unknown) {
    super(SYSTEM_TROUBLES.own, { cause });
    this.code = errorCode(cause);
  }
}

/** What would open it has to be unlocked first. */
export class KeyShutNow extends UnreadableNow {
  override message: string = SYSTEM_TROUBLES.locked;
}

/** Gives what to throw. */
export function markUnreadable(file: string, error: unknown): UnreadableNow {
  if (!(unseen.get(file) instanceof UnreadableNow))
    logger('store').error(`${path.basename(file)} cannot be read now: ${errorMessage(error)}`);
  const now = error instanceof UnreadableNow ? error : new UnreadableNow(error);
  unseen.set(file, now);
  return now;
}

/**
 * Undefined when there is no such file. Throws when it is there and cannot be read now; until it has been read, nothing
 * takes its place. Waits out a short lock, but not again and again for the same file.
 */
export function readWhole(file: string): Buffer | undefined {
  const tries = unseen.get(file) instanceof UnreadableNow ? 1 : RENAME_TRIES;
  for (let attempt = 1; ; attempt++) {
    try {
      const content = fs.readFileSync(file);
      unseen.delete(file);
      return content;
    } catch (error) {
      if (errorCode(error) === 'ENOENT') {
        unseen.delete(file);
        return undefined;
      }
      // A folder in its place is damage, and will not go away by itself.
      if (errorCode(error) === 'EISDIR') return Buffer.alloc(0);
      if (!isLockedError(error) || attempt === tries) throw markUnreadable(file, error);
      waitABit(attempt);
    }
  }
}

/** For whoever made sense of what it read in another way than by `readWhole`. */
export function markSound(file: string): void {
  unseen.delete(file);
}

/** For whoever cannot make sense of what it read: the next write sets the file aside first. */
export function markDamaged(file: string): void {
  unseen.set(file, 'damaged');
}

/** The file may well be sound, and free again soon. */
export function isLockedError(error: unknown): boolean {
  return error instanceof UnreadableNow || LOCKED_CODES.includes(errorCode(error));
}

/** For every failed write of what the program keeps: the user hears of a full disk, whoever was writing. */
export function noteFailedWrite(error: unknown): void {
  if (FULL_CODES.includes(errorCode(error))) unsaved.emit('full');
}

/** Returns only once the bytes have reached the disk. Creates the folder. A half-written file would keep a full disk full. */
export function writeDurably(file: string, content: Content, mode?: number): void {
  const pieces = typeof content === 'string' || content instanceof Uint8Array ? [content] : content;
  try {
    fs.mkdirSync(path.dirname(file), { recursive: true });
    const descriptor = fs.openSync(file, 'w', mode);
    let isWhole = false;
    try {
      for (const piece of pieces) fs.writeFileSync(descriptor, piece);
      fs.fsyncSync(descriptor);
      isWhole = true;
    } finally {
      fs.closeSync(descriptor);
      if (!isWhole) removeQuietly(file);
    }
  } catch (error) {
    noteFailedWrite(error);
    throw error;
  }
}

/** Waits out a lock, blocking for at most 250 ms. */
export function renamePatiently(from: string, to: string): void {
  for (let attempt = 1; ; attempt++) {
    try {
      return fs.renameSync(from, to);
    } catch (error) {
      if (!isLockedError(error) || attempt === RENAME_TRIES) throw error;
      waitABit(attempt);
    }
  }
}

/**
 * For what must be gone now: a file of the program's own with its second copy, or a folder with all that is in it. Waits
 * out a lock as `renamePatiently` does.
 */
export function removePatiently(path: string): void {
  const maxRetries = RENAME_TRIES - 1;
  // Of the two the copy goes first: a file that is left is there still, and a copy alone would be nobody's.
  for (const place of [copyOf(path), path])
    fs.rmSync(place, { recursive: true, force: true, maxRetries, retryDelay: RENAME_WAIT_STEP_MS });
}

/** Waits out a lock for up to two seconds, without blocking. */
export async function inTime<Result>(work: () => Promise<Result>): Promise<Result> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await work();
    } catch (error) {
      if (!isLockedError(error) || attempt === GENTLE_TRIES) throw error;
      await sleep(GENTLE_WAIT_STEP_MS * attempt);
    }
  }
}

export const renameInTime = (from: string, to: string) => inTime(() => fs.promises.rename(from, to));

/** `readWhole` for many megabytes. */
export async function readWholeInTime(file: string): Promise<Buffer | undefined> {
  try {
    return await inTime(() => fs.promises.readFile(file));
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return undefined;
    throw new UnreadableNow(error);
  }
}

/** Call before another file takes this one's place. Throws when nobody knows what would be lost. */
export function makeRoom(file: string): void {
  const fault = unseen.get(file);
  if (fault instanceof UnreadableNow && fs.existsSync(file)) throw fault;
  if (fault === 'damaged') setAside(file);
  unseen.delete(file);
}

/** Throws when the file could not be replaced; it is then as it was. */
export function writeFileAtomic(file: string, content: Content, options: WriteOptions = {}): void {
  const { mode, temporary = temporaryNameOf(file), beforeReplace } = options;
  try {
    writeDurably(temporary, content, mode);
    makeRoom(file);
    beforeReplace?.();
    renamePatiently(temporary, file);
  } catch (error) {
    removeQuietly(temporary);
    throw error;
  }
}

/**
 * Moves a file that cannot be used out of the way, or copies it, keeping its bytes for someone to rescue. Throws when it
 * cannot. "newer" is one of a later version, which is sound.
 */
export function setAside(file: string, why: 'damaged' | 'newer' = 'damaged', move = renamePatiently): void {
  const nameAt = (time: number) => `${file}.${why}-${time.toString(36)}`;
  let time = Date.now();
  while (fs.existsSync(nameAt(time))) time++;
  try {
    move(file, nameAt(time));
    fileSetAside.emit(nameAt(time));
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') throw error;
  }
}

/** Puts the second copy, which is sound, in the place of a damaged file. While that is not possible the next write does it. */
export function recoverFile(file: string): void {
  try {
    bringCopyBack(file, () => setAside(file, 'damaged', fs.copyFileSync));
    unseen.delete(file);
  } catch (error) {
    logger('store').warn(`${path.basename(file)} stays damaged for now: ${errorMessage(error)}`);
  }
}
