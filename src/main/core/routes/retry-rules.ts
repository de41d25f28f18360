// When a speech or text call is worth another attempt, and how long to wait for it.
import { abortError } from '../../../shared/basics/errors.ts';
import { SaidError } from '../../../shared/basics/failures.ts';
import { backOff, SECOND_MS, sleep } from '../../../shared/basics/time.ts';
import { said } from '../../../shared/language/said.ts';

const BACK_OFF = { firstMs: 400, longestMs: 4000 };
const EXCERPT_CHARS = 300;

const RETRYABLE_STATUS: ReadonlySet<number> = new Set([
  408, 409, 425, 429, 500, 502, 503, 504, 520, 521, 522, 523, 524, 529,
]);

export type Refusal =
  | { kind: 'failed'; status: number; retryAfterMs: number | null }
  | { kind: 'next model' | 'next route' };

/** The route has no key, or refused it. Never retried, and its message is meant for the user. */
export class GroqAuthError extends SaidError {
  override readonly name = 'GroqAuthError';
}

export function refusedCredentials(status: number): GroqAuthError {
  return new GroqAuthError(
    said(
      "Dorvane's server refused this ({status}). Close and reopen Dorvane, and sign in again if it asks.",
      { status },
    ),
  );
}

/** For a call whose user has to hear of it. */
export function throwRefusal(status: number): never {
  throw refusedCredentials(status);
}

/** The wait after attempt number `attempt`, counted from 1, give or take a quarter. */
export function retryBackOffMs(attempt: number, limits = BACK_OFF, random = Math.random()): number {
  return Math.round(backOff(attempt - 1, limits.firstMs, limits.longestMs) * (0.75 + random / 2));
}

/** Reads seconds or an HTTP date. Null when the header is absent or neither. */
export function parseRetryAfter(header: string | null | undefined, now = Date.now()): number | null {
  if (!header?.trim()) return null;
  const seconds = Number(header);
  const ms = Number.isFinite(seconds) ? seconds * SECOND_MS : Date.parse(header) - now;
  return Number.isNaN(ms) ? null : Math.max(0, ms);
}

export function retryAfterMs(response: Response): number | null {
  return parseRetryAfter(response.headers.get('retry-after'));
}

export function isKeyRefusal(status: number): boolean {
  return status === 401 || status === 403;
}

/** What an answer that is not OK means for the walk over the models. A refused key serves none of its route. */
export function refusalOutcome(response: Response): Refusal {
  const { status } = response;
  if (isKeyRefusal(status)) return { kind: 'next route' };
  if (!RETRYABLE_STATUS.has(status)) return { kind: 'next model' };
  return { kind: 'failed', status, retryAfterMs: retryAfterMs(response) };
}

/** The start of a failed answer's body, for its error message. */
export async function bodyExcerpt(response: Response): Promise<string> {
  return (await response.text().catch(() => '')).slice(0, EXCERPT_CHARS);
}

/** Fails with an abort error when cancelled, whatever reason the signal carries. */
export async function waitToRetry(ms: number, signal?: AbortSignal): Promise<void> {
  await sleep(ms, signal).catch(() => Promise.reject(abortError()));
}
