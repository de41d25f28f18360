// GitHub's device sign-in (RFC 8628) as pure steps: the user enters a code on GitHub while Dorvane asks for the token.
import { asNumber, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';

export const GITHUB_SITE = 'https://github.com';
export const GITHUB_SCOPES: readonly string[] = ['repo'];

const DEVICE_PAGE = `${GITHUB_SITE}/login/device`;
const SLOW_DOWN_MS = 5 * SECOND_MS;
const MAX_NETWORK_FAILURES = 5;
const MIN_INTERVAL_S = 5;
const MIN_LIFE_S = 60;
const USUAL_LIFE_S = 900;

const EXPIRED = said('The GitHub code expired before it was entered. Press Connect again.');

export interface WaitingFlow {
  phase: 'waiting';
  deviceCode: string;
  /** Shown to the user. */
  userCode: string;
  verificationUri: string;
  intervalMs: number;
  expiresAt: number;
  nextPollAt: number;
  /** In a row. */
  networkFailures: number;
}

export interface FailedFlow {
  phase: 'failed';
  message: Said;
}

export type DeviceFlow =
  | { phase: 'idle' }
  | WaitingFlow
  | { phase: 'connected'; token: string; scopes: string[] }
  | FailedFlow;

/** GitHub's JSON, or null when it could not be fetched or read. */
type Answer = UnknownRecord | null;

function failed(message: Said): FailedFlow {
  return { phase: 'failed', message };
}

export function isGithubAddress(url: string): boolean {
  return URL.parse(url)?.origin === GITHUB_SITE;
}

function misconfigured(error: unknown, description: unknown): FailedFlow {
  if (error === 'device_flow_disabled')
    return failed(
      said(
        "GitHub sign-in is switched off for this app. Its owner has to enable the device flow in the app's settings on GitHub.",
      ),
    );
  const [code, reason] = [asString(error), asString(description)];
  if (reason) return failed(said('GitHub refused to start the connection: {reason}', { reason }));
  return failed(
    code
      ? said('GitHub refused to start the connection ({code})', { code })
      : said('GitHub refused to start the connection.'),
  );
}

export function beginDeviceFlow(answer: Answer, now: number): WaitingFlow | FailedFlow {
  if (!answer) return failed(said('GitHub could not be reached.'));
  const deviceCode = asString(answer.device_code);
  const userCode = asString(answer.user_code);
  if (answer.error || !deviceCode || !userCode) return misconfigured(answer.error, answer.error_description);
  const intervalMs = Math.max(MIN_INTERVAL_S, asNumber(answer.interval)) * SECOND_MS;
  const page = asString(answer.verification_uri);
  return {
    phase: 'waiting',
    deviceCode,
    userCode,
    verificationUri: isGithubAddress(page) ? page : DEVICE_PAGE,
    intervalMs,
    expiresAt: now + Math.max(MIN_LIFE_S, asNumber(answer.expires_in, USUAL_LIFE_S)) * SECOND_MS,
    nextPollAt: now + intervalMs,
    networkFailures: 0,
  };
}

export function onPoll(flow: DeviceFlow, answer: Answer, now: number): DeviceFlow {
  if (flow.phase !== 'waiting') return flow;
  if (now >= flow.expiresAt) return failed(EXPIRED);
  if (!answer) {
    const networkFailures = flow.networkFailures + 1;
    return networkFailures < MAX_NETWORK_FAILURES
      ? { ...flow, networkFailures, nextPollAt: now + 2 * flow.intervalMs }
      : failed(said('GitHub stopped answering. Check the connection and press Connect again.'));
  }

  const token = asString(answer.access_token);
  if (token) {
    const scopes = asString(answer.scope)
      .split(/[,\s]+/)
      .filter(Boolean);
    return { phase: 'connected', token, scopes };
  }
  const waitAgain = (intervalMs: number) => ({
    ...flow,
    intervalMs,
    networkFailures: 0,
    nextPollAt: now + intervalMs,
  });
  switch (answer.error) {
    case 'authorization_pending':
      return waitAgain(flow.intervalMs);
    case 'slow_down': {
      const asked = asNumber(answer.interval) * SECOND_MS;
      return waitAgain(asked ? Math.max(asked, flow.intervalMs) : flow.intervalMs + SLOW_DOWN_MS);
    }
    case 'expired_token':
      return failed(EXPIRED);
    case 'access_denied':
      return failed(said('GitHub access was declined, so nothing was connected.'));
    default:
      return misconfigured(answer.error, answer.error_description);
  }
}

export function scopesSuffice(scopes: readonly string[]): boolean {
  return GITHUB_SCOPES.every((scope) => scopes.includes(scope));
}
