// What the file operations have in common: a vetted path, failures as results, and sizes in words.
import type { Stats } from 'node:fs';
import { open, stat } from 'node:fs/promises';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { isStrict, refuse, type FileOpOptions } from './paths/guard.ts';
import { resolvePath } from './paths/resolve-path.ts';

const KIB = 1024;

/** Runs `operate` on the path that was meant, unless that is off limits. What it throws becomes a failure. */
export async function onVetted(
  written: string,
  options: FileOpOptions | undefined,
  operate: (path: string) => Promise<ToolResult>,
  vet = refuse,
): Promise<ToolResult> {
  const path = resolvePath(written);
  const reason = vet(path, options);
  if (reason) return failed(reason);
  try {
    return await operate(path);
  } catch (error) {
    return failed(errorMessage(error));
  }
}

/** The failure of an operation that exists only in strict mode, or null in that mode. */
export function turnedOff(what: string, options?: FileOpOptions): ToolResult | null {
  return isStrict(options) ? null : failed(`${what} is turned off in this build (DORVANE_FF_FILE_TOOLS=0)`);
}

export function measure(path: string): Promise<Stats | null> {
  return stat(path).catch(() => null);
}

/** Fewer bytes when the file ends first. */
export async function readRange(path: string, start: number, length: number): Promise<Buffer> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, start);
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

export function binarySize(bytes: number): string {
  if (bytes < KIB) return `${bytes} B`;
  if (bytes < KIB ** 2) return `${Math.round(bytes / KIB)} KB`;
  return bytes < KIB ** 3 ? `${(bytes / KIB ** 2).toFixed(1)} MB` : `${(bytes / KIB ** 3).toFixed(1)} GB`;
}
