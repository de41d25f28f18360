// What every step of a sign-in shares: its error, and requests that cannot hang.
import { SaidError } from '../../../../shared/basics/failures.ts';
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import { readAnswer } from '../../../core/net/answers.ts';
import { fetchAtOrigin, type FetchLike } from '../outside-fetch.ts';
import { PROTOCOL } from '../servers/greeting.ts';

const TIMEOUT_MS = 30 * SECOND_MS;

/** How much of a server's own words a message repeats. */
export const MAX_DETAIL = 160;

/** Its message is a sentence for the user. */
export class OAuthError extends SaidError {
  readonly code: string;

  constructor(message: Sayable, code = 'oauth_failed') {
    super(message);
    this.name = 'OAuthError';
    this.code = code;
  }
}

export interface Channel {
  fetchImpl: FetchLike;
  signal?: AbortSignal;
}

const limited = ({ signal }: Channel) => eitherSignal(AbortSignal.timeout(TIMEOUT_MS), signal);

/** A metadata document, or null when there is none that can be used. */
export async function getJson(channel: Channel, address: string): Promise<UnknownRecord | null> {
  try {
    const response = await channel.fetchImpl(address, {
      headers: { accept: 'application/json', 'mcp-protocol-version': PROTOCOL },
      signal: limited(channel),
    });
    const document = response.ok ? await readAnswer(response) : {};
    return Object.keys(document).length > 0 ? document : null;
  } catch {
    return null;
  }
}

export async function post(
  channel: Channel,
  address: string,
  init: { headers: Record<string, string>; body: string },
): Promise<{ ok: boolean; status: number; body: UnknownRecord }> {
  const response = await fetchAtOrigin(channel.fetchImpl, address, {
    method: 'POST',
    headers: { accept: 'application/json', ...init.headers },
    body: init.body,
    signal: limited(channel),
  });
  return { ok: response.ok, status: response.status, body: asRecord(await readAnswer(response)) };
}
