// A job's folder, through which its script and the program speak to each other. The script runs by itself, so that a
// job goes on when the program ends.
import { randomBytes } from 'node:crypto';
import fs from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { killPid } from '../../../core/process/kill-tree.ts';
import { commandLineOf } from '../../../core/process/running.ts';
import { isLockedError } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { textOf } from '../../../core/store/file-facts.ts';
import { scriptFiles } from '../launch/script-facts.ts';
import type { TerminalJob } from '../records/processes.ts';

export const JOB_FOLDER_NAME = /^(\d{4})(\d\d)(\d\d)T\d{6}-[a-z\d]{1,8}$/;

/** How long a script takes from taking its job to having written its process id, at the most. */
const PID_FOLLOWS_MS = 2 * SECOND_MS;
const LOOK_EVERY_MS = 20;

export function terminalHome(): string {
  return dataPath('terminals');
}

export async function newJobFolder(): Promise<string> {
  const time = new Date().toISOString().replace(/[-:]|\..*/g, '');
  const folder = join(terminalHome(), `${time}-${randomBytes(3).toString('hex').slice(1)}`);
  await fs.promises.mkdir(folder, { recursive: true });
  await fs.promises.writeFile(scriptFiles(folder).logFile, '');
  return folder;
}

/** Undefined for a job that never started. */
export function folderOf({ logPath }: Pick<TerminalJob, 'logPath'>): string | undefined {
  return logPath ? dirname(logPath) : undefined;
}

function textIn(file: string): string {
  return textOf(file).replace('\uFEFF', '').trim();
}

/** The exit code that the script has written; 1 when it is no number. Undefined while the job runs. */
export function exitCodeIn(folder: string): number | undefined {
  const written = textIn(scriptFiles(folder).doneFile);
  if (!written) return undefined;
  const code = Number(written);
  return Number.isNaN(code) ? 1 : code;
}

/** The id of the shell that runs the script. Undefined until it has started. */
export function scriptPid(folder: string): number | undefined {
  const pid = Number(textIn(scriptFiles(folder).pidFile));
  return pid > 0 ? pid : undefined;
}

/** Takes the job away from every script that has not started yet. False when one already has it. */
export function withdrawJob(folder: string): boolean {
  try {
    fs.writeFileSync(scriptFiles(folder).pidFile, 'withdrawn', { flag: 'wx' });
    return true;
  } catch (error) {
    return errorCode(error) !== 'EEXIST';
  }
}

/**
 * Whether that process runs this job's script. After a restart of the computer its id may be another program's, so
 * nothing is taken for the job, or killed, without this.
 */
export function runsScript(folder: string, pid: number): boolean {
  if (!isWindows()) return commandLineOf(pid).includes(basename(folder));
  // The script keeps the file open, and lets others only read it.
  try {
    fs.closeSync(fs.openSync(scriptFiles(folder).pidFile, 'r+'));
    return false;
  } catch (error) {
    return isLockedError(error);
  }
}

async function startedPid(folder: string): Promise<number | undefined> {
  const until = Date.now() + PID_FOLLOWS_MS;
  while (!scriptPid(folder) && Date.now() < until) await sleep(LOOK_EVERY_MS);
  return scriptPid(folder);
}

/**
 * Ends the job's script with all that it started, or keeps it from ever starting. `seen` is the id under which this
 * program has followed the script until now.
 */
export async function endScript(folder: string, seen?: number): Promise<void> {
  if (withdrawJob(folder)) return;
  const pid = await startedPid(folder);
  if (pid && (pid === seen || orElse(() => runsScript(folder, pid), false))) await killPid(pid);
}
