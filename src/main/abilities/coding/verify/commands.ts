// Nothing calls it yet: runs git, npm, node and the repository's own compiler for the check of a code change.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { quietGit } from '../../../agent/safety/shell/git/repository.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { isCmdShim, toolCommand } from '../launch/quoting.ts';

/** A suite that hangs must end too. */
const COMMAND_MS = 20 * MINUTE_MS;
const NEEDS_QUOTING = /[^\w.:@/\\-]/;

export interface CommandResult {
  /** The program and its arguments. */
  command: string;
  /** -1 when it did not start, or did not end by itself. */
  exitCode: number;
  stdout: string;
  stderr: string;
  ms: number;
}

export type CommandRunner = (
  program: string,
  args: readonly string[],
  options: { cwd: string },
) => Promise<CommandResult>;

/** Throws for arguments that a shell could read something into. */
export function shellNeeded(program: string, args: readonly string[], os = runningOs()): boolean {
  if (!isWindows(os) || !isCmdShim(program)) return false;
  if (args.some((argument) => NEEDS_QUOTING.test(argument)))
    throw new Error(`refusing to run ${program} through a shell with an argument that needs quoting`);
  return true;
}

export function npmBinary(os = runningOs()): string {
  return isWindows(os) ? 'npm.cmd' : 'npm';
}

export const execIn: CommandRunner = async (program, args, { cwd }) => {
  const command = [program, ...args].join(' ').trim();
  const started = (shellNeeded(program, args) && toolCommand(program, args, true)) || { program, args };
  const result = await runProgram(started.program, started.args, {
    cwd,
    timeoutMs: COMMAND_MS,
    verbatim: 'verbatim' in started && started.verbatim,
    // A repository's own tests may well want its hooks.
    env: program === 'git' ? { ...process.env, ...quietGit() } : undefined,
  });
  const { code, stdout, stderr, ended, error, durationMs } = result;
  const why =
    ended === 'exited' ? '' : error || `${program} was stopped after ${COMMAND_MS / MINUTE_MS} minutes`;
  return { command, exitCode: code ?? -1, stdout, stderr: stderr + why, ms: durationMs };
};
