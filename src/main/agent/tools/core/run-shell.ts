// Runs one command line out of sight and words the outcome for the model.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { shellForAgent } from '../../../core/machine/machine.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { quietGit } from '../../safety/shell/git-repository.ts';
import { IN_UTF8 } from '../../../core/process/cmd-quote.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { runProgram, type ProgramResult, type RunOptions } from '../../../core/process/run-program.ts';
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
  /** It was run because it only reads, so git is kept from running anything by itself. */
  readsOnly?: boolean;
}

/** What PowerShell pipes into a program is plain ASCII otherwise, with a question mark for each Arabic letter. */
const UTF8_PIPES = 'try { $OutputEncoding = New-Object System.Text.UTF8Encoding $false } catch { }';
/** PowerShell cuts the names in its tables to fit its hidden console, which is 120 characters wide or less. */
const WIDE_TABLES =
  'try { $Host.UI.RawUI.BufferSize = [System.Management.Automation.Host.Size]::new(240, 3000) } catch { }';
/** What fills up the columns of such a table. Blanks that begin a line may be the indentation of a file. */
const PADDING = /(?<=\S) {24,}(?=\S)/g;

async function runWide(command: string, options: RunOptions): Promise<ProgramResult> {
  const result = await runPowerShell([UTF8_PIPES, WIDE_TABLES, command].join('\n'), options);
  const lines = result.stdout.split('\n').map((line) => line.trimEnd().replace(PADDING, '  '));
  return { ...result, stdout: lines.join('\n') };
}

/** A time-out or a cancel ends everything that the command started. Never rejects. */
export async function runShell(job: ShellJob, signal?: AbortSignal): Promise<ToolResult> {
  const env = job.readsOnly ? { ...process.env, ...quietGit() } : undefined;
  const options = { env, cwd: job.cwd, timeoutMs: job.timeoutMs, signal, maxChars: MAX_STREAM_CHARS };
  const result = await (job.powershell && isWindows()
    ? runWide(job.command, options)
    : runProgram(isWindows() ? IN_UTF8 + job.command : job.command, [], {
        ...options,
        shell: shellForAgent().shell,
      }));
  return { ...outcomeOf(job, result), durationMs: result.durationMs };
}

function outcomeOf(
  job: ShellJob,
  { ended, code, killedBy, stdout, stderr, error }: ProgramResult,
): ToolResult {
  if (ended === 'not-started') return failed(`could not start that — ${error}`);
  if (ended === 'cancelled') return failed('the user cancelled the run');

  const command = `"${clip(job.command, MAX_QUOTED_COMMAND)}"`;
  if (ended === 'timeout') {
    const lines = [
      `FAILED [TIMEOUT]: ${command} was still running after ${Math.round(job.timeoutMs / SECOND_MS)}s and was stopped.`,
      clip(label('output so far', stdout) + label('errors so far', stderr), MAX_REPLY_CHARS),
      'HINT: if it needs longer, run it again with a bigger "seconds". If it is waiting for input, it will never finish here — this runs with no terminal attached.',
    ];
    return { ok: false, text: lines.join('\n') };
  }

  const printed = label('output', stdout) + label('errors', stderr);
  if (code === 0)
    return { ok: true, text: clip(printed.trim() || 'finished, and printed nothing', MAX_REPLY_CHARS) };
  const exit = `exited with ${code ?? killedBy}`;
  return {
    ok: false,
    text: clip(`FAILED: ${exit}.\n${printed}`, MAX_REPLY_CHARS),
    error: fail('EXIT', `${command} ${exit}`),
  };
}
