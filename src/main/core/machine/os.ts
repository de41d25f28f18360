// Which operating system this is, by the runtime's names: "win32", "linux", "darwin".
import { platform } from '../../../platform/current.ts';
import { type Said, said } from '../../../shared/language/said.ts';

const OS_NAMES = new Map([
  ['win32', 'Windows'],
  ['linux', 'Linux'],
  ['darwin', 'macOS'],
]);

export function runningOs(): string {
  return platform().app.os;
}

export function osName(os = runningOs()): string {
  return OS_NAMES.get(os) ?? 'this system';
}

export function isWindows(os = runningOs()): boolean {
  return os === 'win32';
}

/** Where deleted files wait, as this system calls it. */
export function trashName(): Said {
  return said(isWindows() ? 'the Recycle Bin' : 'the trash');
}

export function isLinux(os = runningOs()): boolean {
  return os === 'linux';
}

/**
 * The native libraries that watch and press keys hang or end the process here, instead of throwing. They run on this
 * machine itself, whatever system a test's host stands for.
 */
export function lacksXDisplay(): boolean {
  return process.platform === 'linux' && !process.env.DISPLAY;
}
