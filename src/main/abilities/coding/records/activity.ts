// What the model is told when it is asked what Dorvane has started, or how a job went: only what is on record.
import { Slot } from '../../../../shared/basics/slot.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { Handoff } from '../handoff/ledger.ts';
import { parseJobFile } from './job-file.ts';
import { tailLines } from './log-text.ts';
import { isLive, type TerminalJob } from './processes.ts';

/** Ends every report. */
export const ACTIVITY_RULE =
  'This is everything Dorvane has a record of. What you tell the user of it comes only from here, in everyday words: which piece of work, in which folder, how far it got or how it ended, and what is unknown. Anything not listed here was not started by Dorvane — do not guess at it, and never say a job worked unless its job file or log shows it.';

const SHOWN_FINISHED = 8;
const SHOWN_JOB_FILES = 6;
const SHOWN_RUNS = 30;
const SHOWN_CHANGES = 10;
const LOG_LINES = { focus: 40, running: 8, finished: 4 };
const MAX_JOB_FILE = 8000;
/** Once a job has ended, its file holds the end of its log. */
const LOG_IN_FILE = '\n### Terminal output';

export interface EarlierRun {
  id: string;
  task: string;
  /** ISO 8601. */
  startedAt: string;
  outcome: string;
  result: string;
}

/** Work that goes on for longer than a run, by the person's sentence and where it stands. */
export interface LongJob {
  sentence: string;
  status: string;
}

/** Those that have not ended. */
export const longJobs = new Slot<() => Promise<readonly LongJob[]>>('longJobs');

export interface ActivityFacts {
  now: number;
  /** The run that asks. */
  current?: { runId: string; task: string; elapsedMs: number };
  /** Newest first, like the processes. */
  runs: readonly EarlierRun[];
  processes: readonly TerminalJob[];
  longJobs: readonly LongJob[];
  /** Those of the run that asks. */
  handoffs: readonly Handoff[];
  /** The end of a file, or null when it cannot be read. */
  read(path: string): string | null;
  /** One line on a job that is watched. */
  watch(id: string): string | null;
  /** A job's id or process id, when only that one is asked about. */
  focus?: string;
}

function ago(ms: number): string {
  const seconds = Math.max(0, Math.round(ms / SECOND_MS));
  if (seconds < 90) return `${seconds}s ago`;
  const minutes = Math.round((seconds * SECOND_MS) / MINUTE_MS);
  if (minutes < 90) return `${minutes} min ago`;
  const hours = Math.round((minutes * MINUTE_MS) / HOUR_MS);
  return hours < 36 ? `${hours} h ago` : `${Math.round((hours * HOUR_MS) / DAY_MS)} days ago`;
}

function short(text: string, most: number): string {
  const plain = collapseSpaces(text);
  return plain.length > most ? `${plain.slice(0, most - 1)}…` : plain;
}

const WINDOWS: Partial<Record<TerminalJob['via'], string>> = {
  wt: 'a Windows Terminal tab',
  'powershell-window': 'a PowerShell window',
  'powershell-minimized': 'a PowerShell window, minimised on the taskbar',
};

function windowOf({ visible, title, via }: TerminalJob): string {
  if (visible) return `"${title}" (${WINDOWS[via] ?? via})`;
  return via === 'none' ? 'no window (it never started)' : 'no window ("Show me the terminal" was off)';
}

function stateOf(job: TerminalJob, now: number): string {
  const { status, startedAt, exitCode, endedAt = startedAt } = job;
  if (isLive(job)) return `${status}, started ${ago(now - startedAt)}`;
  const exit = typeof exitCode === 'number' ? ` (exit ${exitCode})` : '';
  return `${status}${exit}, ended ${ago(now - endedAt)}`;
}

function logLines(job: TerminalJob, count: number, read: ActivityFacts['read']): string[] {
  const { logPath } = job;
  if (!logPath || count === 0) return [];
  const text = read(logPath);
  if (text === null) return [`  log: ${logPath} (not on disk any more — what it printed is unknown)`];
  const tail = tailLines(text, count);
  if (!tail.trim()) return [`  log: ${logPath} (nothing printed${isLive(job) ? ' yet' : ''})`];
  return [`  last lines of its log (${logPath}):`, ...tail.split('\n').map((line) => `    | ${line}`)];
}

function changedLine(changed: readonly string[]): string {
  const more = changed.length > SHOWN_CHANGES ? ` and ${changed.length - SHOWN_CHANGES} more` : '';
  const names = changed.slice(0, SHOWN_CHANGES).join(', ') || 'none';
  return `  files changed while it ran (git): ${names}${more}`;
}

function describeProcess(
  job: TerminalJob,
  count: number,
  { now, read, watch }: Pick<ActivityFacts, 'now' | 'read' | 'watch'>,
): string[] {
  const { id, label, runId, cwd, pid, command, goal, changed, jobFile } = job;
  const watched = watch(id);
  return [
    `- ${id} ${label}: ${stateOf(job, now)}${runId ? ` — run ${runId.slice(0, 8)}` : ''}`,
    `  folder: ${cwd}`,
    `  window: ${windowOf(job)}${pid ? `, pid ${pid}` : ''}`,
    `  command: ${short(command, 200)}`,
    ...(goal ? [`  asked: ${short(goal, 160)}`] : []),
    ...(watched ? [`  watch: ${watched}`] : []),
    ...(changed ? [changedLine(changed)] : []),
    ...(jobFile ? [`  job file: ${jobFile}`] : []),
    ...logLines(job, count, read),
  ];
}

function focused(facts: ActivityFacts, focus: string): string[] {
  const { processes, read } = facts;
  const job = processes.find(({ id, pid }) => id === focus.toLowerCase() || String(pid) === focus);
  if (!job) {
    const ids = processes.map(({ id }) => id).join(', ') || 'none';
    return [`There is no job "${focus}" in Dorvane's record. The jobs it has: ${ids}.`, ''];
  }
  const whole = (job.jobFile && read(job.jobFile)?.trim()) || '';
  // Its head says what stands above it already.
  const file = whole.slice(Math.max(0, whole.indexOf('\n## ') + 1));
  const kept = file.length > MAX_JOB_FILE ? `…(earlier part omitted)\n${file.slice(-MAX_JOB_FILE)}` : file;
  return [
    `JOB ${job.id}`,
    ...describeProcess(job, kept.includes(LOG_IN_FILE) ? 0 : LOG_LINES.focus, facts),
    ...(kept ? ['', `JOB FILE (${job.jobFile}):`, kept] : []),
    '',
  ];
}

function currentRun({ current, handoffs }: ActivityFacts): string[] {
  if (!current?.runId && !current?.task) return [];
  const { runId, task, elapsedMs } = current;
  return [
    'THIS RUN',
    `- run ${runId.slice(0, 8)}, ${Math.floor(elapsedMs / SECOND_MS)}s in`,
    `- asked: ${short(task, 240)}`,
    ...handoffs.map(({ agent, cwd, received, how, changed }) => {
      const files = changed.length > 0 ? `, ${changed.length} file(s) changed` : '';
      return `- hand-off to ${agent} in ${cwd}: ${received ? 'RECEIVED' : 'NOT PROVED'} (${how})${files}`;
    }),
    '',
  ];
}

const describeLongJob = ({ sentence, status }: LongJob) =>
  `- "${short(sentence, 160)}": ${status}. It is paused and ended on the Jobs page: dorvane.open {"page":"jobs"}`;

function jobFileLine(job: TerminalJob, read: ActivityFacts['read']): string {
  const text = job.jobFile ? read(job.jobFile) : null;
  if (text === null) return isLive(job) ? 'not written yet' : 'not on disk';
  const file = parseJobFile(text);
  if (!file) return 'not a job file';
  const { length } = file.evidence;
  return `status ${file.status ?? job.status}, ${length} evidence ${length === 1 ? 'entry' : 'entries'}`;
}

function earlierRuns({ runs, current, now }: ActivityFacts): string[] {
  const shown = runs.filter(({ id }) => id !== current?.runId).slice(0, SHOWN_RUNS);
  if (shown.length === 0) return ['EARLIER RUNS: none recorded on this computer', ''];
  const lines = shown.map(({ startedAt, task, outcome, result }) => {
    const at = Date.parse(startedAt);
    const when = Number.isNaN(at) ? startedAt : ago(now - at);
    const end = result ? `: ${short(result, 140)}` : '';
    return `- ${when}: "${short(task, 100)}" — ${outcome || 'unknown'}${end}`;
  });
  return ['EARLIER RUNS (newest first)', ...lines, ''];
}

export function renderActivity(facts: ActivityFacts): string {
  const focus = facts.focus?.trim();
  if (focus) return [...focused(facts, focus), ACTIVITY_RULE].join('\n');
  const { processes, longJobs, read } = facts;
  const running = processes.filter(isLive);
  const finished = processes.filter((job) => !isLive(job)).slice(0, SHOWN_FINISHED);
  const withFile = processes.filter(({ jobFile }) => jobFile).slice(0, SHOWN_JOB_FILES);
  const described = (jobs: readonly TerminalJob[], count: number) =>
    jobs.flatMap((job) => describeProcess(job, count, facts));
  const underWay = running.length + longJobs.length;
  const block = (title: string, lines: readonly string[]) => (lines.length > 0 ? [title, ...lines, ''] : []);
  return [
    ...currentRun(facts),
    `RUNNING NOW, STARTED BY DORVANE${underWay > 0 ? ` (${underWay})` : ': nothing'}`,
    ...longJobs.map(describeLongJob),
    ...described(running, LOG_LINES.running),
    '',
    ...block(`FINISHED RECENTLY (${finished.length})`, described(finished, LOG_LINES.finished)),
    ...block(
      'JOB FILES',
      withFile.map((job) => `- ${job.id}: ${job.jobFile} — ${jobFileLine(job, read)}`),
    ),
    ...earlierRuns(facts),
    ACTIVITY_RULE,
  ].join('\n');
}
