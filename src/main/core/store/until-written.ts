// Writes that must not get lost: one that fails is tried again until it goes, and once more before the program ends.
import { bestEffort } from '../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import path from 'node:path';
import { logger } from '../log/logger.ts';
import { awakeMs } from '../machine/awake.ts';
import { removePatiently } from './atomic-file.ts';
import { unsaved } from './file-troubles.ts';

/** Until no more is likely to change soon. */
const QUIET_MS = 3 * SECOND_MS;

interface LateWrite {
  write: () => void;
  /** For a file that stays locked until the program ends: puts what is to be kept elsewhere, for the next start. */
  leave?: () => void;
  failingSince?: number;
  timer: Timer;
}

/**
 * The wait before a failed write is tried again. A file that another program holds open is free again soon; what still
 * fails after a minute is told. `failingSince` is in awake time.
 */
export function nextTryIn(failingSince: number): number {
  if (awakeMs() - failingSince < MINUTE_MS) return SECOND_MS;
  unsaved.emit('lasting');
  return MINUTE_MS;
}

/** By file. */
const late = new Map<string, LateWrite>();

/** `write` throws when it fails, and writes what is to be kept by then. False when it is still to come. */
export function untilWritten(file: string, write: () => void, leave?: () => void): boolean {
  const before = late.get(file);
  clearTimeout(before?.timer);
  try {
    write();
    late.delete(file);
    return true;
  } catch (error) {
    if (before?.failingSince === undefined)
      logger('store').warn(`${path.basename(file)} is written or removed later: ${errorMessage(error)}`);
    const failingSince = before?.failingSince ?? awakeMs();
    const timer = setTimeout(() => untilWritten(file, write, leave), nextTryIn(failingSince)).unref();
    late.set(file, { write, leave, failingSince, timer });
    return false;
  }
}

/** For what the user has deleted: a file, or a folder with all that is in it, which must not stay for being held now. */
export function untilRemoved(path: string): void {
  untilWritten(path, () => removePatiently(path));
}

/**
 * For what is safe already, and only has to get to its place: `gently` does that once nothing has changed for a while,
 * or `write` before the program ends.
 */
export function writeInQuiet(
  file: string,
  write: () => void,
  gently: () => Promise<void>,
  delay = QUIET_MS,
): void {
  clearTimeout(late.get(file)?.timer);
  const again = () => late.get(file)?.timer === timer && writeInQuiet(file, write, gently, MINUTE_MS);
  const timer = setTimeout(() => void gently().catch(again), delay).unref();
  late.set(file, { write, leave: () => {}, timer });
}

/** The file was written in another way, or is not wanted any more. */
export function forgetLateWrite(file: string): void {
  clearTimeout(late.get(file)?.timer);
  late.delete(file);
}

/** By file: what is looked at once more before the program ends. */
const lastLooks = new Map<string, () => void>();

/** In the place of an earlier look at the same file. */
export function lookBeforeEnd(file: string, look: () => void): void {
  lastLooks.set(file, look);
}

let isFinishing = false;

/** Nothing can be waited for any longer. */
export const isFinishingWrites = (): boolean => isFinishing;

/** For quitting. */
export function finishLateWrites(): void {
  isFinishing = true;
  try {
    finishAll();
  } finally {
    isFinishing = false;
  }
}

function finishAll(): void {
  let isLost = false;
  for (const look of lastLooks.values()) bestEffort(look);
  lastLooks.clear();
  for (const [file, { write, leave }] of late) {
    if (untilWritten(file, write, leave)) continue;
    try {
      if (leave) leave();
      else isLost = true;
    } catch (error) {
      isLost = true;
      logger('store').error(`what belongs in ${path.basename(file)} is lost: ${errorMessage(error)}`);
    }
  }
  if (isLost) unsaved.emit('lost');
}
