// The one record of what Dorvane has started in terminals, or out of sight. Of the jobs that have ended, the newest are
// kept.
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { Emitter, type Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import type { TerminalView } from '../../../../shared/agent/run.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { LaunchVia } from '../launch/launch-plan.ts';
import { liveWatch } from '../watch/live-watch.ts';

const MAX_TRACKED = 40;
const MAX_LISTENERS = 32;
const MAX_ON_CARD = 4;

export const JOB_STATUSES = [
  'starting',
  'running',
  'done',
  'failed',
  'closed',
  'stopped',
  'timed-out',
] as const;
export type JobStatus = (typeof JOB_STATUSES)[number];
export type JobOrigin = 'telegram' | 'desktop';

/** The label of a job that runs a command; a coding agent's job bears the agent's. */
export const COMMAND_LABEL = 'command';

export interface TerminalJob {
  /** "t" and a number. */
  readonly id: string;
  /** The agent run that started it. */
  runId?: string;
  label: string;
  /** As it is shown to people. */
  command: string;
  /** The project's folder. */
  cwd: string;
  /** "none" when it never started. */
  via: LaunchVia | 'none';
  /** The person can see its window. */
  visible: boolean;
  /** Its window's. */
  title: string;
  /** Empty when it never started. Its folder is the job's. */
  logPath: string;
  jobFile?: string;
  /** The first line of what it was asked. */
  goal?: string;
  /** The first job of the follow-ups that it belongs to. */
  chain?: string;
  round?: number;
  origin?: JobOrigin;
  status: JobStatus;
  startedAt: number;
  /** Of the shell that runs its script. */
  pid?: number;
  /** Null when it ended without one. */
  exitCode?: number | null;
  endedAt?: number;
  /** The paths that changed in the project while it ran. */
  changed?: string[];
  /** Found running at a later start of the program, so nothing here waits for its end but the watch. */
  reattached?: true;
  /** Begun in incognito: the next start that finds it ended removes it, with its folder. */
  incognito?: true;
  /** What the run that started it is held to, and so whatever follows from the job. */
  bounds?: RunBounds;
}

type Saver = (records: readonly TerminalJob[]) => void;
type Listener = (record: TerminalJob) => void;
export type NewJob = Omit<TerminalJob, 'id' | 'status' | 'startedAt'> & { status?: JobStatus };

let records: TerminalJob[] = [];
let lastNumber = 0;
let save: Saver | undefined;
const runListeners = new Map<string, Listener>();
const changed = new Emitter<[record: TerminalJob]>();

/** Told of every change of any job. */
export const onAnyProcess = changed.on;

export function isLive({ status }: TerminalJob): boolean {
  return status === 'starting' || status === 'running';
}

export function isCommandJob({ label }: TerminalJob): boolean {
  return label === COMMAND_LABEL;
}

/** A job that is live is never dropped: off the record, it could not be stopped. */
function withoutSurplus(all: readonly TerminalJob[]): TerminalJob[] {
  const surplus = Math.max(0, all.length - MAX_TRACKED);
  const dropped = new Set(all.filter((record) => !isLive(record)).slice(0, surplus));
  return all.filter((record) => !dropped.has(record));
}

function tellRun(record: TerminalJob): void {
  const { runId = '' } = record;
  try {
    runListeners.get(runId)?.(record);
  } catch {
    runListeners.delete(runId);
  }
}

function noteChange(record: TerminalJob): void {
  bestEffort(() => save?.([...records]));
  bestEffort(() => changed.emit(record));
  tellRun(record);
}

export function trackProcess(job: NewJob): TerminalJob {
  const record: TerminalJob = {
    status: 'starting',
    startedAt: Date.now(),
    ...(isIncognito() && { incognito: true }),
    ...job,
    id: `t${++lastNumber}`,
  };
  records = withoutSurplus([...records, record]);
  noteChange(record);
  return record;
}

/** The record itself changes, so whoever holds it sees the job as it is. */
export function updateProcess(id: string, changes: Partial<TerminalJob>): TerminalJob | undefined {
  const record = getProcess(id);
  if (record) noteChange(Object.assign(record, changes));
  return record;
}

export function getProcess(id: string): TerminalJob | undefined {
  return records.find((record) => record.id === id);
}

/** Newest first. */
export function listProcesses(): TerminalJob[] {
  return records.toReversed();
}

export function processesFor(runId: string | undefined): TerminalJob[] {
  return runId ? listProcesses().filter((record) => record.runId === runId) : [];
}

const NEWEST = new Set(['', 'latest', 'last', 'current', 'it', 'this']);

/** The job that a person or the model means: by its id or process id, or the newest, first among those of the run. */
export function resolveProcess(reference: string, runId?: string): TerminalJob | undefined {
  const wanted = reference.trim().toLowerCase();
  if (!NEWEST.has(wanted)) {
    const pid = Number(wanted);
    return getProcess(wanted) ?? (pid > 0 ? listProcesses().find((record) => record.pid === pid) : undefined);
  }
  const [ofRun, all] = [processesFor(runId), listProcesses()];
  return ofRun.find(isLive) ?? ofRun[0] ?? all.find(isLive) ?? all[0];
}

/** One listener for each run; a later one takes its place. */
export function watchRunProcesses(runId: string, listener: Listener): Unsubscribe {
  runListeners.delete(runId);
  setKeepingLast(runListeners, runId, listener, MAX_LISTENERS);
  return () => {
    if (runListeners.get(runId) === listener) runListeners.delete(runId);
  };
}

/** Tells the job's run that its watch has something new. Nothing is saved. */
export function touchProcess(id: string): void {
  const record = getProcess(id);
  if (record) tellRun(record);
}

/** A run's newest jobs, for its card. */
export function terminalsView(runId: string): TerminalView[] {
  return processesFor(runId)
    .slice(0, MAX_ON_CARD)
    .map(({ id, label, status, visible }) => {
      const watched = orElse(() => liveWatch.current?.stateOf(id), null);
      return {
        id,
        label,
        status,
        visible,
        ...(watched && { watch: watched.phase }),
        ...(watched?.verdict && { verdict: watched.verdict }),
      };
    });
}

/**
 * Every later change goes to `saver`. The saved jobs are taken in while there are no others; of those that were live,
 * `reattach` says which still are.
 */
export function setProcessPersistence(
  saver: Saver,
  saved: readonly TerminalJob[],
  reattach: (record: TerminalJob) => boolean,
): void {
  save = saver;
  if (records.length > 0) return;
  records = withoutSurplus(saved).map((record) => takenUp(record, reattach));
  const numbers = records.map(({ id }) => Number(id.replace(/^t/, ''))).filter(Number.isFinite);
  lastNumber = Math.max(lastNumber, ...numbers);
}

function takenUp(record: TerminalJob, reattach: (record: TerminalJob) => boolean): TerminalJob {
  if (!isLive(record)) return record;
  if (orElse(() => reattach(record), false)) return { ...record, status: 'running', reattached: true };
  return { ...record, status: 'closed', endedAt: record.endedAt ?? record.startedAt };
}

/** @public Tests begin anew with it */
export function resetProcesses(): void {
  records = [];
  lastNumber = 0;
  save = undefined;
  runListeners.clear();
}
