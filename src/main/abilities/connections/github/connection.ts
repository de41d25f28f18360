// Connecting GitHub by its device sign-in, and how the connection stands.
import { platform } from '../../../../platform/current.ts';
import { asRecord, asString, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { GithubStatus } from '../../../../shared/connections/view.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { openableUrl, outsideAddress } from '../../../core/net/addresses.ts';
import type { Outcome } from '../status/ask-server.ts';
import {
  beginDeviceFlow,
  type DeviceFlow,
  GITHUB_SCOPES,
  GITHUB_SITE,
  isGithubAddress,
  onPoll,
  scopesSuffice,
} from './device-flow.ts';
import { githubFetch } from './github-fetch.ts';
import { githubConnection, keepGithubConnection } from './stored-connection.ts';

const log = logger('github');

const DEVICE_GRANT = 'urn:ietf:params:oauth:grant-type:device_code';
const FORM_TIMEOUT_MS = 15 * SECOND_MS;
const MIN_POLL_DELAY_MS = SECOND_MS;
const NO_REPOSITORY_ACCESS = said(
  'GitHub connected without repository access, so the tools could not use it. Press Connect again and allow it.',
);
const CLIENT_ID = /^[\w.-]{8,64}$/;

let flow: DeviceFlow = { phase: 'idle' };
let lastError: Sayable | null = null;
let serverClientId: string | null = null;
let pollTimer: Timer | undefined;

export function setGithubClientId(id: unknown): void {
  const given = asString(id);
  serverClientId = CLIENT_ID.test(given) ? given : null;
}

function githubClientId(): string | null {
  return process.env.DORVANE_GITHUB_CLIENT_ID?.trim() || serverClientId;
}

export function githubStatus(): GithubStatus {
  const connection = githubConnection();
  return {
    available: githubClientId() !== null,
    connected: connection !== null,
    login: connection?.login ?? null,
    pending:
      flow.phase === 'waiting' ? { userCode: flow.userCode, verificationUri: flow.verificationUri } : null,
    error: lastError,
  };
}

/** GitHub's JSON, or null when there is none. */
async function postForm(path: string, fields: Record<string, string>): Promise<UnknownRecord | null> {
  try {
    const response = await fetch(outsideAddress('githubSite') + path, {
      method: 'POST',
      headers: { accept: 'application/json', 'content-type': 'application/x-www-form-urlencoded' },
      body: new URLSearchParams(fields).toString(),
      signal: AbortSignal.timeout(FORM_TIMEOUT_MS),
    });
    const answer: unknown = await response.json();
    return isRecord(answer) ? answer : null;
  } catch {
    return null;
  }
}

function schedulePoll(clientId: string, onChange: (status: GithubStatus) => void): void {
  if (flow.phase !== 'waiting') return;
  const delay = Math.max(MIN_POLL_DELAY_MS, flow.nextPollAt - Date.now());
  pollTimer = setTimeout(() => void poll(clientId, onChange), delay).unref();
}

async function poll(clientId: string, onChange: (status: GithubStatus) => void): Promise<void> {
  const asked = flow;
  if (asked.phase !== 'waiting') return;
  const answer = await postForm('/login/oauth/access_token', {
    client_id: clientId,
    device_code: asked.deviceCode,
    grant_type: DEVICE_GRANT,
  });
  // Cancelled, or begun anew, while GitHub was thinking.
  if (flow !== asked) return;
  const next = onPoll(asked, answer, Date.now());
  if (next.phase === 'waiting') {
    flow = next;
    return schedulePoll(clientId, onChange);
  }
  const ended: DeviceFlow = { phase: 'idle' };
  flow = ended;
  if (next.phase === 'failed') lastError = next.message;
  if (next.phase === 'connected') {
    if (scopesSuffice(next.scopes)) {
      const login = await loginOf(next.token);
      // Signed out of Dorvane, or begun anew, while GitHub gave the name.
      if (flow !== ended) return;
      keepGithubConnection({
        token: next.token,
        scopes: next.scopes,
        login,
        connectedAt: new Date().toISOString(),
      });
    } else lastError = NO_REPOSITORY_ACCESS;
  }
  onChange(githubStatus());
}

async function loginOf(token: string): Promise<string | null> {
  const { ok, body } = await githubFetch({ method: 'GET', path: '/user' }, token);
  return (ok && asString(asRecord(body).login)) || null;
}

/** Answers at once. `onChange` is told how the flow ended. */
export async function connectGithub(onChange: (status: GithubStatus) => void): Promise<GithubStatus> {
  lastError = null;
  const clientId = githubClientId();
  if (!clientId) {
    lastError = said('GitHub is not set up for this copy of Dorvane yet.');
    return githubStatus();
  }
  cancelGithubConnect();
  const begun = flow;
  const scope = GITHUB_SCOPES.join(' ');
  const answer = await postForm('/login/device/code', { client_id: clientId, scope });
  if (flow !== begun) return githubStatus();

  const next = beginDeviceFlow(answer, Date.now());
  if (next.phase === 'failed') {
    lastError = next.message;
    return githubStatus();
  }
  flow = next;
  if (isGithubAddress(next.verificationUri)) {
    await platform()
      .shell.openExternal(openableUrl(next.verificationUri))
      .catch((error: unknown) => log.warn('could not open the browser:', error));
  }
  if (flow === next) schedulePoll(clientId, onChange);
  return githubStatus();
}

export function cancelGithubConnect(): void {
  clearTimeout(pollTimer);
  flow = { phase: 'idle' };
}

export function disconnectGithub(): Outcome {
  cancelGithubConnect();
  const wasConnected = githubConnection() !== null;
  keepGithubConnection(null);
  lastError = null;
  if (!wasConnected) return { ok: true, message: said('{label} was not connected.', { label: 'GitHub' }) };
  return {
    ok: true,
    message: said(
      'GitHub is disconnected and its token deleted from this computer. To end the grant at GitHub too, remove Dorvane at {address}.',
      { address: `${GITHUB_SITE}/settings/applications` },
    ),
  };
}
