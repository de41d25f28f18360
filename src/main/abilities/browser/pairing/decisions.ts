// Whether a request to connect is granted, and what to tell a user whose helper does not get in.
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import type { PairingAdvice, PairingAttempt } from '../../../../shared/browser/helper-status.ts';
import type { ConnectRefusal } from '../../../../shared/browser/protocol.ts';
import { isOurExtension } from './extension-ids.ts';

/** After this long without a word from the browser, something is keeping it from us. */
const SILENCE_MS = 20_000;
/** An attempt just before Connect was pressed belongs to that press. */
const ATTEMPT_SLACK_MS = 1000;
/** The first no may have been a slip. After the second, any program could go on asking until the user gives in. */
const MOST_DECLINED = 2;

export interface ConnectRequest {
  origin: string;
  allowed: readonly string[];
  accountId: string | null | undefined;
  now: number;
  armedUntil: number;
  /** Any program can say that it is the helper while the user is about to connect theirs. */
  isOwnBrowser: boolean;
  askInFlight: boolean;
  canAsk: boolean;
  timesDeclined: number;
}

export type ConnectDecision = { kind: 'approve-now' | 'ask' } | { kind: 'deny'; reason: ConnectRefusal };

export function decideConnect(request: ConnectRequest): ConnectDecision {
  if (!isOurExtension(request.origin, request.allowed)) return { kind: 'deny', reason: 'unknown-extension' };
  if (!request.accountId) return { kind: 'deny', reason: 'signed-out' };
  if (request.now < request.armedUntil && request.isOwnBrowser) return { kind: 'approve-now' };
  if (!request.canAsk) return { kind: 'deny', reason: 'unasked' };
  if (request.timesDeclined >= MOST_DECLINED) return { kind: 'deny', reason: 'declined' };
  return request.askInFlight ? { kind: 'deny', reason: 'busy' } : { kind: 'ask' };
}

export interface PairingFacts {
  now: number;
  connected: boolean;
  armedAt: number;
  browser: BrowserId;
  attempt: PairingAttempt | null;
}

function adviceAfter({ outcome, detail }: PairingAttempt): PairingAdvice | null {
  if (outcome === 'unknown-extension' || outcome === 'signed-out' || outcome === 'declined') return outcome;
  if (outcome === 'session-rejected') return detail === 'signed-out' ? 'signed-out' : 'session-ended';
  return outcome === 'token-rejected' ? 'wrong-code' : null;
}

export function adviseOnPairing({
  now,
  connected,
  armedAt,
  browser,
  attempt,
}: PairingFacts): PairingAdvice | null {
  if (connected) return null;
  if (attempt && attempt.at >= armedAt - ATTEMPT_SLACK_MS) return adviceAfter(attempt);
  if (armedAt === 0 || now - armedAt < SILENCE_MS) return null;
  return browser === 'brave' ? 'brave-blocked' : 'nothing-arrived';
}
