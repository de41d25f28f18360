// The visible form of shell.run.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { quietGit } from '../../../agent/safety/shell/git/repository.ts';
import type { ShellJob } from '../../../agent/tools/core/run-shell.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { isLinux, isWindows } from '../../../core/machine/os.ts';
import { runCommandJob } from '../jobs/run-jobs.ts';
import { CANCELLED_OUTPUT } from '../jobs/run-script.ts';
import { showTerminalSetting } from '../jobs/terminal-settings.ts';
import { showCommand } from '../launch/show-command.ts';
import { hasGraphicalDisplay } from '../launch/terminals.ts';
import type { TerminalJob } from '../records/processes.ts';

const QUOTED_CHARS = 120;
const OUTPUT_BEFORE_TIMEOUT = 6000;
const MAX_OUTPUT = 10_000;

export function wantsVisibleShell({ command, timeoutMs }: ShellJob, visible: boolean | undefined): boolean {
  if (!isWindows() && !(isLinux() && hasGraphicalDisplay())) return false;
  return showCommand({
    command,
    seconds: timeoutMs / SECOND_MS,
    showSetting: showTerminalSetting(),
    visible,
  });
}

function whereItRan({ visible, title, id }: TerminalJob): string {
  return visible
    ? `ran in a terminal window the user can see, "${title}" (job ${id})`
    : `ran without a window (job ${id})`;
}

export async function runVisibleShell(job: ShellJob, context: ToolContext): Promise<ToolResult> {
  const startedAt = Date.now();
  const { command, cwd, timeoutMs, powershell, unasked } = job;
  const { runId, signal } = context;
  const result = await runCommandJob({
    command,
    cwd: cwd || homeFolder(),
    timeoutMs,
    powershell,
    ...(unasked && { env: quietGit() }),
    runId,
    signal,
  });
  return { ...outcomeOf(job, result), durationMs: Date.now() - startedAt };
}

function outcomeOf(
  { command, timeoutMs }: ShellJob,
  { ok, output, code, process }: Awaited<ReturnType<typeof runCommandJob>>,
): ToolResult {
  if (output === CANCELLED_OUTPUT) return failed('the user cancelled the run');
  const where = whereItRan(process);
  if (process.status === 'timed-out') {
    const text = `FAILED [TIMEOUT]: "${clip(command, QUOTED_CHARS)}" was still running after ${Math.round(timeoutMs / SECOND_MS)}s and was stopped. It ${where}.\noutput so far:\n${clip(output, OUTPUT_BEFORE_TIMEOUT)}`;
    return { ok: false, text };
  }
  const exit = code ?? `none (${process.status})`;
  const text = `exit ${exit}. It ${where}; log ${process.logPath}.\noutput:\n${clip(output, MAX_OUTPUT)}`;
  return ok ? { ok, text } : failed(text);
}
