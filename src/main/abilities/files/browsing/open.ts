// Opens a file in the program that the system has for it.
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { measure, onVetted, turnedOff } from '../operation.ts';
import type { FileOpOptions } from '../../../core/files/guard.ts';

async function open(path: string): Promise<ToolResult> {
  if (!(await measure(path))) return failed(`${path} does not exist`);
  try {
    await platform().shell.openPath(path);
    return succeeded(`opened ${path}`);
  } catch (error) {
    return failed(`${path} would not open — ${errorMessage(error)}`);
  }
}

export async function openWithDefault(written: string, options?: FileOpOptions): Promise<ToolResult> {
  return turnedOff('opening files with their default app', options) ?? onVetted(written, options, open);
}
