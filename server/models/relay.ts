// Passes a call on to the user's provider, and its answer back as it arrives.
import { providerAddress, providerWords } from '../../src/main/core/account/local-api/provider-address.ts';
import type { Provider } from '../../src/main/core/account/local-api/providers.ts';
import { apiDispatcher, httpClient } from '../../src/main/core/net/pool.ts';
import { errorCode, errorMessage } from '../../src/shared/basics/errors.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import { refuse, type Reply } from '../http/route.ts';

/** The caller's own time limits end a call; this only frees what a caller without any left behind. */
const SILENCE_LIMIT_MS = 15 * MINUTE_MS;
/** Nothing else crosses: a provider must not be able to speak in the product API's own headers. */
const PASSED_HEADERS = ['content-type', 'content-encoding', 'retry-after'];

/** The end of every sentence about a provider that is not set up properly. */
const WHERE_TO_MEND = 'Check it in Settings, then Agent.';

export interface RelayedCall {
  provider: Provider;
  /** Appended to the provider's address. */
  endpoint: string;
  contentType: string;
  body: string | Uint8Array;
  signal: AbortSignal;
  /** The status that says "the user must mend a setting" to this route's callers. */
  misconfigured: number;
}

/**
 * What is wrong with the settings, when that is why the provider refused. Passed on as they are, these statuses would
 * mislead the program: it would ask for a new sign-in, lock itself for an update, or think its own server outdated.
 */
function settingAtFault(status: number, body: string): string | null {
  if (status === 401 || status === 403) return `The provider refuses the key (${status}).`;
  if (status === 404) {
    const words = providerWords(body);
    return words
      ? `The provider does not know the model, or the address (404): “${words}”`
      : 'The provider has no models at this address, which mostly ends in /v1 (404).';
  }
  return status < 400 || status === 426 ? `The provider's address does not take calls (${status}).` : null;
}

function withoutKey(text: string, { key }: Provider): string {
  return key ? text.replaceAll(key, '[key]') : text;
}

/** A success is streamed. A failure is read whole, so its body is text. */
export async function relay(call: RelayedCall): Promise<Reply> {
  const { provider, endpoint, contentType, body, signal, misconfigured } = call;
  const mend = (problem: string) => refuse(misconfigured, `${problem} ${WHERE_TO_MEND}`);
  const address = providerAddress(provider.url, endpoint);
  if (!address) return mend("The provider's address is not a web address.");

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

    const text = withoutKey(await answer.body.text(), provider);
    const problem = settingAtFault(status, text);
    return problem ? mend(problem) : { status, headers, body: text };
  } catch (error) {
    const reason = withoutKey(errorCode(error) || errorMessage(error), provider);
    return refuse(502, `The provider at ${address.host} could not be reached (${reason}).`);
  }
}
