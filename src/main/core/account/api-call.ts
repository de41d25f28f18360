// The one door to the product API for whatever needs the signed-in user, and the consent gates before it.
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { apiOrigin } from '../net/addresses.ts';
import { readAnswer } from '../net/answers.ts';
import { account, credentials, hasAgreed } from './credentials.ts';

export const ACCOUNT_REQUEST_TIMEOUT_MS = 15_000;

export function authHeader(): Record<string, string> {
  const token = credentials()?.token;
  return token ? { authorization: `Bearer ${token}` } : {};
}

/**
 * The response, whatever its status; rejects only when none comes. Without `timeoutMs` there is no time limit.
 * `path` must begin with a slash: anything else could change the host that the token is sent to.
 */
export async function call(path: string, options: RequestInit = {}, timeoutMs?: number): Promise<Response> {
  if (!path.startsWith('/')) throw new Error('A product API path begins with a slash.');
  const headers = new Headers(options.headers);
  for (const [name, value] of Object.entries(authHeader())) headers.set(name, value);
  const signal = timeoutMs ? AbortSignal.timeout(timeoutMs) : options.signal;
  return fetch(apiOrigin() + path, { ...options, headers, signal });
}

/** The sentence that the server gave for a refusal, else `fallback`. */
export async function failure(response: Response, fallback: string): Promise<string> {
  return asString((await readAnswer(response)).message) || fallback;
}

/** The sentence for a call that got no answer. */
export function unreachable(error: unknown): string {
  const { name } = asRecord(error);
  return name === 'TimeoutError' || name === 'AbortError'
    ? "Dorvane's server took too long to answer. Check your connection and try again."
    : 'Dorvane could not reach its server. Check your connection and try again.';
}

/** What the user allows to be uploaded at this moment. */
export function collectingNow(): { events: boolean; audio: boolean } {
  const events = hasAgreed();
  return { events, audio: events && account()?.datasetConsent === true };
}
