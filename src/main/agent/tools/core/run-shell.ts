// Runs one command line out of sight and words the outcome for the model.
import { stripVTControlCharacters } from 'node:util';
import { newId } from '../../../../shared/basics/ids.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { shellForAgent } from '../../../core/machine/machine.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { quietGit } from '../../safety/shell/git/repository.ts';
import { runProgram, type ProgramResult, type RunOptions } from '../../../core/process/run-program.ts';
import {
  folderVariables,
  inFolder,
  onNetwork,
  windowsCommand,
} from '../../../core/process/windows-command.ts';
import { removeQuietly } from '../../../core/store/upkeep.ts';
import { fail, failed } from '../failure.ts';
import { clip, label } from '../observation.ts';
import type { ToolResult } from '../tool.ts';

const MAX_STREAM_CHARS = 200_000;
const MAX_REPLY_CHARS = 12_000;
const MAX_QUOTED_COMMAND = 120;

export interface ShellJob {
  command: string;
  /** The program's own working folder when empty. */
  cwd: string;
  timeoutMs: number;
  powershell: boolean;
  readsOnly?: boolean;
  /** Nobody was asked about it, so git is kept from running anything by itself. */
  unasked?: boolean;
}

/** What fills up the columns of a table that PowerShell prints. Blanks that begin a line may be the indentation of a file. */
const PADDING = /(?<=\S) {24,}(?=\S)/g;

function withoutPadding(table: string): string {
  return table
    .split('\n')
    .map((line) => line.trimEnd().replace(PADDING, '  '))
    .join('\n');
}

/** Without colours, and without the empty bytes between the letters of programs that write UTF-16. */
const plain = (text: string) => stripVTControlCharacters(text).replaceAll('\0', '');

async function runOnWindows(job: ShellJob, options: RunOptions): Promise<ProgramResult> {
  const filePath = scratchPath(newId('command'));
  const cwd = job.cwd || process.cwd();
  try {
    const command = await windowsCommand({ ...job, cwd }, filePath);
    const result = onNetwork(cwd)
      ? await runProgram('cmd.exe', [inFolder()], {
          ...options,
          cwd: homeFolder(),
          env: { ...(options.env ?? process.env), ...folderVariables(command, cwd) },
          verbatim: true,
        })
      : await runProgram(command.program, [command.line], { ...options, verbatim: true });
    return job.powershell ? { ...result, stdout: withoutPadding(result.stdout) } : result;
  } finally {
    for (const ending of ['.ps1', '.cmd']) removeQuietly(filePath + ending);
  }
}

/** A time-out or a cancel ends everything that the command started. Never rejects. */
export async function runShell(job: ShellJob, signal?: AbortSignal): Promise<ToolResult> {
  const env = job.unasked ? { ...process.env, ...quietGit() } : undefined;
  const options = { env, cwd: job.cwd, timeoutMs: job.timeoutMs, signal, maxChars: MAX_STREAM_CHARS };
  const result = await (isWindows()
    ? runOnWindows(job, options)
    : runProgram(job.command, [], { ...options, shell: shellForAgent().shell }));
  const told = { ...result, stdout: plain(result.stdout), stderr: plain(result.stderr) };
  return { ...outcomeOf(job, told), durationMs: result.durationMs };
}

function outcomeOf(
  job: ShellJob,
  { ended, code, killedBy, stdout, stderr, error }: ProgramResult,
): ToolResult {
  if (ended === 'not-started') return failed(`could not start that — ${error}`);
  if (ended === 'cancelled') return failed('the user cancelled the run');

  const command = `"${clip(job.command, MAX_QUOTED_COMMAND)}"`;
  if (ended === 'timeout') {
    // It may have printed, sent or written something already.
    const stands = job.readsOnly
      ? ''
      : ' What it did until then stands, so look at that before you run it again.';
    const lines = [
      `FAILED [TIMEOUT]: ${command} was still running after ${Math.round(job.timeoutMs / SECOND_MS)}s and was stopped.`,
      clip(label('output so far', stdout) + label('errors so far', stderr), MAX_REPLY_CHARS),
      `HINT: if it needs longer, run it again with a bigger "seconds". If it is waiting for input, it will never finish here — this runs with no terminal attached.${stands}`,
    ];
    return { ok: false, text: lines.join('\n') };
  }

  const printed = label('output', stdout) + label('errors', stderr);
  if (code === 0)
    return { ok: true, text: clip(printed.trim() || 'finished, and printed nothing', MAX_REPLY_CHARS) };
  const exit = `exited with ${code ?? killedBy}`;
  // So does a search that finds nothing, and a comparison that finds a difference.
  if (job.readsOnly && code !== null && !stderr.trim())
    return { ok: true, text: clip(`${printed.trim() || 'printed nothing'}\n(${exit})`, MAX_REPLY_CHARS) };
  return {
    ok: false,
    text: clip(`FAILED: ${exit}.\n${printed}`, MAX_REPLY_CHARS),
    error: fail('EXIT', `${command} ${exit}`),
  };
}
