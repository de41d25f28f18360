// Finds the terminal in which a job can be shown, and starts a launch plan.
import { existsSync } from 'node:fs';
import { win32 } from 'node:path';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { firstLine } from '../../../../shared/text/cut.ts';
import { isLinux, isWindows } from '../../../core/machine/os.ts';
import { startLastingPowerShell } from '../../../core/process/lasting-powershell.ts';
import { findProgram } from '../../../core/process/find-program.ts';
import { startDetached } from '../../../core/process/run-program.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import type { LaunchPlan } from './launch-plan.ts';

const FIND_WT_MS = 4 * SECOND_MS;
const FIND_EMULATOR_MS = 3 * SECOND_MS;
const EMULATORS = ['x-terminal-emulator', 'gnome-terminal', 'konsole', 'xterm'];

async function firstFound(name: string, timeoutMs: number): Promise<string> {
  return firstLine((await findProgram(name, timeoutMs)).trim());
}

/** The path of Windows Terminal; empty without one. */
export async function windowsTerminal(env = process.env): Promise<string> {
  if (!isWindows()) return '';
  const alias = env.LOCALAPPDATA && win32.join(env.LOCALAPPDATA, 'Microsoft', 'WindowsApps', 'wt.exe');
  return alias && existsSync(alias) ? alias : firstFound('wt', FIND_WT_MS);
}

export function hasGraphicalDisplay(env = process.env): boolean {
  return Boolean(env.DISPLAY || env.WAYLAND_DISPLAY);
}

/** The path of a terminal emulator; empty without one, or without a display. */
export async function linuxTerminal(): Promise<string> {
  if (!isLinux() || !hasGraphicalDisplay()) return '';
  const found = await Promise.all(EMULATORS.map((name) => firstFound(name, FIND_EMULATOR_MS)));
  return found.find(Boolean) ?? '';
}

/** Whatever it starts outlives this program. Rejects when it cannot be started. */
export async function startLauncher(plan: LaunchPlan, cwd: string): Promise<void> {
  const { command, args, visible, verbatim } = plan;
  if (command === 'powershell.exe') await startLastingPowerShell(args, { visible });
  else {
    // Without the folder the script itself says so.
    const options = { cwd: isFolder(cwd) ? cwd : undefined, verbatim, visible: visible && !verbatim };
    await startDetached(command, args, options);
  }
}
