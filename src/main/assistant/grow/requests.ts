// The progress calls to the product API. None is made while signed out, and none throws.
import { parseJson } from '../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { call } from '../../core/account/api-call.ts';
import { credentials } from '../../core/account/credentials.ts';
import { jsonRequest } from '../../core/net/answers.ts';

const REQUEST_TIMEOUT_MS = 8 * SECOND_MS;

/** What the local product API answers for the things that need other people or a mail server. */
export const HOSTED_ONLY = 501;

export interface GrowAnswer {
  ok: boolean;
  /** 0 when no answer came. */
  status: number;
  /** Undefined when it is not JSON. */
  body?: unknown;
}

export function isSignedIn(): boolean {
  return Boolean(credentials()?.token);
}

/** A POST when there is a body. */
export async function askServer(path: string, body?: object): Promise<GrowAnswer> {
  const unanswered = { ok: false, status: 0 };
  const token = credentials()?.token;
  if (!token) return unanswered;
  try {
    const response = await call(path, body && jsonRequest(body), REQUEST_TIMEOUT_MS);
    const text = await response.text();
    // The answer for one user is not the next one's.
    if (credentials()?.token !== token) return unanswered;
    return { ok: response.ok, status: response.status, body: parseJson(text) };
  } catch {
    return unanswered;
  }
}
