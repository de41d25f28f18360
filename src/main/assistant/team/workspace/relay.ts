// Passes a page's request on to the server with the user's sign-in, to the routes of a fixed list and no others.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import type { RelayResult } from '../../../../shared/team/workspace.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call } from '../../../core/account/api-call.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { jsonRequest } from '../../../core/net/answers.ts';

type Routes = Readonly<Record<string, readonly ('GET' | 'POST')[]>>;

interface Sentences {
  notInList: string;
  failed: string;
  unreachable: string;
}

export function relayTo(routes: Routes, { notInList, failed, unreachable }: Sentences) {
  /** Never rejects. */
  return async (path: unknown, method: unknown, body?: unknown): Promise<RelayResult> => {
    const known = typeof path === 'string' && Object.hasOwn(routes, path) && routes[path];
    if (!known || !known.some((allowed) => allowed === method))
      return { ok: false, status: 400, message: notInList };
    if (!credentials()) return { ok: false, status: 401, message: 'Sign in first.' };
    try {
      const options = method === 'POST' ? jsonRequest(body ?? {}) : {};
      const response = await call(path, options, ACCOUNT_REQUEST_TIMEOUT_MS);
      const { ok, status } = response;
      const answer: unknown = await response.json().catch(() => null);
      if (ok) return { ok, status, body: answer };
      return { ok, status, message: messageOf(answer) || failed };
    } catch {
      return { ok: false, status: 0, message: unreachable };
    }
  };
}

function messageOf(answer: unknown): string {
  return asString(asRecord(answer).message);
}
