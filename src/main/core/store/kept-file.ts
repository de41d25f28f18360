// Whole files in a form of their own, such as sealed ones, with the second copy that every store has.
import path from 'node:path';
import { logger } from '../log/logger.ts';
import { markDamaged, readWhole, recoverFile, writeFileAtomic, type WriteOptions } from './atomic-file.ts';
import { copyOf, copyStored } from './second-copy.ts';

/**
 * What `open` makes of the file, or else of its second copy, which then takes its place. Undefined when it is missing, or
 * when `open` gives that for both: then it is damaged. Throws while it cannot be read.
 */
export function readKept<Content>(
  file: string,
  open: (bytes: Buffer) => Content | undefined,
  bytes = readWhole(file),
): Content | undefined {
  if (!bytes) return undefined;
  const content = open(bytes);
  if (content !== undefined) return content;
  const copy = readWhole(copyOf(file));
  const copied = copy && open(copy);
  if (copied === undefined) {
    markDamaged(file);
    return undefined;
  }
  logger('store').warn(`${path.basename(file)} was damaged: its second copy takes its place`);
  recoverFile(file);
  return copied;
}

/** Throws when it could not be written; the file is then as it was. */
export function writeKept(
  file: string,
  content: Parameters<typeof writeFileAtomic>[1],
  options?: WriteOptions,
): void {
  writeFileAtomic(file, content, options);
  copyStored(file);
}
