// shell.run: refuses the kinds of command that are known to go wrong here, and runs the rest.
import { naming, type StepWords } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { Guard, Slot } from '../../../../shared/basics/slot.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { cutWithEllipsis, firstLine } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { codingAgentLaunch, shellLaunchRefusal } from '../../reasoning/research/agent-launch.ts';
import { unverified } from '../../reasoning/goal/coverage.ts';
import { mayOnlyLook, placesOfActs } from '../../safety/shell/acts.ts';
import {
  changesOf,
  onlyUndoable,
  readCall,
  readCommand,
  shellCall,
  shellCallReadsOnly,
} from '../../safety/shell/command.ts';
import { readScriptsFor } from '../../safety/shell/read/trees.ts';
import { slowScanRefusal } from '../../safety/shell/slow-scan.ts';
import type { ShellLine } from '../../safety/shell/words.ts';
import { num, str } from '../arguments.ts';
import { fail, failed } from '../failure.ts';
import { clip } from '../observation.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../tool.ts';
import { runShell, type ShellJob } from './run-shell.ts';

const log = logger('handoff');

const STEP_CHARS = 56;
const DEFAULT_SECONDS = 60;
const MAX_SECONDS = 900;
/** The run loop waits a little longer, so that the command's own time-out, with its output, comes first. */
const GRACE_SECONDS = 5;
const MAX_STATUS_CHARS = 60;

interface Vetting extends Pick<ToolContext, 'confirmFile'> {
  /** Given when the command is about to run. It is told of each copy that was made of what the command replaces. */
  kept?(sentence: string): void;
}

/** Vets and confirms each file that a command would change. A result stops the command. */
export const shellFileGuard = new Guard<
  (line: ShellLine, cwd: string | undefined, context: Vetting) => Promise<ToolResult | null>
>('shellFileGuard');

/** Runs a command that is worth watching in a terminal that the person sees. */
export const visibleShell = new Slot<{
  wantsVisibleShell(job: ShellJob, visible: boolean | undefined): boolean;
  runVisibleShell(job: ShellJob, context: ToolContext): Promise<ToolResult>;
}>('visibleShell');

/** Nothing that it does needs a yes: it only reads, or does what the user can undo. */
const needsNoYes = (args: UnknownRecord, wrote?: (path: string) => boolean) =>
  onlyUndoable(readCall(args), wrote);

/** The same, also once a reader has found that it only looks. */
const asksNobody = (args: UnknownRecord, wrote?: (path: string) => boolean) =>
  (args.acts === null ? mayOnlyLook : onlyUndoable)(readCall(args), wrote);

function jobOf(args: UnknownRecord): ShellJob {
  return {
    ...shellCall(args),
    readsOnly: shellCallReadsOnly(args),
    unasked: needsNoYes(args),
    cwd: resolvePath(str(args.cwd)),
    timeoutMs: clamp(num(args.seconds, DEFAULT_SECONDS), 1, MAX_SECONDS) * SECOND_MS,
  };
}

/** An earlier step may still make the folder that a command starts in. */
async function refusalByText(args: UnknownRecord): Promise<string | null> {
  const job = jobOf(args);
  const sayYes = { confirmFile: async () => true };
  const vet = () => shellFileGuard.current(job, job.cwd || undefined, sayYes);
  const refusal = commandRefusal(job) ?? (job.unasked ? null : await vet());
  return refusal?.text ?? null;
}

async function run(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const job = jobOf(args);
  const kept: string[] = [];
  const refusal = await vetCommand(job, { ...context, kept: (sentence) => void kept.push(sentence) });
  if (refusal) return refusal;

  context.progress(said('Running {command}', { command: clip(job.command, MAX_STATUS_CHARS) }));
  const terminal = visibleShell.current;
  const visible = typeof args.visible === 'boolean' ? args.visible : undefined;
  const result = await (terminal?.wantsVisibleShell(job, visible)
    ? terminal.runVisibleShell(job, context)
    : runShell(job, context.signal));
  return kept.length > 0 ? { ...result, text: [result.text, ...kept].join('\n') } : result;
}

/** What every command of the agent's has to pass, whichever tool runs it. A result stops the command. */
export async function vetCommand(job: ShellJob, context: Vetting): Promise<ToolResult | null> {
  const refusal = commandRefusal(job) ?? folderRefusal(job);
  if (refusal) return refusal;
  await readScriptsFor(() => readCommand(job, job.cwd));
  return shellFileGuard.current(job, job.cwd || undefined, context);
}

/** Where the command starts, and the files that its text says it would change, move or copy. */
export function placesOfCommand(args: UnknownRecord): string[] {
  return [resolvePath(str(args.cwd)), ...placesOfActs(readCall(args))];
}

function commandRefusal({ command, powershell }: ShellJob): ToolResult | null {
  if (!command) return failed('nothing to run');
  if (powershell && !isWindows()) {
    return failed('this computer runs Linux; write the command for bash, without "powershell".');
  }
  const slowScan = slowScanRefusal(command);
  if (slowScan) {
    const error = fail('SLOW_SCAN', 'A whole-drive folder walk; not run.', 'use files.search');
    return { ok: false, text: slowScan, error };
  }
  const agent = codingAgentLaunch(command)?.label;
  if (agent) {
    log.info(`shell.run refused — it would start ${agent} on a job`);
    const error = fail('UNSUPPORTED', `${agent} is started with code.build, not shell.run`, 'use code.build');
    return { ok: false, text: shellLaunchRefusal(agent), error };
  }
  return null;
}

/** The system would report this as the shell itself being missing. */
function folderRefusal({ cwd }: ShellJob): ToolResult | null {
  return cwd && !isFolder(cwd) ? failed(`could not start that — the folder ${cwd} does not exist`) : null;
}

/** What a command begins with tells nothing of it when that is a comment. */
const withoutComments = (command: unknown) =>
  toText(command)
    .trim()
    .replace(/^(?:(?:#|::|rem\b).*\s+)+/i, '');

const stepOf: StepWords = ({ command }) =>
  naming('run {name}', cutWithEllipsis(firstLine(withoutComments(command)), STEP_CHARS), 'run a command');

const ON_WINDOWS = String.raw`{ "command": "Get-ChildItem | Sort-Object LastWriteTime -Descending | Select-Object -First 5 Name", "powershell": true, "cwd": "D:\\projects\\thing", "seconds": 60 }`;
const ON_LINUX = '{ "command": "ls -t | head -5", "cwd": "~/projects/thing", "seconds": 60 }';

export const shellTools: readonly Tool[] = [
  {
    name: 'shell.run',
    summary: serverPrompt('tool.shell.run', 3),
    get args() {
      return isWindows() ? ON_WINDOWS : ON_LINUX;
    },
    step: stepOf,
    actionClass: 'write',
    asks: (args, wrote) => !asksNobody(args, wrote),
    refuses: refusalByText,
    verifier: unverified('an exit code says that the command ended, not that it did what was wanted'),
    lane: 'no-screen-in-background',
    timeoutMs: (MAX_SECONDS + GRACE_SECONDS) * SECOND_MS,
    paths: placesOfCommand,
    changes: (args) => changesOf(readCall(args)),
    launches: true,
    reachesAnyFile: true,
    ...KEEPS_TO_ITSELF,
    run,
  },
];
