// Passes a call on to the user's provider, and its answer back as it arrives.
import { text } from 'node:stream/consumers';
import { providerAddress, providerWords } from '../../src/main/core/account/local-api/provider-address.ts';
import type { Provider } from '../../src/main/core/account/local-api/providers.ts';
import { logger } from '../../src/main/core/log/logger.ts';
import { isOfflineFault, networkReason } from '../../src/main/core/net/network-reason.ts';
import { apiDispatcher, httpClient } from '../../src/main/core/net/pool.ts';
import { asRecord, parseJson } from '../../src/shared/basics/records.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import { fillPlaceholders, said, type Said } from '../../src/shared/language/said.ts';
import { refuse, type Reply } from '../http/route.ts';

const log = logger('provider');

/** The caller's own time limits end a call; this only frees what a caller without any left behind. */
const SILENCE_LIMIT_MS = 15 * MINUTE_MS;
/** Nothing else crosses: a provider must not be able to speak in the product API's own headers. */
const PASSED_HEADERS = ['content-type', 'content-encoding', 'retry-after'];

const UNREACHABLE = 502;
const NO_CREDIT = 402;
/** Some say so with the status for "too many calls", which trying again would not help. */
const OUT_OF_CREDIT = /"insufficient_(?:quota|balance)"/;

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
function settingAtFault(status: number, body: string): Said | null {
  if (status === 401 || status === 403)
    return said('The provider refuses the key ({status}). Check it in Settings, then Agent.', { status });
  if (status === 404) {
    const words = providerWords(body);
    return words
      ? said(
          'The provider does not know the model, or the address (404): “{words}” Check it in Settings, then Agent.',
          { words },
        )
      : said(
          'The provider has no models at this address, which mostly ends in /v1 (404). Check it in Settings, then Agent.',
        );
  }
  return status === 426
    ? said("The provider's address does not take calls ({status}). Check it in Settings, then Agent.", {
        status,
      })
    : null;
}

/** Null while there is some. */
function outOfCredit(status: number, body: string): Reply | null {
  if (status !== NO_CREDIT && !(status === 429 && OUT_OF_CREDIT.test(body))) return null;
  const words = providerWords(body);
  return refuse(
    NO_CREDIT,
    words
      ? said("The provider's account has no credit left: “{words}” Check it in Settings, then Agent.", {
          words,
        })
      : said("The provider's account has no credit left. Check it in Settings, then Agent."),
  );
}

function withoutKey(text: string, { key }: Provider): string {
  return key ? text.replaceAll(key, '[key]') : text;
}

/** A network that wants a sign-in first sends every call to a page of its own, and so does a wrong address. */
function isAnotherPage(status: number, contentType: string): boolean {
  return (
    status === 511 || (status >= 300 && status < 400) || (status < 300 && /^text\/html\b/i.test(contentType))
  );
}

/** Some providers answer with 200 and an error, which may name the status that it should have been. */
function meantStatus(status: number, body: string): number {
  const { error } = asRecord(parseJson(body));
  if (status >= 300 || !error) return status;
  const code = Number(asRecord(error).code);
  return code >= 400 && code < 600 ? code : UNREACHABLE;
}

async function post({ provider, contentType, body, signal }: RelayedCall, address: URL) {
  const { request } = await httpClient();
  return request(address, {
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
}

/** A streamed answer is passed on as it arrives. Any other is read whole, to see whether it is one. */
async function replyFrom(
  answer: Awaited<ReturnType<typeof post>>,
  { provider, misconfigured }: RelayedCall,
  host: string,
): Promise<Reply> {
  const headers = Object.fromEntries(
    PASSED_HEADERS.filter((name) => answer.headers[name]).map((name) => [name, String(answer.headers[name])]),
  );
  const { 'content-type': type = '', 'content-encoding': encoding } = headers;
  if (isAnotherPage(answer.statusCode, type)) {
    await answer.body.dump();
    log.warn(`a web page answered at ${host} (${answer.statusCode})`);
    return refuse(
      UNREACHABLE,
      said(
        'A web page answered instead of the provider at {host}. Sign in to this network in your browser, or check the address in Settings, then Agent.',
        { host },
      ),
    );
  }
  if (answer.statusCode < 300 && (encoding || !type.includes('json')))
    return { status: answer.statusCode, headers, body: answer.body };

  const given = await text(answer.body);
  const status = meantStatus(answer.statusCode, given);
  if (status < 300) return { status, headers, body: given };
  const words = withoutKey(given, provider);
  const message = providerWords(words);
  // In the shape of a provider's error, whose message the log file leaves readable.
  log.warn(`${host} answered ${status}`, ...(message ? [{ error: { message } }] : []));
  const problem = settingAtFault(status, words);
  return problem
    ? refuse(misconfigured, problem)
    : (outOfCredit(status, words) ?? { status, headers, body: words });
}

function unreachable(error: unknown, { provider, signal }: RelayedCall, host: string): Reply {
  const found = networkReason(error);
  const reason = typeof found === 'string' ? withoutKey(found, provider) : found;
  if (!signal.aborted) log.warn(`${host} could not be reached: ${fillPlaceholders(reason)}`);
  return refuse(
    UNREACHABLE,
    isOfflineFault(error)
      ? said('The internet connection seems to be down: the provider at {host} could not be reached.', {
          host,
        })
      : said('The provider at {host} could not be reached: {reason}', {
          host,
          reason,
        }),
  );
}

export async function relay(call: RelayedCall): Promise<Reply> {
  const { provider, endpoint, misconfigured } = call;
  const address = providerAddress(provider.url, endpoint);
  if (!address)
    return refuse(
      misconfigured,
      said("The provider's address is not a web address. Check it in Settings, then Agent."),
    );
  try {
    return await replyFrom(await post(call, address), call, address.host);
  } catch (error) {
    return unreachable(error, call, address.host);
  }
}
