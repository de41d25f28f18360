// Child processes for end-to-end tests. None outlives the test runner, however that ends.
import { type ChildProcess, spawn, type SpawnOptions } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { sleep, within } from '../../../src/shared/basics/time.ts';

const END_TIMEOUT_MS = 20_000;
const WAIT_TIMEOUT_MS = 120_000;
const POLL_MS = 25;

export function spawnTied(
  program: string,
  args: string[],
  options: SpawnOptions,
  onOrphaned = 'KILL',
): ChildProcess {
  return spawn('setpriv', ['--pdeathsig', onOrphaned, program, ...args], options);
}

export function hasEnded(child: ChildProcess): boolean {
  return child.exitCode !== null || child.signalCode !== null || child.pid === undefined;
}

/** Signals, and kills what has not ended in time. */
export async function endProcess(child: ChildProcess, signal: NodeJS.Signals = 'SIGTERM'): Promise<void> {
  if (hasEnded(child)) return;
  const exited = once(child, 'exit');
  child.kill(signal);
  if (!(await within(END_TIMEOUT_MS, exited, undefined))) child.kill('SIGKILL');
  await exited;
}

/** The living processes whose command line or environment names `folder`. Chromium's children blank the latter. */
export function processesUsing(folder: string): number[] {
  const read = (pid: string, name: string) => {
    try {
      return readFileSync(`/proc/${pid}/${name}`, 'latin1');
    } catch {
      return '';
    }
  };
  const pids = readdirSync('/proc').filter((name) => /^\d+$/.test(name) && Number(name) !== process.pid);
  return pids
    .filter((pid) => read(pid, 'cmdline').includes(folder) || read(pid, 'environ').includes(folder))
    .map(Number);
}

/** Polls until `look` gives something. */
export async function until<T>(
  what: string,
  look: () => T | Promise<T>,
  timeoutMs = WAIT_TIMEOUT_MS,
): Promise<NonNullable<T>> {
  for (const deadline = Date.now() + timeoutMs; Date.now() < deadline; await sleep(POLL_MS)) {
    const found = await look();
    if (found) return found;
  }
  throw new Error(`Gave up waiting for ${what}.`);
}
