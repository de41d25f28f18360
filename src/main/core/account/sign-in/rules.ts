// The decisions of the browser sign-in, free of effects.
import type { SignInOutcome } from '../../../../shared/account/account.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';

const SIGN_IN_WINDOW_MS = 10 * MINUTE_MS;
/** A start page opened now must leave the user at least a minute to finish. */
const REUSE_LIMIT_MS = SIGN_IN_WINDOW_MS - MINUTE_MS;

export interface PendingSignIn {
  verifier: string;
  challenge: string;
  startedAt: number;
}

type Started = Pick<PendingSignIn, 'startedAt'> | null;
export type PollVerdict = 'signed-in' | 'pending' | 'unsupported' | 'refused' | 'retry';

export function canReuseSignIn(pending: Started, now: number): boolean {
  return pending !== null && now >= pending.startedAt && now - pending.startedAt < REUSE_LIMIT_MS;
}

export function signInExpired(pending: Started, now: number): boolean {
  return pending === null || now - pending.startedAt >= SIGN_IN_WINDOW_MS;
}

export function readPollAnswer(status: number, body: unknown): PollVerdict {
  const answer = asRecord(body);
  if (status === 200 && asString(answer.token)) return 'signed-in';
  if (status === 202 || answer.pending === true) return 'pending';
  if ([401, 404, 405].includes(status)) return 'unsupported';
  return status === 400 || status === 403 ? 'refused' : 'retry';
}

/** The poll and the callback race. Losing to the other road is no failure. */
export function handOffOutcome(result: SignInOutcome, signedInAs: string | undefined): SignInOutcome {
  if (result.ok || signedInAs === undefined) return result;
  return { ok: true, message: `Already signed in as ${signedInAs}.` };
}

/** The code of a dorvane://auth?code=... callback, or null. */
export function readAuthUrl(text: string): string | null {
  const url = URL.parse(text);
  if (url?.protocol !== 'dorvane:') return null;
  const target = url.host || url.pathname.replace(/^\/+/, '');
  return (target === 'auth' && url.searchParams.get('code')) || null;
}
