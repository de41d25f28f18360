// Passes one call on to a connected service with the user's credential, which never leaves the service's own address.
import type { Readable } from 'node:stream';
import { joined, said } from '../../src/shared/language/said.ts';
import { mayHaveArrived, SAID_MAYBE_DONE } from '../../src/main/core/net/network-reason.ts';
import { apiDispatcher, httpClient } from '../../src/main/core/net/pool.ts';
import { errorCode, errorMessage } from '../../src/shared/basics/errors.ts';
import { asRecord, asString, parseJson, toText } from '../../src/shared/basics/records.ts';
import { SECOND_MS } from '../../src/shared/basics/time.ts';
import { Refused } from '../http/route.ts';
import {
  type Connector,
  type ConnectorCall,
  type Send,
  type ServiceAnswer,
  type ServiceRequest,
  unreachable,
} from './connector.ts';

const MAX_ANSWER_BYTES = 8 * 1024 * 1024;
/** Shorter than the program's own patience, which would blame this server. */
const SILENCE_LIMIT_MS = 40 * SECOND_MS;
const METHODS = ['GET', 'POST', 'PUT', 'PATCH', 'DELETE'];
/** A session at a service is none of the program's business. */
const KEPT_BACK = ['set-cookie', 'set-cookie2'];

const DOT_SEGMENT = /(?:^|[/\\])\.{1,2}(?:[/\\;]|$)/;

/** Whether a path still climbs for a server that decodes it once more. The address itself has resolved plain dots. */
function climbs(path: string): boolean {
  const decoded = path.replace(/%(2e|2f|5c|25)/gi, (_code, hex: string) =>
    String.fromCharCode(parseInt(hex, 16)),
  );
  return DOT_SEGMENT.test(path) || (decoded !== path && climbs(decoded));
}

/** The address of a request, which always lies under the row's base. */
export function addressBelow(base: string, path: string, query: unknown): URL {
  const root = URL.parse(`${base}/`);
  const address = path.startsWith('/') ? URL.parse(base + path) : null;
  if (!address || !root || !address.href.startsWith(root.href) || climbs(address.pathname))
    throw new Refused(400, "That path does not lie within the service's API.");
  for (const [name, value] of Object.entries(asRecord(query))) {
    for (const item of [value].flat()) if (toText(item)) address.searchParams.append(name, toText(item));
  }
  return address;
}

async function readAnswer(body: Readable): Promise<{ text: string; truncated: boolean }> {
  const decoder = new TextDecoder();
  let text = '';
  let left = MAX_ANSWER_BYTES;
  for await (const chunk of body) {
    const bytes = Buffer.from(chunk);
    text += decoder.decode(bytes.subarray(0, left), { stream: true });
    left -= bytes.length;
    // Leaving the loop ends the connection.
    if (left < 0) return { text, truncated: true };
  }
  return { text: text + decoder.decode(), truncated: false };
}

function bodyOf(text: string, truncated: boolean): unknown {
  if (!text) return null;
  const parsed = truncated ? undefined : parseJson(text);
  return parsed === undefined ? text : parsed;
}

/** Sends one request to a service. A body goes as JSON, unless it is bytes, whose type is then in `headers`. */
export async function sendRequest(
  address: URL,
  { method, body, isRepeatable }: Omit<ServiceRequest, 'path'> & { isRepeatable?: boolean },
  headers: Record<string, string>,
  signal: AbortSignal,
): Promise<ServiceAnswer> {
  const verb = asString(method, 'GET').toUpperCase();
  if (!METHODS.includes(verb)) throw new Refused(400, `"${verb}" is not a method that can be relayed.`);
  try {
    const { request } = await httpClient();
    // It follows no redirect, so the credential goes nowhere else.
    const answer = await request(address, {
      dispatcher: apiDispatcher(),
      method: verb,
      headers: {
        accept: 'application/json',
        ...(body !== undefined && { 'content-type': 'application/json; charset=utf-8' }),
        ...headers,
      },
      body: body === undefined ? null : body instanceof Uint8Array ? body : JSON.stringify(body),
      signal,
      headersTimeout: SILENCE_LIMIT_MS,
      bodyTimeout: SILENCE_LIMIT_MS,
    });
    const { text, truncated } = await readAnswer(answer.body);
    const [type = ''] = [answer.headers['content-type']].flat();
    // An answer without content often has that type too.
    if (text && answer.statusCode < 300 && /^text\/html\b/i.test(type))
      throw new Error('a web page came in place of an answer');
    const given = Object.entries(answer.headers).filter(([name]) => !KEPT_BACK.includes(name));
    return {
      status: answer.statusCode,
      ok: answer.statusCode >= 200 && answer.statusCode < 300,
      body: bodyOf(text, truncated),
      headers: Object.fromEntries(given.map(([name, value]) => [name, [value].flat().join(', ')])),
      ...(truncated && { truncated }),
    };
  } catch (error) {
    // The address may hold a credential, and its host never does.
    const reason = errorCode(error) || errorMessage(error);
    if (verb !== 'GET' && !isRepeatable && mayHaveArrived(error))
      throw new Refused(
        502,
        joined([
          said('{place} gave no answer ({reason}).', { place: address.host, reason }),
          SAID_MAYBE_DONE,
        ]),
      );
    throw unreachable(address.host, reason);
  }
}

/** Carries out a request of the program, or a named operation, which may send several. */
export async function relayCall(connector: Connector, call: ConnectorCall): Promise<ServiceAnswer> {
  const { signal } = call;
  const sendAsUser: Send = async (request) => {
    const address = addressBelow(connector.base(call), request.path, request.query);
    const method = asString(request.method, 'GET').toUpperCase();
    // Some services are also asked by POST.
    const asked = { ...request, isRepeatable: call.request.onlyReads === true };
    const answer = await sendRequest(
      address,
      asked,
      await connector.headers(call, { method, address }),
      signal,
    );
    if (answer.status !== 401 || !connector.renew) return answer;
    return sendRequest(address, asked, await connector.renew(call), signal);
  };

  const { operation, variables, method, path, query, body } = call.request;
  if (operation === undefined) {
    const request = { method: asString(method) || undefined, path: asString(path), query, body };
    const isAllowed =
      !connector.relays || (connector.relays === 'reads' && /^get$/i.test(request.method ?? 'GET'));
    if (!isAllowed) throw new Refused(403, "Dorvane's server does not relay this request to the service.");
    return sendAsUser((await connector.prepare?.(request, call, sendAsUser)) ?? request);
  }
  const name = asString(operation);
  const run = Object.hasOwn(connector.operations ?? {}, name) && connector.operations?.[name];
  if (!run) throw new Refused(400, `Dorvane's server knows no operation called "${name}" for this service.`);
  return run(asRecord(variables), sendAsUser, call);
}
