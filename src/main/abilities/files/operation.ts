// What the file operations have in common: a vetted path, failures as results, and sizes in words.
import type { Stats } from 'node:fs';
import { stat } from 'node:fs/promises';
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../shared/basics/plain-trouble.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { missingDrive } from '../../core/files/folder-for.ts';
import { isStrict, refuse, type FileOpOptions } from '../../core/files/guard.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';

const KIB = 1024;

/** A file that another program holds is told of in words, and not by the system's code. */
async function whyFailed(path: string, error: unknown): Promise<string> {
  const message = errorMessage(error);
  // The model knows "no such file" best as it stands.
  if (errorCode(error) === 'ENOENT') return (await missingDrive(path)) ?? message;
  const trouble = plainTrouble(message);
  return trouble === message ? message : `${path}: ${trouble}`;
}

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
    return failed(await whyFailed(path, error));
  }
}

/** The failure of an operation that exists only in strict mode, or null in that mode. */
export function turnedOff(what: string, options?: FileOpOptions): ToolResult | null {
  return isStrict(options) ? null : failed(`${what} is turned off in this build (DORVANE_FF_FILE_TOOLS=0)`);
}

export function measure(path: string): Promise<Stats | null> {
  return stat(path).catch(() => null);
}

export function binarySize(bytes: number): string {
  if (bytes < KIB) return `${bytes} B`;
  if (bytes < KIB ** 2) return `${Math.round(bytes / KIB)} KB`;
  return bytes < KIB ** 3 ? `${(bytes / KIB ** 2).toFixed(1)} MB` : `${(bytes / KIB ** 3).toFixed(1)} GB`;
}
