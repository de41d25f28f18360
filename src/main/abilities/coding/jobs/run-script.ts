// Launches a job's script and follows it to its end through the files of its folder.
import { join } from 'node:path';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { backOff, MINUTE_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { boundsOfRun } from '../../../agent/runs/bounds-of-run.ts';
import { backgroundWork } from '../../../agent/tools/sharing/background-work.ts';
import { readRange } from '../../../core/files/read-range.ts';
import { decodeOutput } from '../../../core/files/text-encoding.ts';
import { logger } from '../../../core/log/logger.ts';
import { runningOs } from '../../../core/machine/os.ts';
import { pidAlive } from '../../../core/process/running.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { type LaunchPlan, launchPlans } from '../launch/launch-plan.ts';
import { MARKER, scriptFiles } from '../launch/script-facts.ts';
import { linuxTerminal, startLauncher, windowsTerminal } from '../launch/terminals.ts';
import { cleanLog, type LogEnd, readLogEnd, tailLines } from '../records/log-text.ts';
import {
  type JobOrigin,
  type JobStatus,
  type TerminalJob,
  trackProcess,
  updateProcess,
} from '../records/processes.ts';
import { changesDuring, diffStat, noteStateBefore } from './git-changes.ts';
import { endScript, exitCodeIn, scriptPid, withdrawJob } from './job-folder.ts';
import { appendJobEvidence, writeJobHeader } from './job-records.ts';
import { showTerminalSetting } from './terminal-settings.ts';

const log = logger('code');

/** A short command is done at once, so the first looks come soon. */
const FIRST_POLL_MS = 50;
const POLL_MS = 700;
const START_GRACE_MS = 20 * SECOND_MS;
/** The shell has to be missing this often in a row before its window counts as closed. */
const GONE_TICKS = 3;
const MAX_OUTPUT = 60_000;
/** Enough of the log's end for that in Arabic, whose letters take two bytes, with some colours. */
const LOG_END_BYTES = 2.5 * MAX_OUTPUT;
const MAX_PIECE_BYTES = 64_000;
const EVIDENCE_LINES = 40;
/** Enough for those. */
const EVIDENCE_CHARS = 20_000;
const GOAL_CHARS = 160;

export const CANCELLED_OUTPUT = 'cancelled';

export interface JobOptions {
  /** The project's folder. */
  cwd: string;
  runId?: string;
  timeoutMs: number;
  signal?: AbortSignal;
  chain?: string;
  round?: number;
  origin?: JobOrigin;
  /** By default those of the run. */
  bounds?: RunBounds;
  /** Called once, as soon as the job is on record. */
  onTracked?: (job: TerminalJob) => void;
  /** Given each new piece of the log while the job runs. */
  onOutput?: (text: string) => void;
}

export interface JobResult {
  /** It ended by itself, with 0. */
  ok: boolean;
  output: string;
  code: number | null;
  process: TerminalJob;
}

export interface ScriptJob {
  folder: string;
  script: string;
  label: string;
  title: string;
  /** As it is shown. */
  command: string;
  goal: string;
}

interface Ending {
  status: JobStatus;
  code: number | null;
  /** Added to the output. */
  remark?: string;
}

interface RunningJob extends ScriptJob {
  record: TerminalJob;
  options: JobOptions;
  signal: AbortSignal;
  /** Those that have not been tried. */
  plans: LaunchPlan[];
  launchedAt: number;
  delivered: number;
}

/** The jobs that are followed here, each with the way to stop it. */
const followed = new Map<string, { stop: AbortController; ended: Promise<unknown> }>();

/** Stops a job that this program follows, and resolves when it has ended. Null when it follows no such job. */
export function stopFollowed(id: string): Promise<unknown> | null {
  const job = followed.get(id);
  job?.stop.abort();
  return job?.ended ?? null;
}

async function plansFor({ script, title }: ScriptJob): Promise<[LaunchPlan, ...LaunchPlan[]]> {
  const show = showTerminalSetting();
  // While the agent works in the background, the window opens minimised.
  const quiet = backgroundWork().background;
  const [wt, emulator] = show ? await Promise.all([windowsTerminal(), linuxTerminal()]) : ['', ''];
  return launchPlans({ platform: runningOs(), script, title, show, quiet, wt, linuxTerminal: emulator });
}

function track({ folder, label, command, title, goal }: ScriptJob, options: JobOptions, first: LaunchPlan) {
  const { cwd, runId, chain, round, origin, onTracked } = options;
  const bounds = options.bounds ?? (runId ? boundsOfRun(runId) : {});
  const firstLine = goal.split(/\r?\n/).find((line) => line.trim()) ?? '';
  const record = trackProcess({
    label,
    command,
    cwd,
    via: first.via,
    visible: first.visible,
    title,
    logPath: scriptFiles(folder).logFile,
    jobFile: join(folder, 'JOB.md'),
    goal: cutText(firstLine.trim(), GOAL_CHARS),
    ...(runId && { runId }),
    ...(chain && { chain }),
    ...(round !== undefined && { round }),
    ...(origin && { origin }),
    ...(Object.keys(bounds).length > 0 && { bounds }),
  });
  // Before anybody else can add to it.
  void writeJobHeader(record.id, goal);
  onTracked?.(record);
  const how = first.visible ? `visible (${first.via})` : 'hidden';
  log.info(`${record.id} ${label} in ${cwd} — ${how}, log ${record.logPath}`);
  return record;
}

/** Tries the plans that are left until one starts. Gives the ending when none does. */
async function launchNext(job: RunningJob): Promise<Ending | null> {
  let problem = '';
  for (let plan = job.plans.shift(); plan; plan = job.plans.shift()) {
    updateProcess(job.record.id, { via: plan.via, visible: plan.visible });
    try {
      await startLauncher(plan, job.options.cwd);
      // Starting it takes seconds on a busy computer, which are not the script's.
      job.launchedAt = Date.now();
      return null;
    } catch (error) {
      problem = errorMessage(error);
    }
  }
  withdrawJob(job.folder);
  return { status: 'failed', code: null, remark: `could not open a terminal: ${problem}` };
}

async function deliverOutput(job: RunningJob): Promise<void> {
  const { onOutput } = job.options;
  const { logPath } = job.record;
  const size = onOutput ? sizeOf(logPath) : 0;
  if (!onOutput || size <= job.delivered) return;
  const start = Math.max(job.delivered, size - MAX_PIECE_BYTES);
  const piece = await readRange(logPath, start, size - start).catch(() => null);
  if (!piece) return;
  job.delivered = start + piece.length;
  onOutput(decodeOutput(piece));
}

function noteStart({ folder, record }: RunningJob): void {
  const pid = record.pid ? undefined : scriptPid(folder);
  if (!pid) return;
  updateProcess(record.id, { pid, status: 'running' });
  void writeJobHeader(record.id);
}

async function startsLate(job: RunningJob): Promise<Ending | null> {
  const [next] = job.plans;
  if (next) {
    log.info(`${job.record.id}: ${job.record.via} did not start the script; trying ${next.via}`);
    return launchNext(job);
  }
  // It may have started this very moment.
  if (!withdrawJob(job.folder)) return null;
  return { status: 'failed', code: null, remark: 'the terminal window did not start' };
}

function goneRemark({ record: { visible }, label }: RunningJob): string {
  return visible
    ? `the terminal window was closed before ${label} finished`
    : `the process ended before ${label} finished`;
}

async function follow(job: RunningJob): Promise<Ending> {
  const { folder, record, signal, options } = job;
  const notStarted = signal.aborted ? null : await launchNext(job);
  if (notStarted) return notStarted;
  const deadline = Date.now() + options.timeoutMs;
  for (let gone = 0, tick = 0; ; tick++) {
    if (signal.aborted) {
      await endScript(folder, record.pid);
      return { status: 'stopped', code: null };
    }
    noteStart(job);
    await deliverOutput(job);
    const code = exitCodeIn(folder);
    if (code !== undefined) return { status: code === 0 ? 'done' : 'failed', code };
    if (Date.now() > deadline) {
      await endScript(folder, record.pid);
      const minutes = Math.round(options.timeoutMs / MINUTE_MS);
      return { status: 'timed-out', code: null, remark: `(stopped after ${minutes} minutes)` };
    }
    const late = !record.pid && Date.now() - job.launchedAt > START_GRACE_MS ? await startsLate(job) : null;
    if (late) return late;
    gone = record.pid && !pidAlive(record.pid) ? gone + 1 : 0;
    if (gone === GONE_TICKS) return { status: 'closed', code: null, remark: goneRemark(job) };
    await sleep(backOff(tick, FIRST_POLL_MS, POLL_MS), signal).catch(() => {});
  }
}

function outputOf(end: LogEnd | null, remark: string | undefined): string {
  const printed = cleanLog(end?.text ?? '')
    .split('\n')
    .filter((line) => !line.startsWith(MARKER))
    .join('\n')
    .trim();
  const output = [printed, remark].filter(Boolean).join('\n\n');
  const omitted = (end?.before ?? 0) + Math.max(0, output.length - MAX_OUTPUT);
  if (omitted > 0) return `…(${omitted} earlier characters omitted)\n${output.slice(-MAX_OUTPUT)}`;
  return output || '(no output)';
}

async function addEndEvidence(
  job: RunningJob,
  { status, code, remark }: Ending,
  end: LogEnd | null,
): Promise<void> {
  const { id, cwd, changed } = job.record;
  await writeJobHeader(id);
  const lastLines = [tailLines(end?.text.slice(-EVIDENCE_CHARS) ?? '', EVIDENCE_LINES), remark]
    .filter(Boolean)
    .join('\n');
  const title = `Terminal output, last lines (exit ${code ?? 'none'}, ${status})`;
  await appendJobEvidence(id, title, 'terminal log', lastLines);
  if (!changed) return;
  const stat = await diffStat(cwd);
  const paths = changed.join('\n') || '(none)';
  const body = stat ? `${paths}\n\ngit diff --stat:\n${stat}` : paths;
  await appendJobEvidence(id, `Files changed while it ran (${changed.length})`, 'git', body);
}

async function finish(job: RunningJob, ending: Ending): Promise<JobResult> {
  const { folder, record, signal, options } = job;
  const end = await readLogEnd(record.logPath, LOG_END_BYTES);
  const changed = await changesDuring(folder, options.cwd);
  const { status, code } = ending;
  updateProcess(record.id, { status, exitCode: code, endedAt: Date.now(), ...(changed && { changed }) });
  await addEndEvidence(job, ending, end);
  const cancelled = status === 'stopped' && signal.aborted;
  return {
    ok: status === 'done',
    output: cancelled ? CANCELLED_OUTPUT : outputOf(end, ending.remark),
    code,
    process: record,
  };
}

async function toItsEnd(job: RunningJob): Promise<JobResult> {
  try {
    await noteStateBefore(job.folder, job.options.cwd);
    return await finish(job, await follow(job));
  } catch (error) {
    await endScript(job.folder);
    updateProcess(job.record.id, { status: 'failed', exitCode: null, endedAt: Date.now() });
    throw error;
  }
}

/** Resolves when the job has ended, in whatever way. Rejects only when its folder cannot be used. */
export async function runScript(script: ScriptJob, options: JobOptions): Promise<JobResult> {
  const plans = await plansFor(script);
  const record = track(script, options, plans[0]);
  const stop = new AbortController();
  const signal = eitherSignal(stop.signal, options.signal);
  const ended = toItsEnd({ ...script, record, options, signal, plans, launchedAt: 0, delivered: 0 });
  followed.set(record.id, { stop, ended: ended.catch(() => {}) });
  try {
    return await ended;
  } finally {
    followed.delete(record.id);
  }
}
