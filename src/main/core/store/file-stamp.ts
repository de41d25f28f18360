// Telling, for the price of one status call, whether a file is still the one that was read.
import type fs from 'node:fs';
import { statOrNull } from './file-facts.ts';

export type FileStamp = Pick<fs.Stats, 'mtimeMs' | 'size' | 'ino'>;

/** Undefined when the file is missing or cannot be examined. */
export function stampOf(file: string): FileStamp | undefined {
  return statOrNull(file) ?? undefined;
}

export function sameStamp(first: FileStamp | undefined, second: FileStamp | undefined): boolean {
  if (!first || !second) return false;
  return first.mtimeMs === second.mtimeMs && first.size === second.size && first.ino === second.ino;
}
