// The outbox folder, and the few things that all of its queues do with their files.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { logger } from '../../log/logger.ts';
import { isLockedError, writeFileAtomic } from '../../store/atomic-file.ts';
import { dataPath } from '../../store/data-folder.ts';
import { fileNamesIn } from '../../store/upkeep.ts';

const log = logger('events');

/** So that a long stretch offline cannot fill the disk. Feedback has no cap: the user wrote it. */
const MAX_FILES = { events: 200, runs: 200, audio: 100 };

export function outboxPath(...names: string[]): string {
  return dataPath('outbox', ...names);
}

/** A unique name; such names sort by age. */
export function timedName(suffix: string): string {
  return `${Date.now()}-${randomUUID()}${suffix}`;
}

/** Whole paths, in name order. A folder that cannot be read has none. */
export function listFiles(folder: string, suffix: string): string[] {
  return fileNamesIn(folder)
    .filter((name) => name.endsWith(suffix))
    .sort()
    .map((name) => path.join(folder, name));
}

/** Null when the file is gone. Any other failure throws: a file that is merely locked is not to be given up. */
export function readQueued(file: string): Buffer | null {
  try {
    return fs.readFileSync(file);
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return null;
    throw error;
  }
}

/** Null when `read` fails. One file must not hold up those behind it, so it is deleted unless it is merely locked. */
export function orDropUnreadable<T>(file: string, read: (file: string) => T): T | null {
  try {
    return read(file);
  } catch (error) {
    if (!isLockedError(error)) remove(file);
    return null;
  }
}

export function readLines(file: string): string[] {
  return (readQueued(file)?.toString('utf8') ?? '').split('\n').filter((line) => line.trim() !== '');
}

export function writeQueued(file: string, content: string | Uint8Array): void {
  writeFileAtomic(file, content);
}

/** No lines leave no file. */
export function writeLines(file: string, lines: readonly string[]): void {
  if (lines.length === 0) remove(file);
  else writeQueued(file, `${lines.join('\n')}\n`);
}

/** A file or a whole folder, whether or not it is there. */
export function remove(target: string): void {
  fs.rmSync(target, { recursive: true, force: true });
}

export function prune(
  queue: keyof typeof MAX_FILES,
  files: string[],
  drop: (file: string) => void = remove,
): void {
  const surplus = files.length - MAX_FILES[queue];
  if (surplus <= 0) return;
  try {
    const oldestFirst = files
      .map((file) => ({ file, writtenAt: fs.statSync(file).mtimeMs }))
      .sort((first, second) => first.writtenAt - second.writtenAt);
    for (const { file } of oldestFirst.slice(0, surplus)) drop(file);
    log.warn(`the ${queue} queue was over ${MAX_FILES[queue]} files — dropped the oldest`);
  } catch (error) {
    log.warn('could not prune the outbox:', error);
  }
}
