// Lets outside assistants reach this computer: the keys and apps that may, the user's switches, and the jobs that wait.
import type { SyncAnswer } from '../../../../shared/account/sync.ts';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isFiniteNumber,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import {
  type AccessKey,
  type ClaudeAccessState,
  type ClaudeActivity,
  type ConnectedApp,
  type KeyResult,
  readAccessKeys,
  readActivity,
  readConnectedApps,
  readScopes,
} from '../../../../shared/team/claude-access.ts';
import { claudeTool, type JobAnswer } from '../../../../shared/team/claude-tools.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import {
  noteSyncActivity,
  registerSyncClient,
  syncSoon,
  unregisterSyncClient,
} from '../../../core/account/sync-poll.ts';
import { logger } from '../../../core/log/logger.ts';
import { apiOrigin, outsideAddress, usesLocalApi } from '../../../core/net/addresses.ts';
import { readAnswer } from '../../../core/net/answers.ts';
import { answerJob, type ClaudeJob } from './answer-job.ts';
import type { runTask, WaitingReport } from './run-task.ts';
import { sourcesFor } from './sources.ts';
import { accessSwitches, answering, tasksAllowed } from './switches.ts';

const log = logger('claude');

const CLIENT = 'claude';
const FIRST_REFRESH_MS = 8 * SECOND_MS;
const SYNC_AFTER_MS = SECOND_MS;
const MAX_ACTIVITY = 50;
const MAX_LABEL = 60;
const MAX_DAYS = 365;
const KEY_ID = /^[A-Za-z\d-]{8,64}$/;
const APP_ID = /^[a-f\d-]{36}$/;
/** The server has no assistants for this account. */
const NOT_ACTIVE = [401, 404, 503];

const UNREACHABLE = 'Dorvane could not reach its server.';
const NOT_LISTED = 'Dorvane could not list your access keys.';
const NOT_MADE = 'The key could not be made.';
const SIGN_IN_FIRST = 'Sign in first.';
const STILL_STARTING: JobAnswer = { ok: false, text: 'Dorvane is still starting.' };

interface Access {
  tokens: AccessKey[];
  apps: ConnectedApp[];
  activity: ClaudeActivity[];
  /** What the server last said of whether an assistant is connected. */
  active: boolean;
  answered: number;
  error: string | null;
}

const NOTHING: Access = { tokens: [], apps: [], activity: [], active: false, answered: 0, error: null };

let access: Access = { ...NOTHING };
let runHook: typeof runTask | undefined;
let polling = false;
let joined = false;
let starting: Timer | undefined;

function request(path: string, method = 'GET', body?: unknown): Promise<Response> {
  const options = {
    method,
    headers: { 'content-type': 'application/json' },
    ...(body !== undefined && { body: JSON.stringify(body) }),
  };
  return call(`/api/mcp/${path}`, options, ACCOUNT_REQUEST_TIMEOUT_MS);
}

const isAnswering = () =>
  answering(accessSwitches.current, { tokens: access.tokens.length, apps: access.apps.length });
const hasGrants = () => access.tokens.length + access.apps.length > 0;
const isOff = () => accessSwitches.current.enabled === false;

export function isOpenToAssistants(): boolean {
  return isAnswering() && hasGrants();
}

async function listOf(path: string, name: string): Promise<unknown[]> {
  const response = await request(path);
  return response.ok ? asList((await readAnswer(response))[name]) : [];
}

async function refreshTokens(): Promise<void> {
  if (!credentials()) {
    access = { ...access, tokens: [], apps: [] };
    return;
  }
  try {
    const response = await request('tokens');
    const answer = await readAnswer(response);
    if (!response.ok) {
      access = { ...access, error: asString(answer.message) || NOT_LISTED };
      return;
    }
    const tokens = readAccessKeys(answer.tokens);
    const apps = readConnectedApps(await listOf('apps', 'apps'));
    const activity = readActivity(await listOf('activity', 'activity')).slice(0, MAX_ACTIVITY);
    access = { ...access, tokens, apps, activity, active: tokens.length + apps.length > 0, error: null };
  } catch {
    access = { ...access, error: UNREACHABLE };
  }
}

const tokenList = cachedCall(refreshTokens, MINUTE_MS, { scope: () => credentials()?.token ?? '' });

function stateNow(): ClaudeAccessState {
  const { tokens, apps, activity, answered, error } = access;
  const { toolsOff } = accessSwitches.current;
  return {
    signedIn: credentials() !== null,
    enabled: isAnswering(),
    allowTasks: tasksAllowed(accessSwitches.current),
    tokens,
    apps,
    toolsOff,
    activity,
    serverUrl: `${apiOrigin()}/mcp`,
    connectorsPage: usesLocalApi() ? null : outsideAddress('claudeConnectors'),
    answered,
    error,
  };
}

function joinSync(): void {
  if (!joined) {
    joined = true;
    const watching = () => isAnswering() && credentials() !== null && (access.active || hasGrants());
    registerSyncClient({ name: CLIENT, onSync: claudeSync, watching });
  }
  if (!isOff()) syncSoon(SYNC_AFTER_MS);
}

async function claudeSync(answer: SyncAnswer | null): Promise<void> {
  if (isOff() || !credentials()) return;
  if (answer) access.active = answer.claude.active;
  const mayWait = answer ? answer.claude.pending > 0 : access.active || hasGrants();
  if (mayWait && isAnswering()) await pollOnce();
}

async function pollOnce(): Promise<void> {
  if (polling || !isAnswering() || !credentials()) return;
  polling = true;
  try {
    const response = await request('jobs');
    if (NOT_ACTIVE.includes(response.status)) access.active = false;
    if (!response.ok) return;
    const { active, jobs } = await readAnswer(response);
    access.active = active !== false;
    for (const job of asList(jobs).map(asRecord)) {
      noteSyncActivity();
      const { id, kind, args } = job;
      const answered = carryOut({ id: asString(id), kind: asString(kind), args: asRecord(args) });
      // A run can take minutes, and the others do not wait for it.
      if (kind !== 'agent_task') await answered;
    }
  } catch (error) {
    log.info('the jobs of outside assistants could not be read:', errorMessage(error));
  } finally {
    polling = false;
  }
}

/** Never rejects. */
async function carryOut(job: ClaudeJob): Promise<void> {
  const path = `jobs/${encodeURIComponent(job.id)}`;
  const report = (waiting: WaitingReport) =>
    void request(`${path}/progress`, 'POST', waiting).catch(() => {});
  const answer = await answerJob(
    job,
    sourcesFor((task) => runHook?.(task, report) ?? STILL_STARTING),
  );
  try {
    await request(path, 'POST', answer);
    access.answered++;
  } catch (error) {
    log.warn('could not send an answer back:', errorMessage(error));
  }
}

/** Takes the hook that starts the tasks. */
export function startClaudeAccess(hooks: { runTask: typeof runTask }): void {
  runHook = hooks.runTask;
  if (isOff()) return;
  starting = setTimeout(() => void refreshTokens().then(joinSync), FIRST_REFRESH_MS).unref();
}

export function stopClaudeAccess(): void {
  clearTimeout(starting);
  unregisterSyncClient(CLIENT);
  joined = false;
  runHook = undefined;
  access = { ...NOTHING };
  tokenList.invalidate();
}

export async function accessState(): Promise<ClaudeAccessState> {
  await tokenList.get();
  joinSync();
  return stateNow();
}

/** The key is in the answer alone. */
export async function createToken(wanted: unknown): Promise<KeyResult> {
  const refused = (message: string): KeyResult => ({ ok: false, message, state: stateNow() });
  const { label, scopes, days } = asRecord(wanted);
  const wholeDays = isFiniteNumber(days) ? Math.min(MAX_DAYS, Math.floor(days)) : 0;
  const asked = {
    label: cutText(asTrimmed(label), MAX_LABEL) || 'Claude',
    scopes: readScopes(scopes),
    ...(wholeDays > 0 && { days: wholeDays }),
  };
  // What opens the user's records is made only when it was asked for.
  if (typeof scopes !== 'string' && !Array.isArray(scopes)) return refused(NOT_MADE);
  if (!credentials()) return refused(SIGN_IN_FIRST);
  let token: string;
  try {
    const response = await request('tokens', 'POST', asked);
    const answer = await readAnswer(response);
    token = asString(answer.token);
    if (!response.ok || !token) return refused(asString(answer.message) || NOT_MADE);
  } catch {
    return refused(UNREACHABLE);
  }
  accessSwitches.note((switches) => ({ ...switches, enabled: true }));
  await refreshTokens();
  joinSync();
  return { ok: true, token, state: stateNow() };
}

async function revoke(path: string): Promise<{ ok: boolean; state: ClaudeAccessState }> {
  try {
    const { ok } = await request(path, 'DELETE');
    await refreshTokens();
    joinSync();
    return { ok, state: stateNow() };
  } catch {
    return { ok: false, state: stateNow() };
  }
}

const notRevoked = () => ({ ok: false, state: stateNow() });

export function revokeToken(id: unknown) {
  return KEY_ID.test(asString(id)) ? revoke(`tokens/${asString(id)}`) : notRevoked();
}

export function revokeApp(id: unknown) {
  return APP_ID.test(asString(id)) ? revoke(`apps/${asString(id)}`) : notRevoked();
}

export function setAccess(patch: unknown): ClaudeAccessState {
  const { enabled, allowTasks, tool, on } = isRecord(patch) ? patch : {};
  const name = typeof on === 'boolean' ? claudeTool(tool)?.name : undefined;
  accessSwitches.change((switches) => {
    const others = switches.toolsOff.filter((off) => off !== name);
    return {
      enabled: typeof enabled === 'boolean' ? enabled : switches.enabled,
      allowTasks: typeof allowTasks === 'boolean' ? allowTasks : switches.allowTasks,
      toolsOff: name && !on ? [...others, name] : others,
    };
  });
  joinSync();
  return stateNow();
}
