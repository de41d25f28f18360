// What can be asked of a process that this program may not have started itself.
import { execFileSync, type ExecFileSyncOptionsWithStringEncoding } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';
import { errorCode } from '../../../shared/basics/errors.ts';

const ASK_MS = 2000;

/** Whether there is a process with that id, also one that is not ours to touch. */
export function pidAlive(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return errorCode(error) === 'EPERM';
  }
}

/** Its command line; empty when there is no such process. Not for Windows. */
export function commandLineOf(pid: number): string {
  if (process.platform === 'linux')
    return orElse(() => readFileSync(`/proc/${pid}/cmdline`, 'utf8').replaceAll('\0', ' '), '');
  const options = {
    encoding: 'utf8',
    timeout: ASK_MS,
    stdio: ['ignore', 'pipe', 'ignore'],
  } satisfies ExecFileSyncOptionsWithStringEncoding;
  return orElse(() => execFileSync('ps', ['-ww', '-o', 'command=', '-p', String(pid)], options), '');
}
