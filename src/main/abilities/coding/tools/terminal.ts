// code.terminal, code.open and dorvane.activity: what is to be done with jobs that run, and what is known of them.
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { said } from '../../../../shared/language/said.ts';
import { handoffsFor, noteHandoff } from '../handoff/ledger.ts';
import { showProcess, stopCodingJob, waitForJob } from '../jobs/coding-jobs.ts';
import { writeJobHeader } from '../jobs/job-records.ts';
import { openInEditor } from '../launch/editor.ts';
import { ACTIVITY_RULE, type EarlierRun, longJobs, renderActivity } from '../records/activity.ts';
import { logTail } from '../records/log-text.ts';
import { isCommandJob, listProcesses, resolveProcess, type TerminalJob } from '../records/processes.ts';
import { endingLine } from '../watch/judge-ended.ts';
import { answerJob, sendToJob, watchLine } from '../watch/live-watch.ts';
import { gate, within } from './folders.ts';
import { windowLine } from './start.ts';

const DEFAULT_MINUTES = 20;
const MAX_MINUTES = 40;
/** The run loop waits a little longer than the longest wait. */
export const CODE_TERMINAL_MS = (MAX_MINUTES + 1) * MINUTE_MS;
const WAITED_LINES = 60;
const SHOWN_LINES = 12;
const MAX_OUTPUT = 8000;
const MAX_ACTIVITY = 14_000;
/** Of each log and job file, which is more than the report shows. */
const READ_BYTES = 100_000;

function orFailed({ ok, text }: { ok: boolean; text: string }): ToolResult {
  return ok ? { ok, text } : failed(text);
}

function noteAnswer({ label, cwd, changed = [] }: TerminalJob, runId: string | undefined): void {
  if (handoffsFor(runId).some((handoff) => handoff.received && handoff.cwd === cwd)) return;
  noteHandoff(runId, { agent: label, cwd, received: true, how: 'the agent answered after exiting', changed });
}

async function wait(job: TerminalJob, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const { id, label, logPath } = job;
  const minutes = clamp(num(args.minutes, DEFAULT_MINUTES), 1, MAX_MINUTES);
  context.progress(said('waiting for {label} ({id})', { label, id }));
  const ended = await waitForJob(id, minutes * MINUTE_MS, context.signal);
  if (!ended) {
    const tail = (await logTail(logPath, SHOWN_LINES)) || '(nothing printed yet)';
    const text = `${label} (${id}) is still ${job.status} after ${minutes} min. ${windowLine(job)}\nLast lines of its log:\n${tail}`;
    return { ok: true, text };
  }
  await writeJobHeader(id);
  const { status, exitCode, changed, jobFile } = ended;
  const output = await logTail(logPath, WAITED_LINES);
  if (!isCommandJob(job) && output.trim()) noteAnswer(ended, context.runId);
  const files = changed ? changed.join(', ') || 'none' : 'unknown (not a git repository)';
  const text = [
    `${label} (${id}) ended: ${status}, exit ${exitCode ?? 'none'}.${isCommandJob(job) ? '' : ` ${await endingLine(ended)}`}`,
    `Files changed while it ran (git): ${files}`,
    `Job file: ${jobFile ?? '(none)'}.`,
    'Its output, last lines:',
    clip(output, MAX_OUTPUT) || '(no output)',
  ].join('\n');
  return status === 'done' && exitCode === 0 ? { ok: true, text } : failed(text);
}

export async function actOnTerminal(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const job = resolveProcess(str(args.id ?? args.job ?? args.pid), context.runId);
  if (!job)
    return failed(
      'Dorvane has started no terminal job to act on. dorvane.activity lists everything it has started.',
    );
  switch (str(args.action).trim().toLowerCase()) {
    case 'stop':
      return stopCodingJob(job.id);
    case 'send': {
      const text = str(args.text ?? args.message).trim();
      return text ? orFailed(await sendToJob(job.id, text)) : failed('what should the job be told?');
    }
    case 'answer':
      return orFailed(await answerJob(job.id, str(args.text ?? args.answer ?? args.reply)));
    case 'wait':
      return wait(job, args, context);
    default:
      return orFailed(await showProcess(job.id));
  }
}

export async function openCode(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const folder = gate(str(args.folder ?? args.cwd ?? args.path), 'code.open', context);
  if (!folder.ok) return folder;
  const named = asTrimmed(args.file);
  const file = named ? gate(within(folder.path, named), 'code.open', context) : null;
  if (file?.ok === false) return file;
  const result = await openInEditor({
    folder: folder.path,
    file: file?.path,
    line: args.line === undefined ? undefined : num(args.line, 1),
    editor: asTrimmed(args.editor) || undefined,
  });
  return orFailed(result);
}

function earlierRuns(): EarlierRun[] {
  return orElse(listRuns, []).map(({ id, task, startedAt, ok, outcomeLabel, result }) => ({
    id,
    task,
    startedAt,
    outcome: outcomeLabel || (ok ? 'Done' : "Couldn't finish"),
    result: result.split(/\r?\n/).find((line) => line.trim()) ?? '',
  }));
}

async function endOf(file: string): Promise<string | null> {
  const size = statOrNull(file)?.size;
  if (size === undefined) return null;
  const start = Math.max(0, size - READ_BYTES);
  const read = await readRange(file, start, size - start).catch(() => null);
  return read && read.toString('utf8');
}

export async function reportActivity(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const { runId = '', task = '' } = context;
  const processes = listProcesses();
  const files = processes.flatMap(({ logPath, jobFile }) => [logPath, jobFile ?? '']).filter(Boolean);
  const texts = new Map(await Promise.all(files.map(async (file) => [file, await endOf(file)] as const)));
  const report = renderActivity({
    now: Date.now(),
    current: { runId, task, elapsedMs: context.elapsedMs() },
    runs: earlierRuns(),
    processes,
    longJobs: (await longJobs.current?.()) ?? [],
    handoffs: handoffsFor(runId),
    read: (path) => texts.get(path) ?? null,
    watch: watchLine,
    focus: str(args.id ?? args.job),
  });
  // However long the report is, the rule for answering from it stays.
  const text = clip(report.slice(0, -ACTIVITY_RULE.length), MAX_ACTIVITY - ACTIVITY_RULE.length);
  return { ok: true, text: `${text.trimEnd()}\n\n${ACTIVITY_RULE}` };
}
