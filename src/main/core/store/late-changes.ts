// What a file does not hold yet: what was changed while another program held it, or since a large one was last written
// whole. It waits beside the file, and the next start puts it on top of what the file holds.
import fs from 'node:fs';
import { isRecord } from '../../../shared/basics/records.ts';
import { rebase } from './rebase.ts';
import { type RowChanges, withRowChanges } from './row-changes.ts';
import { removeQuietly } from './upkeep.ts';

export interface LateChanges {
  /** They come first: they were made while the file could be read. */
  rows?: RowChanges;
  /** What stood in for the file, which could not be read either. Without it `after` is all that belongs in the file. */
  before?: unknown;
  after?: unknown;
}

export function lateFileOf(file: string): string {
  return `${file}.late`;
}

export function isLateChanges(value: unknown): value is LateChanges {
  return isRecord(value) && (value.after !== undefined || isRecord(value.rows));
}

/** `readFile` gives what the file holds, and is asked only where that matters. */
export function withLateChanges({ rows, before, after }: LateChanges, readFile: () => unknown): unknown {
  const readRows = () => (rows ? withRowChanges(rows, readFile()) : readFile());
  if (after === undefined) return readRows();
  return before === undefined ? after : rebase(before, after, readRows());
}

/** Call once the file holds them. False when that is still to be done: they would come again at the next start. */
export function removeLateChanges(file: string): boolean {
  removeQuietly(lateFileOf(file));
  return !fs.existsSync(lateFileOf(file));
}
