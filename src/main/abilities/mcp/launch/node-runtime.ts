// The Node.js that runs a shipped tool server, where Dorvane's own is too old for it.
import path from 'node:path';
import { isWindows } from '../../../core/machine/os.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { isFile } from './browsers.ts';

/** Major, minor and patch. */
const MIN_NODE = [20, 19, 0] as const;

const VERSION_TIMEOUT_MS = 4000;

export function nodeIsNewEnough(version: string): boolean {
  const parts = /(\d+)\.(\d+)\.(\d+)/.exec(version)?.slice(1).map(Number);
  if (!parts) return false;
  const differing = parts.findIndex((part, at) => part !== MIN_NODE[at]);
  return differing < 0 || (parts[differing] ?? 0) > (MIN_NODE[differing] ?? 0);
}

function windowsPlaces(env: NodeJS.ProcessEnv, home: string): string[] {
  const inFolder = (folder: string | undefined, ...names: string[]) =>
    path.win32.join(folder ?? '', ...names, 'node.exe');
  const programFiles = String.raw`C:\Program Files`;
  const voltaHome = env.VOLTA_HOME ?? path.win32.join(home, '.volta');
  return [
    inFolder(env.ProgramFiles ?? programFiles, 'nodejs'),
    inFolder(env.ProgramW6432 ?? programFiles, 'nodejs'),
    inFolder(env.LOCALAPPDATA, 'Programs', 'nodejs'),
    inFolder(env.NVM_SYMLINK ?? path.win32.join(env.ProgramData ?? '', 'nvm')),
    inFolder(env.APPDATA, 'nvm'),
    inFolder(env.LOCALAPPDATA, 'Volta', 'bin'),
    inFolder(voltaHome, 'bin'),
    inFolder(env.LOCALAPPDATA, 'fnm_multishells'),
    inFolder(home, 'scoop', 'shims'),
    inFolder(env.ProgramData ?? String.raw`C:\ProgramData`, 'chocolatey', 'bin'),
    'node',
  ];
}

function otherPlaces(home: string): string[] {
  return [
    '/usr/local/bin/node',
    '/usr/bin/node',
    '/opt/homebrew/bin/node',
    path.posix.join(home, '.volta/bin/node'),
    path.posix.join(home, '.nvm/current/bin/node'),
    path.posix.join(home, '.local/bin/node'),
    'node',
  ];
}

export interface NodeRuntime {
  path: string;
  version: string;
}

/** The first installed Node.js that is new enough. */
export async function findNode(): Promise<NodeRuntime | null> {
  const { env } = process;
  const home = env.USERPROFILE ?? env.HOME ?? '';
  for (const candidate of isWindows() ? windowsPlaces(env, home) : otherPlaces(home)) {
    if (/[\\/]/.test(candidate) && !isFile(candidate)) continue;
    const { ok, stdout } = await runProgram(candidate, ['--version'], { timeoutMs: VERSION_TIMEOUT_MS });
    const version = stdout.trim();
    if (ok && nodeIsNewEnough(version)) return { path: candidate, version };
  }
  return null;
}
