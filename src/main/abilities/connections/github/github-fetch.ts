// The one door to GitHub's REST API, with the user's own token. Nothing is thrown.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { isLostAnswer, MAYBE_DONE, mayHaveArrived } from '../../../core/net/network-reason.ts';
import { githubConnection, keepGithubConnection } from './stored-connection.ts';

const CALL_TIMEOUT_MS = 30 * SECOND_MS;
const MAX_MESSAGE_LENGTH = 300;

export interface GithubRequest {
  method: string;
  /** Begins with a slash, and holds the query. */
  path: string;
  body?: UnknownRecord;
}

export interface GithubAnswer {
  ok: boolean;
  /** 0 when no answer came. */
  status: number;
  body: unknown;
  notConnected: boolean;
  message?: string;
}

function messageOf(body: unknown): string | undefined {
  return asString(asRecord(body).message).slice(0, MAX_MESSAGE_LENGTH) || undefined;
}

function failed(message: string): GithubAnswer {
  return { ok: false, status: 0, body: null, notConnected: false, message };
}

/** `token` stands in for the stored one while that is still being made. */
export async function githubFetch(
  { method, path, body }: GithubRequest,
  token?: string,
  signal?: AbortSignal,
): Promise<GithubAnswer> {
  const stored = token ? undefined : githubConnection()?.token;
  const used = token ?? stored;
  if (!used) return { ok: false, status: 0, body: null, notConnected: true };
  const isWrite = method !== 'GET';
  try {
    // Anything but a slash could change the host that the token is sent to.
    if (!path.startsWith('/')) throw new Error('A path of the GitHub API begins with a slash.');
    const response = await fetch(outsideAddress('githubApi') + path, {
      method,
      headers: {
        accept: 'application/vnd.github+json',
        authorization: `Bearer ${used}`,
        'x-github-api-version': '2022-11-28',
        'user-agent': 'Dorvane',
        ...(body && { 'content-type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
      signal: eitherSignal(AbortSignal.timeout(CALL_TIMEOUT_MS), signal),
    });
    const answer: unknown = await response.json().catch(() => null);
    const { ok, status } = response;
    if (status === 401 && stored) {
      // The user may have connected again while this call was under way.
      if (githubConnection()?.token === stored) keepGithubConnection(null);
      return { ok: false, status, body: answer, notConnected: true };
    }
    const message = messageOf(answer);
    if (!isWrite || !isLostAnswer(status)) return { ok, status, body: answer, notConnected: false, message };
    return { ...failed(`GitHub answered ${status}. ${MAYBE_DONE}`), status, body: answer };
  } catch (error) {
    const problem = errorMessage(error);
    return failed(isWrite && mayHaveArrived(error) ? `${problem}. ${MAYBE_DONE}` : problem);
  }
}
