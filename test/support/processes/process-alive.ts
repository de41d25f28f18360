// Whether a process still runs, for tests of killing.
import { readFileSync } from 'node:fs';

/** A killed process that nobody has reaped yet does not count. */
export function processAlive(pid: number): boolean {
  try {
    process.kill(pid, 0);
    return process.platform !== 'linux' || !/\) Z /.test(readFileSync(`/proc/${pid}/stat`, 'latin1'));
  } catch {
    return false;
  }
}
