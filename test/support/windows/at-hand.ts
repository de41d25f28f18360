// A Windows to run programs on: this computer's own, or on Linux the one that DORVANE_TEST_WINDOWS reaches. That names a
// program which takes a Windows program and its arguments, and shows Linux' files as drive Z.
import { powershellFileArgs, windowsPowerShell } from '../../../src/main/core/process/powershell.ts';
import type { HelperLaunch } from '../../../src/main/core/win32/helper-process.ts';

const runner = process.env.DORVANE_TEST_WINDOWS ?? '';
const isWindows = process.platform === 'win32';

export const hasWindows = isWindows || runner !== '';

/** The first use may have to lay one out. */
export const LAYING_OUT_MS = 10 * 60_000;

/** A file of this computer as Windows names it. */
export function onWindows(file: string): string {
  return isWindows ? file : `Z:${file.replaceAll('/', '\\')}`;
}

/** The command line that has Windows run a PowerShell script. */
export function powershellOnWindows(script: string, ...args: string[]): HelperLaunch {
  const call = powershellFileArgs(onWindows(script), args);
  return isWindows
    ? { program: windowsPowerShell(), args: call }
    : { program: runner, args: ['powershell', ...call] };
}
