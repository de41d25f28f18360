// Questions about a file, for callers to whom a missing file and an unreadable one are the same. None throws.
import fs from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';

export function statOrNull(file: string): fs.Stats | null {
  return orElse(() => fs.statSync(file, { throwIfNoEntry: false }), null) ?? null;
}

export function isFolder(path: string): boolean {
  return statOrNull(path)?.isDirectory() ?? false;
}

/** In bytes; 0 when it cannot be told. */
export function sizeOf(file: string): number {
  return statOrNull(file)?.size ?? 0;
}

/** The empty text when the file cannot be read. */
export function textOf(file: string): string {
  return orElse(() => fs.readFileSync(file, 'utf8'), '');
}
