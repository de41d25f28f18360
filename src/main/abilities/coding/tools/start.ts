// code.start: hands a job to a coding agent in the right folder, and says only what can be shown.
import { MAX_FOLLOW_UP_ROUNDS } from '../../../../shared/agent/tasks/coding-watch.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { toolIdOf } from '../agents/agent-names.ts';
import { resumeMode } from '../agents/agent-state.ts';
import { type ChosenAgent, chooseAgent } from '../agents/choose-agent.ts';
import { type LaunchMode } from '../catalogue/coding-tools.ts';
import { DETECTION_MS } from '../catalogue/detect.ts';
import { UPDATE_CAP_MS } from '../catalogue/updates.ts';
import { sessionDir } from '../handoff/claude-files.ts';
import { noteHandoff } from '../handoff/ledger.ts';
import { findSession, type SessionSizes, snapshotSessions } from '../handoff/sessions.ts';
import { startCodingJob, stopCodingJob } from '../jobs/coding-jobs.ts';
import { appendJobEvidence } from '../jobs/job-records.ts';
import { lastName } from '../launch/quoting.ts';
import { MARKER } from '../launch/script-facts.ts';
import { logTail } from '../records/log-text.ts';
import { isCommandJob, isLive, resolveProcess, type TerminalJob } from '../records/processes.ts';
import { chainOfRun } from '../watch/follow-up-runs.ts';
import { chainRounds, isAgentJob, noteContinuation } from '../watch/job-facts.ts';
import { endingLine } from '../watch/judge-ended.ts';
import { chooseProjectFolder, codeRequest, type ProjectFolder, projectFolderAt } from './folders.ts';

const PROOF_WAIT_MS = 45 * SECOND_MS;
const PROOF_EVERY_MS = 2.5 * SECOND_MS;
/** The first looks come sooner, since most agents begin at once. */
const FIRST_PROOF_MS = 250;
const PROOF_LINES = 200;
const FAILED_OUTPUT_CHARS = 1500;
const ENDING_LINES = 12;

/** The agent is found and updated first, then git is asked about the folder, and then the proof is waited for. */
export const CODE_START_MS = DETECTION_MS + UPDATE_CAP_MS + PROOF_WAIT_MS + MINUTE_MS;

interface Round {
  chain: string;
  round: number;
}

/** The job that this one goes on with. */
interface Continued extends Round {
  job: TerminalJob;
}

/** Of the follow-ups that belong together. */
function nextRound(chain: string): Round | { text: string } {
  const round = chainRounds(chain) + 1;
  if (round <= MAX_FOLLOW_UP_ROUNDS) return { chain, round };
  return {
    text: `job ${chain} has had ${MAX_FOLLOW_UP_ROUNDS} follow-up rounds. Do not start another: tell the person what is still missing and ask how to go on.`,
  };
}

function continued(reference: string, runId: string | undefined): Continued | { text: string } {
  const job = resolveProcess(reference, runId);
  if (!job || isCommandJob(job))
    return { text: `there is no coding job "${reference}" to continue. dorvane.activity lists the jobs.` };
  if (isLive(job))
    return {
      text: `${job.label} (${job.id}) is still running. Dorvane is watching it; continue it after it ends.`,
    };
  const next = nextRound(job.chain ?? job.id);
  return 'text' in next ? next : { job, ...next };
}

/** What is asked for. */
interface Start {
  brief: string;
  previous: Continued | null;
  /** Null for a job that follows up on none. */
  round: Round | null;
}

export const briefOf = ({ brief, prompt, task }: UnknownRecord) => str(brief ?? prompt ?? task).trim();

export function readStart(args: UnknownRecord, runId: string | undefined): Start | { text: string } {
  const brief = briefOf(args);
  if (!brief) return { text: 'what is the job?' };
  const reference = args.continue ?? args.continues;
  const previous = reference === undefined ? null : continued(str(reference), runId);
  if (previous && 'text' in previous) return previous;
  const followedUp = chainOfRun(runId);
  const round = previous ?? (followedUp === undefined ? null : nextRound(followedUp));
  return round && 'text' in round ? round : { brief, previous, round };
}

async function folderFor(
  args: UnknownRecord,
  { brief, previous }: Start,
  context: ToolContext,
): Promise<ProjectFolder> {
  if (!previous) return chooseProjectFolder(codeRequest(args, brief), 'code.start', context);
  const { id, cwd } = previous.job;
  const folder = await projectFolderAt(cwd, 'code.start', context);
  return folder.ok ? { ...folder, why: `the folder of job ${id}, which this continues` } : folder;
}

interface Brief {
  kind: string;
  cwd: string;
  brief: string;
  before: SessionSizes;
  startedAt: number;
}

async function proofOf({ kind, cwd, brief, before, startedAt }: Brief, job: TerminalJob): Promise<string> {
  if (kind === 'claude') {
    const session = await findSession(sessionDir(cwd), before, brief, startedAt);
    return session ? `session transcript ${session.sessionId} holds the prompt` : '';
  }
  const lines = (await logTail(job.logPath, PROOF_LINES))
    .split('\n')
    .filter((line) => line.trim() && !line.startsWith(MARKER));
  return lines.length > 0 ? `it printed ${counted(lines.length, 'line')} of its own` : '';
}

/** Empty when nothing shows within the time that the agent got its brief. */
async function waitForProof(brief: Brief, job: TerminalJob, signal: AbortSignal): Promise<string> {
  const until = Date.now() + PROOF_WAIT_MS;
  for (let pause = FIRST_PROOF_MS; ; pause = Math.min(PROOF_EVERY_MS, pause * 2)) {
    const wasLive = isLive(job);
    const proof = await proofOf(brief, job);
    if (proof || !wasLive || signal.aborted || Date.now() >= until) return proof;
    await sleep(pause, signal).catch(() => {});
  }
}

export function windowLine({ visible, title, via, logPath }: TerminalJob): string {
  return visible
    ? `It is running in a terminal window the user can watch, titled "${title}" (${via}).`
    : `It is running without a window ("Show me the terminal" is off); its output goes to ${logPath}.`;
}

/** A job that is asked for, with the agent that takes it and the folder that it works in. */
interface CodeTask extends Start {
  agent: ChosenAgent;
  folder: ProjectFolder & { ok: true };
  /** How the agent goes on in its own session, where it can. */
  mode: LaunchMode | undefined;
}

/** Starts the agent, and puts on record where it works and what it continues. */
async function begin(task: CodeTask, { runId, signal }: ToolContext) {
  const { brief, previous, round, agent, folder, mode } = task;
  const started = await startCodingJob({
    kind: agent.kind,
    prompt: brief,
    cwd: folder.path,
    exe: agent.exe,
    runId,
    mode,
    ...(round && { chain: round.chain, round: round.round }),
    ...(previous?.job.origin === 'telegram' && { origin: 'telegram' }),
  });
  const { entry } = started;
  // A stop of the run reaches only the jobs that are on record by then.
  if (signal.aborted) await stopCodingJob(entry.id);
  await appendJobEvidence(entry.id, 'Project folder', 'dorvane', `${folder.path}\nwhy: ${folder.why}`);
  if (previous) await noteContinuation(previous.job, entry, brief, 'agent');
  return started;
}

function continuationLine({ previous, mode }: CodeTask): string {
  if (!previous) return '';
  const how = mode ? 'in the same session' : 'as a new session in the same folder';
  return ` It continues job ${previous.job.id} (round ${previous.round} of ${MAX_FOLLOW_UP_ROUNDS}, ${how}).`;
}

/** How it went, so that nobody has to ask for what is known. */
async function endingOf(job: TerminalJob): Promise<string> {
  const { id, status, exitCode, logPath } = job;
  const changed = job.changed ? job.changed.join(', ') || 'none' : 'unknown (not a git repository)';
  return [
    `It has ended already: ${status}, exit ${exitCode ?? 'none'}. ${await endingLine(job)}`,
    `Files changed while it ran (git): ${changed}`,
    `The last lines that it printed (dorvane.activity {"id":"${id}"} has more):`,
    (await logTail(logPath, ENDING_LINES)) || '(nothing)',
  ].join('\n');
}

async function answer(job: TerminalJob, task: CodeTask, proof: string): Promise<string> {
  const { id, jobFile } = job;
  const { label, version, note } = task.agent;
  const { path, made } = task.folder;
  const live = isLive(job);
  return [
    `${live ? 'STARTED' : 'ENDED'}: job ${id}, ${`${label} ${version}`.trim()} in ${path}${made ? ' (a new folder)' : ''}.${continuationLine(task)}`,
    ...(live ? [windowLine(job)] : []),
    proof
      ? `PROOF it got the brief: ${proof}.`
      : `NOT YET PROVED that ${label} read the brief — say it was started, not that it is working on it.`,
    ...(live ? [`Job file: ${jobFile ?? '(none)'} — updated as it runs.`] : []),
    live
      ? `It runs on its own and Dorvane watches it: answer the user now and end your turn — Dorvane tells them when it finishes or asks something, and checks the work. dorvane.activity {"id":"${id}"} shows its progress. Say nothing about the result until that shows it.`
      : await endingOf(job),
    ...(note ? [`NOTE: ${note}.`] : []),
  ].join('\n');
}

function notStarted(label: string, output: string): ToolResult {
  return failed(`${label} did not start — ${clip(output, FAILED_OUTPUT_CHARS)}. Do not say it is working.`);
}

/** Hands the brief over, and waits for a sign that the agent has read it. */
async function handOver(task: CodeTask, context: ToolContext): Promise<ToolResult> {
  const { runId, signal } = context;
  const { kind, label } = task.agent;
  const { brief } = task;
  const cwd = task.folder.path;
  const before = kind === 'claude' ? await snapshotSessions(sessionDir(cwd)) : new Map<string, number>();
  const startedAt = Date.now();
  // The run's loop may have given up on this call, or the person on the run, while the agent was being updated.
  if (signal.aborted) return failed('the user cancelled the run');
  const { entry, done } = await begin(task, context);
  if (entry.status === 'failed' && !isAgentJob(entry)) return notStarted(label, (await done).output);

  context.progress(said('{label} is working in {folder}', { label, folder: lastName(cwd) }));
  const proof = await waitForProof({ kind, cwd, brief, before, startedAt }, entry, signal);
  if (entry.status === 'failed' && !entry.pid) return notStarted(label, (await done).output);
  noteHandoff(runId, {
    agent: label,
    cwd,
    received: proof !== '',
    started: isLive(entry),
    how: proof || `job ${entry.id} started in a window; nothing shows yet that ${label} read the brief`,
    changed: [],
  });
  // Its record is whole only then.
  if (!isLive(entry)) await done.catch(() => {});
  return { ok: true, text: await answer(entry, task, proof) };
}

export async function startCode(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const start = readStart(args, context.runId);
  if ('text' in start) return failed(start.text);
  const folder = await folderFor(args, start, context);
  if (!folder.ok) return folder;
  const before = start.previous && toolIdOf(start.previous.job.label);
  const agent = await chooseAgent(before ?? str(args.agent ?? args.with));
  if (!agent.ok) return agent;
  const mode = before === agent.kind ? resumeMode(agent.kind) : undefined;
  return handOver({ ...start, agent, folder, mode }, context);
}
