// The way of every writing tool to a file.
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { onVetted } from '../../files/operation.ts';

/** Runs `operate` on the path that is meant, unless that is off limits. What it throws becomes a failure. */
export async function onFile(
  written: unknown,
  operate: (path: string) => Promise<ToolResult>,
): Promise<ToolResult> {
  const path = str(written);
  return resolvePath(path) ? onVetted(path, undefined, operate) : failed('which file?');
}
