// What a job's launch script is made from. The script runs outside the program and speaks to it through these files.
import { join } from 'node:path';
import type { LaunchMode } from '../catalogue/coding-tools.ts';

export interface ScriptFiles {
  /** Every line that the job prints. */
  logFile: string;
  /** The exit code, written last: once it is there, the log is complete. */
  doneFile: string;
  /**
   * Written first, and only where there is none yet. Whoever writes it has the job: the script, with its process id,
   * or the program, which so keeps a script that has not started from ever doing so.
   */
  pidFile: string;
}

export interface ScriptFacts extends ScriptFiles {
  title: string;
  /** The project's folder. */
  cwd: string;
}

export interface AgentScript extends ScriptFacts {
  label: string;
  /** Its program. */
  exe: string;
  mode: LaunchMode;
  promptFile: string;
}

export interface CommandScript extends ScriptFacts {
  command: string;
  /** A bash file that holds the command. */
  commandFile: string;
  /** Beside what every program inherits. */
  env: Readonly<Record<string, string>>;
}

export function scriptFiles(jobFolder: string): ScriptFiles {
  return {
    logFile: join(jobFolder, 'output.log'),
    doneFile: join(jobFolder, 'done.txt'),
    pidFile: join(jobFolder, 'pid.txt'),
  };
}

/** The program's own lines in a job's log begin with this. */
export const MARKER = '== Dorvane: ';
export const SHOWN_COMMAND_CHARS = 400;
export const FINISHED = 'Dorvane has read this; you can close the window.';
export const NO_FOLDER = 'cannot open the folder';
/** The exit code of a job that could not start its work. */
export const NOT_STARTED = 127;
/** That of one that the person stopped in its window, as shells have it. */
export const INTERRUPTED = 130;
