// A Windows to run programs on: this computer's own, or on Linux the one that DORVANE_TEST_WINDOWS reaches. That names a
// program which takes a Windows program and its arguments, shows Linux' files as drive Z, and ends all with "--end".
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:net';
import { afterAll, beforeAll } from 'vitest';
import { powershellFileArgs, windowsPowerShell } from '../../../src/main/core/process/powershell.ts';
import type { HelperLaunch } from '../../../src/main/core/win32/helper-process.ts';
import { Desktop } from '../e2e/desktop.ts';
import { until } from '../e2e/processes.ts';

const runner = process.env.DORVANE_TEST_WINDOWS ?? '';
const isWindows = process.platform === 'win32';

export const hasWindows = isWindows || runner !== '';

/** The first use may have to lay one out, while the other test files wait for their turn. */
export const LAYING_OUT_MS = 15 * 60_000;

/** Holds a name that only one process can have, until that ends. */
async function takeTurn(): Promise<void> {
  const tryIt = () =>
    new Promise<boolean>((resolve) => {
      const server = createServer().unref();
      server.once('error', () => resolve(false)).listen('\0dorvane-test-windows', () => resolve(true));
    });
  await until('the turn on Windows', tryIt, LAYING_OUT_MS);
}

/** For every test file that runs something on Windows. On Linux all share one, which has a single display at a time.
 * Gives the display that stands in for a screen there. */
export function useWindows(): () => Desktop | undefined {
  if (isWindows || !hasWindows) return () => undefined;
  const run = (...args: string[]) => once(spawn(runner, args, { stdio: 'ignore' }), 'exit');
  let desktop: Desktop | undefined;

  beforeAll(async () => {
    await takeTurn();
    desktop = await Desktop.start();
    process.env.DISPLAY = desktop.env.DISPLAY;
    // What an earlier run left belongs to a display that is gone.
    await run('--end');
    // It waits for input until the end. Without a program, that Windows stops, and turns away one that starts meanwhile.
    spawn(runner, ['cmd'], { stdio: ['pipe', 'ignore', 'ignore'] });
    await run('cmd', '/c', 'exit');
  }, LAYING_OUT_MS);

  afterAll(async () => {
    await run('--end');
    await desktop?.stop();
  });
  return () => desktop;
}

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
