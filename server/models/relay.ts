// Passes a call on to the user's provider, and its answer back as it arrives.
import { SERVER_ENV_FILE } from '../../src/main/core/account/local-api/files.ts';
import type { Provider } from '../../src/main/core/account/local-api/providers.ts';
import { apiDispatcher, httpClient } from '../../src/main/core/net/pool.ts';
import { errorCode, errorMessage } from '../../src/shared/basics/errors.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import { refuse, type Reply } from '../http/route.ts';

/** The caller's own time limits end a call; this only frees what a caller without any left behind. */
const SILENCE_LIMIT_MS = 15 * MINUTE_MS;
/** Nothing else crosses: a provider must not be able to speak in the product API's own headers. */
const PASSED_HEADERS = ['content-type', 'content-encoding', 'retry-after'];

/** Statuses that would mislead the program: it would ask for a new sign-in, or lock itself for an update. */
const SETTING_AT_FAULT: Record<number, 'KEY' | 'URL'> = { 401: 'KEY', 403: 'KEY', 426: 'URL' };

export interface RelayedCall {
  provider: Provider;
  /** Appended to the provider's address, unless that ends in it already. */
  endpoint: string;
  contentType: string;
  body: string | Uint8Array;
  signal: AbortSignal;
  /** The status that says "the user must mend a setting" to this route's callers. */
  misconfigured: number;
}

export function whereToSet(variables: string): string {
  return `Set ${variables} in ${SERVER_ENV_FILE} in Dorvane's data folder.`;
}

function endpointOf({ url }: Provider, endpoint: string): URL | null {
  const address = URL.parse(url);
  if (!address || !/^https?:$/.test(address.protocol)) return null;
  const base = address.pathname.replace(/\/+$/, '');
  address.pathname = base.endsWith(endpoint) ? base : base + endpoint;
  return address;
}

function withoutKey(text: string, { key }: Provider): string {
  return key ? text.replaceAll(key, '[key]') : text;
}

/** A success is streamed. A failure is read whole, so its body is text. */
export async function relay(call: RelayedCall): Promise<Reply> {
  const { provider, endpoint, contentType, body, signal, misconfigured } = call;
  const mend = (problem: string, setting: string) =>
    refuse(misconfigured, `${problem} ${whereToSet(`${provider.prefix}_${setting}`)}`);
  const address = endpointOf(provider, endpoint);
  if (!address) return mend("The provider's address is not a web address.", 'URL');

  try {
    const { request } = await httpClient();
    const answer = await request(address, {
      dispatcher: apiDispatcher(),
      method: 'POST',
      headers: {
        'content-type': contentType,
        ...(provider.key && { authorization: `Bearer ${provider.key}` }),
      },
      body,
      signal,
      headersTimeout: SILENCE_LIMIT_MS,
      bodyTimeout: SILENCE_LIMIT_MS,
    });
    const status = answer.statusCode;
    const headers = Object.fromEntries(
      PASSED_HEADERS.filter((name) => answer.headers[name]).map((name) => [
        name,
        String(answer.headers[name]),
      ]),
    );
    if (status < 300) return { status, headers, body: answer.body };

    const text = await answer.body.text();
    const setting = status < 400 ? 'URL' : SETTING_AT_FAULT[status];
    if (setting) return mend(`The provider refused the call (${status}).`, setting);
    return { status, headers, body: withoutKey(text, provider) };
  } catch (error) {
    const reason = withoutKey(errorCode(error) || errorMessage(error), provider);
    return refuse(502, `The provider at ${address.host} could not be reached (${reason}).`);
  }
}
