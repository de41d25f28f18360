// Plain requests to public services, each with a limit on its time and its size. A failure is a value, with a reason
// for the model. An answer's status is for the caller to judge.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { publicSite } from '../../../core/net/addresses.ts';
import { pacer } from '../../../core/process/pacer.ts';

const MEGABYTE = 1_000_000;
const MAX_BYTES = 4 * MEGABYTE;
const MIN_TIMEOUT_MS = 500;

const BROWSER_AGENT =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Safari/537.36';

export interface FetchOptions {
  signal: AbortSignal;
  timeoutMs: number;
  /** "manual" gives the redirect itself. */
  redirect?: 'follow' | 'manual';
  /** Some sites answer only what looks like a browser. */
  agent?: 'browser' | 'polite';
  headers?: Record<string, string>;
  maxBytes?: number;
}

/** `status` is there when an answer came. */
export type FetchFailure = { ok: false; why: string; status?: number };
export type TextAnswer = { ok: true; status: number; body: string } | FetchFailure;
export type JsonAnswer = { ok: true; status: number; json: unknown } | FetchFailure;

/** Names the program, and its site where it has one. */
function politeAgent(): string {
  const site = publicSite();
  return `Dorvane/0.9 (desktop research assistant${site && `; +${site}`})`;
}

function whyFailed(error: unknown, caller: AbortSignal, clock: AbortSignal, timeoutMs: number): string {
  if (caller.aborted) return 'cancelled';
  if (clock.aborted) return `no answer within ${Math.round(timeoutMs / SECOND_MS)}s`;
  const { code } = asRecord(error instanceof Error ? error.cause : undefined);
  return `network error (${asString(code) || errorMessage(error)})`;
}

/** Hands the body on as it comes, so that a long one is never held whole, nor holds up the program. */
export async function fetchPieces(
  address: string,
  options: FetchOptions,
  take: (text: string) => void,
): Promise<{ ok: true; status: number } | FetchFailure> {
  const { signal, timeoutMs, redirect = 'follow', agent, headers, maxBytes = MAX_BYTES } = options;
  if (signal.aborted) return { ok: false, why: 'cancelled' };
  const clock = AbortSignal.timeout(Math.max(MIN_TIMEOUT_MS, timeoutMs));
  const userAgent = agent === 'browser' ? BROWSER_AGENT : politeAgent();
  try {
    const response = await fetch(address, {
      redirect,
      headers: { 'user-agent': userAgent, 'accept-language': 'en-US,en;q=0.9', ...headers },
      signal: AbortSignal.any([signal, clock]),
    });
    const decoder = new TextDecoder();
    const giveWay = pacer();
    let bytes = 0;
    for await (const piece of response.body ?? []) {
      bytes += piece.byteLength;
      if (bytes > maxBytes)
        return { ok: false, why: `the answer was larger than ${Math.round(maxBytes / MEGABYTE)} MB` };
      take(decoder.decode(piece, { stream: true }));
      await giveWay();
    }
    take(decoder.decode());
    return { ok: true, status: response.status };
  } catch (error) {
    return { ok: false, why: whyFailed(error, signal, clock, timeoutMs) };
  }
}

export async function fetchText(address: string, options: FetchOptions): Promise<TextAnswer> {
  const pieces: string[] = [];
  const answer = await fetchPieces(address, options, (text) => void pieces.push(text));
  return answer.ok ? { ...answer, body: pieces.join('') } : answer;
}

/** Why an answer is no use as JSON, whatever it was to hold. */
export function serviceFault(status: number, isJson: boolean): FetchFailure | null {
  const why = `the service answered ${status}`;
  if (status >= 500) return { ok: false, why, status };
  return isJson ? null : { ok: false, why: `${why} with something that is not JSON`, status };
}

/** `json` is undefined for an empty body. */
export async function fetchJson(address: string, options: FetchOptions): Promise<JsonAnswer> {
  const answer = await fetchText(address, options);
  if (!answer.ok) return answer;
  const { status, body } = answer;
  const json = parseJson(body);
  return serviceFault(status, json !== undefined || !body.trim()) ?? { ok: true, status, json };
}
