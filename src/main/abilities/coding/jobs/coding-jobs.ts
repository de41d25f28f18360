// Starts coding agents on jobs, and stops jobs and waits for them, also those of an earlier start of the program.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { HOUR_MS, SECOND_MS, sleep, unlessAborted, within } from '../../../../shared/basics/time.ts';
import { shellCall } from '../../../agent/safety/shell/command.ts';
import { noteAgentOutcome } from '../agents/agent-state.ts';
import { focusTerminal } from '../launch/focus.ts';
import {
  getProcess,
  isLive,
  type JobOrigin,
  processesFor,
  type TerminalJob,
  updateProcess,
} from '../records/processes.ts';
import { jobOrigin } from '../watch/live-watch.ts';
import { endScript, folderOf } from './job-folder.ts';
import { appendJobEvidence, writeJobHeader } from './job-records.ts';
import { type AgentJobOptions, runAgentJob, runCommandJob } from './run-jobs.ts';
import { CANCELLED_OUTPUT, type JobResult, stopFollowed } from './run-script.ts';

export const BACKGROUND_JOB_TIMEOUT_MS = 6 * HOUR_MS;
/** As many as there are jobs on record. */
const MAX_ENDS = 40;
const POLL_MS = SECOND_MS;

export interface CodingJob extends Omit<AgentJobOptions, 'timeoutMs' | 'onTracked'> {
  timeoutMs?: number;
  origin?: JobOrigin;
}

export interface StartedJob {
  entry: TerminalJob;
  done: Promise<JobResult>;
}

/** The jobs of this start, each with its end. */
const ends = new Map<string, Promise<JobResult>>();

/** Resolves as soon as the job is on record, long before the agent is done. Rejects when it cannot be set up. */
export function startCodingJob(job: CodingJob): Promise<StartedJob> {
  const { kind, timeoutMs = BACKGROUND_JOB_TIMEOUT_MS, origin = jobOrigin(job.runId) } = job;
  return new Promise((resolve, reject) => {
    const done = runAgentJob({
      ...job,
      timeoutMs,
      origin,
      onTracked: (entry) => {
        // The promise of its end exists only once this call has returned.
        queueMicrotask(() => {
          setKeepingLast(ends, entry.id, done, MAX_ENDS);
          resolve({ entry, done });
        });
      },
    });
    done.then((result) => {
      const { ok, output, process } = result;
      if (output !== CANCELLED_OUTPUT) noteAgentOutcome(kind, ok, output);
      resolve({ entry: process, done });
    }, reject);
  });
}

/** Undefined for a command, and for a job of an earlier start. */
export function endOfJob(id: string): Promise<JobResult> | undefined {
  return ends.get(id);
}

/** Resolves once nothing of the job runs any more. Never rejects. */
export async function stopCodingJob(id: string): Promise<{ ok: boolean; text: string }> {
  const job = getProcess(id);
  if (!job) return { ok: false, text: `there is no job ${id} in Dorvane's record` };
  const { label, status } = job;
  if (!isLive(job))
    return { ok: true, text: `${label} (${id}) had already ${status === 'done' ? 'finished' : status}` };

  const ended = stopFollowed(id);
  const folder = folderOf(job);
  if (ended) await ended;
  else if (folder) {
    await endScript(folder).catch(() => {});
    updateProcess(id, { status: 'stopped', endedAt: Date.now(), exitCode: null });
    await writeJobHeader(id);
  }
  const pid = job.pid ? `, pid ${job.pid}` : '';
  return { ok: true, text: `stopped ${label} (${id}${pid}) and everything it started` };
}

/** Stops every job of a run that is still live. */
export function stopRunProcesses(runId: string): void {
  for (const job of processesFor(runId)) if (isLive(job)) void stopCodingJob(job.id);
}

/** The job once it has ended. Null when there is none, when `ms` are over, or when the signal fires. */
export async function waitForJob(
  id: string,
  ms: number,
  signal: AbortSignal,
  pollMs = POLL_MS,
): Promise<TerminalJob | null> {
  if (signal.aborted) return null;
  const end = ends.get(id);
  if (end) {
    const ended = end.then(
      ({ process }) => process,
      () => getProcess(id) ?? null,
    );
    return unlessAborted(within(ms, ended, null), signal, null);
  }
  for (const until = Date.now() + ms; ; await sleep(pollMs, signal).catch(() => {})) {
    const job = getProcess(id);
    if (!job) return null;
    if (!isLive(job)) return job;
    if (signal.aborted || Date.now() >= until) return null;
  }
}

export interface CheckResult {
  ok: boolean;
  output: string;
  code: number | null;
  job: TerminalJob;
}

export type CheckRunner = (
  command: string,
  options: { cwd: string; signal?: AbortSignal; timeoutMs: number },
) => Promise<CheckResult>;

/** Runs the commands that check an agent's work. `checked` gives the job in whose file the outcome is noted. */
export function visibleCheck({
  runId,
  checked,
}: {
  runId?: string;
  checked: () => TerminalJob | null | undefined;
}): CheckRunner {
  return async (command, options) => {
    const goal = `Check the coding agent's work: ${command}`;
    const { ok, output, code, process } = await runCommandJob({
      ...options,
      ...shellCall({ command }),
      goal,
      runId,
    });
    const outcome = ok ? 'PASSED' : `FAILED (exit ${code ?? 'none'})`;
    const job = checked();
    if (job)
      await appendJobEvidence(job.id, `Check: ${command} — ${outcome} (job ${process.id})`, 'test', output);
    return { ok, output, code, job: process };
  };
}

/** Brings a job's window to the front. */
export async function showProcess(id: string): Promise<{ ok: boolean; text: string }> {
  const job = getProcess(id);
  if (!job) return { ok: false, text: `there is no process ${id} in this session's record` };
  const { label, visible, logPath, title } = job;
  if (!visible) {
    const text = `${label} (${id}) ran without a window ("Show me the terminal" was off); its log is ${logPath}`;
    return { ok: false, text };
  }
  if (await focusTerminal(job).catch(() => false))
    return { ok: true, text: `brought "${title}" to the front` };
  const finished = isLive(job) ? '' : ' (it finished)';
  return { ok: false, text: `could not bring "${title}" forward — it may have been closed${finished}` };
}
