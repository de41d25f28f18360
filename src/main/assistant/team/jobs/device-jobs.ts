// Tasks that reach this computer through the server: the user's own from their phone or the web, and, if the user
// allows it, those that colleagues give to an agent of the workspace.
import type { AgentDesk } from '../../../../shared/agent/run.ts';
import { securityLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  asStrings,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { limitsOf } from '../../../agent/runs/named-agent.ts';
import type { SpokenRequest } from '../../../agent/runs/request.ts';
import type { SpokenAnswer } from '../../../agent/runs/routing/spoken-task.ts';
import { madeNames } from '../../../agent/store/made-files.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { jsonRequest, readAnswer } from '../../../core/net/answers.ts';
import { getSettings } from '../../../core/store/settings.ts';

const log = logger('jobs');

const FIRST_POLL_MS = 15 * SECOND_MS;
const POLL_MS = 20 * SECOND_MS;
const PROGRESS_EVERY_MS = 8 * SECOND_MS;
const NOT_ALLOWED = "This computer does not allow its workspace's agents to run on it.";
const SENDERS: Record<string, string> = { phone: 'your phone', telegram: 'Telegram' };

export interface JobHooks {
  /** Routes the task like a spoken request. Gives nothing when it did not become a run. */
  run(task: string, request: SpokenRequest): Promise<SpokenAnswer | null | undefined>;
  desk(): AgentDesk;
  cancel(runId: string): void;
  message?(runId: string, text: string): boolean;
}

interface DeviceJob {
  id: string;
  task: string;
  via: string;
  fromSomeoneElse: boolean;
  scopes: unknown;
}

interface RunningJob {
  /** Known from the run's start. */
  runId?: string;
  /** What came before it. */
  atStart: ((runId: string) => void)[];
}

let hooks: JobHooks | undefined;
let polling = false;
let consent = false;
let timers: Timer[] = [];
const running = new Map<string, RunningJob>();

const allowsColleagues = () => getSettings().allowWorkspaceAgents === true;

async function post(path: string, body: object = {}): Promise<UnknownRecord | null> {
  const response = await call(path, jsonRequest(body), ACCOUNT_REQUEST_TIMEOUT_MS).catch(() => null);
  return response?.ok ? readAnswer(response) : null;
}

const update = (id: string, status: 'running' | 'done' | 'failed', more: object) =>
  post('/api/jobs/update', { id, status, ...more });

/** Tells the server whether colleagues' jobs may come here. */
async function syncConsent(): Promise<void> {
  if (credentials()) await post('/api/devices/consent', { allowOrg: allowsColleagues() });
}

function readJob(value: unknown): DeviceJob {
  const { id, task, via, fromSomeoneElse, scopes } = asRecord(value);
  return {
    id: asString(id),
    task: asString(task),
    via: asString(via),
    // Anything but a plain no is somebody else's.
    fromSomeoneElse: fromSomeoneElse !== false && fromSomeoneElse !== undefined,
    scopes,
  };
}

export async function poll(): Promise<void> {
  if (polling || !credentials() || !hooks) return;
  polling = true;
  try {
    const claimed = await post('/api/jobs/claim');
    if (!claimed) return;
    for (const job of asList(claimed.jobs).map(readJob)) if (job.id) void runJob(job, hooks);
    for (const id of asStrings(claimed.stop)) withRun(id, (runId) => hooks?.cancel(runId));
    for (const message of asList(claimed.messages).map(asRecord)) passOn(message);
  } finally {
    polling = false;
  }
}

/** Now, or as soon as the job has its run. */
function withRun(jobId: string, act: (runId: string) => void): void {
  const job = running.get(jobId);
  if (job?.runId) act(job.runId);
  else job?.atStart.push(act);
}

function passOn({ jobId, via, text }: UnknownRecord): void {
  const sender = SENDERS[asString(via)] ?? 'the web';
  const message = `(Sent from ${sender}) ${asString(text)}`;
  if (asString(text)) withRun(asString(jobId), (runId) => void hooks?.message?.(runId, message));
}

/** A colleague's words grant nothing, and cannot choose how much is asked. */
async function requestFor({ fromSomeoneElse, scopes }: DeviceJob): Promise<SpokenRequest> {
  return {
    trigger: 'job',
    ...(fromSomeoneElse && { approval: securityLevel(getSettings()), wordsGrantNothing: true }),
    ...(scopes ? { scopes: await limitsOf(scopes) } : {}),
  };
}

function followProgress(jobId: string, job: RunningJob, desk: JobHooks['desk']): Timer {
  let sent = '';
  return setInterval(() => {
    const status = fillPlaceholders(desk().runs.find(({ id }) => id === job.runId)?.status ?? '');
    if (!status || status === sent) return;
    sent = status;
    void update(jobId, 'running', { progress: status });
  }, PROGRESS_EVERY_MS).unref();
}

async function runJob(device: DeviceJob, { run, desk }: JobHooks): Promise<void> {
  const { id, task, via, fromSomeoneElse } = device;
  if (running.has(id)) return;
  if (fromSomeoneElse && !allowsColleagues()) return void update(id, 'failed', { result: NOT_ALLOWED });
  log.info(`running job ${id} (from ${via}${fromSomeoneElse ? ', someone in the workspace' : ''})`);
  const job: RunningJob = { atStart: [] };
  running.set(id, job);
  const progress = followProgress(id, job, desk);
  try {
    const outcome = await run(task, {
      ...(await requestFor(device)),
      onStarted(runId) {
        job.runId = runId;
        for (const act of job.atStart.splice(0)) act(runId);
      },
    });
    const runId = outcome?.runId ?? job.runId;
    await update(id, outcome?.ok ? 'done' : 'failed', {
      result: outcome?.answer || 'The task did not finish.',
      files: runId ? madeNames(runId) : [],
    });
  } catch (error) {
    await update(id, 'failed', { result: `It stopped: ${cutText(errorMessage(error), 200)}` });
  } finally {
    clearInterval(progress);
    running.delete(id);
  }
}

/** Nothing can reach a server that runs on the user's own computer. */
export function startDeviceJobs(given: JobHooks): void {
  if (usesLocalApi()) return;
  hooks = given;
  consent = allowsColleagues();
  const tick = () => {
    if (consent !== allowsColleagues()) {
      consent = allowsColleagues();
      void syncConsent();
    }
    void poll();
  };
  timers = [
    setTimeout(() => void syncConsent().then(poll), FIRST_POLL_MS).unref(),
    setInterval(tick, POLL_MS).unref(),
  ];
}

export function stopDeviceJobs(): void {
  for (const timer of timers) clearTimeout(timer);
  timers = [];
  hooks = undefined;
  running.clear();
}
