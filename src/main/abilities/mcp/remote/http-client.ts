// MCP over streamable HTTP: every message is a POST, and its answer is one JSON body or a stream of events.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import {
  asRecord,
  asString,
  isFiniteNumber,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { isWebPage } from '../../../core/net/answers.ts';
import { parseWwwAuthenticate } from '../oauth/challenge.ts';
import { readUpTo, readWhole } from '../../../core/net/read-body.ts';
import { fetchAtOrigin, type FetchLike } from '../outside-fetch.ts';
import { greeting, PROTOCOL } from '../servers/greeting.ts';
import { readPages } from '../servers/pages.ts';
import { McpAuthRequired, McpHttpError, McpRpcError } from './errors.ts';
import { sseReader, type SseEvent } from './sse.ts';

const SUPPORTED_PROTOCOLS = ['2025-11-25', PROTOCOL, '2025-03-26', '2024-11-05'];
const IDLE_TIMEOUT_MS = MINUTE_MS;
const MAX_CALL_MS = 15 * MINUTE_MS;
/** For what nobody waits for: notifications, answers to the server, and the end of the session. */
const ASIDE_TIMEOUT_MS = 5 * SECOND_MS;

const MAX_ERROR_BYTES = 4096;
/** Of one answer, unpacked: a few kilobytes can ask for more memory than there is. */
const MAX_ANSWER_BYTES = 32 * 1024 ** 2;

const SESSION_ID = /^[\x21-\x7e]{1,256}$/;

export interface McpProgress {
  progress: number;
  total?: number;
  message?: string;
}

export interface ClientOptions {
  url: string;
  fetchImpl: FetchLike;
  /** The whole value of the header "Authorization", asked for before every message. */
  authorization: () => Promise<string | null | undefined>;
  headers?: Record<string, string>;
  /** The longest silence within one request. */
  idleTimeoutMs?: number;
}

export interface RequestOptions {
  signal?: AbortSignal;
  onProgress?: (progress: McpProgress) => void;
  /** Asks the server to report progress. */
  progress?: boolean;
}

/** One request on its way. */
interface Exchange {
  id: number;
  token: string | null;
  signal: AbortSignal;
  onProgress: RequestOptions['onProgress'];
  /** The server has said something: its silence begins anew. */
  heard: () => void;
}

export class StreamableHttpClient {
  readonly #options: ClientOptions;
  readonly #idleMs: number;
  #sessionId: string | null = null;
  #protocol: string | null = null;
  #lastId = 0;
  /** The whole answer to the last "initialize". */
  info: UnknownRecord | null = null;

  constructor(options: ClientOptions) {
    this.#options = options;
    this.#idleMs = options.idleTimeoutMs ?? IDLE_TIMEOUT_MS;
  }

  /** Starts a new session. */
  async connect(signal?: AbortSignal): Promise<UnknownRecord> {
    this.#sessionId = null;
    this.#protocol = null;
    const info = asRecord(await this.#exchange('initialize', greeting('Dorvane', '0.9.0'), { signal }));
    if (!info.serverInfo) throw new McpHttpError(200, said("The server's answer to initialize was not MCP."));
    const version = String(info.protocolVersion);
    if (!SUPPORTED_PROTOCOLS.includes(version))
      throw new McpHttpError(
        200,
        said('The server speaks MCP {version}, which this version of Dorvane does not.', {
          version: version.slice(0, 20),
        }),
      );
    this.#protocol = version;
    this.info = info;
    await this.notify('notifications/initialized');
    return info;
  }

  listTools = (signal?: AbortSignal) => this.#list('tools', signal);
  listResources = (signal?: AbortSignal) => this.#list('resources', signal);
  listPrompts = (signal?: AbortSignal) => this.#list('prompts', signal);

  callTool(name: string, args: UnknownRecord, options: RequestOptions = {}): Promise<unknown> {
    return this.request('tools/call', { name, arguments: args }, { ...options, progress: true });
  }

  async request(method: string, params?: UnknownRecord, options: RequestOptions = {}): Promise<unknown> {
    try {
      return await this.#exchange(method, params, options);
    } catch (error) {
      const hasExpired = error instanceof McpHttpError && error.status === 404 && this.#sessionId !== null;
      if (!hasExpired) throw error;
      await this.connect(options.signal);
      return this.#exchange(method, params, options);
    }
  }

  /** Never rejects. */
  notify(method: string, params?: UnknownRecord): Promise<void> {
    return this.#aside({ jsonrpc: '2.0', method, params });
  }

  /** Ends the session. Never rejects. */
  async close(): Promise<void> {
    if (this.#sessionId === null) return;
    await this.#aside(null);
    this.#sessionId = null;
  }

  #list(key: 'tools' | 'resources' | 'prompts', signal?: AbortSignal): Promise<UnknownRecord[]> {
    return readPages(key, (cursor) => this.request(`${key}/list`, cursor ? { cursor } : {}, { signal }));
  }

  async #headers(): Promise<Headers> {
    const headers = new Headers({
      'content-type': 'application/json',
      accept: 'application/json, text/event-stream',
    });
    for (const [name, value] of Object.entries(this.#options.headers ?? {})) headers.set(name, value);
    const authorization = await this.#options.authorization();
    if (authorization) headers.set('authorization', authorization);
    if (this.#sessionId !== null) headers.set('mcp-session-id', this.#sessionId);
    if (this.#protocol !== null) headers.set('mcp-protocol-version', this.#protocol);
    return headers;
  }

  #send(init: RequestInit): Promise<Response> {
    return fetchAtOrigin(this.#options.fetchImpl, this.#options.url, init);
  }

  /** A message whose answer does not matter; null ends the session. */
  async #aside(message: UnknownRecord | null): Promise<void> {
    try {
      const response = await this.#send({
        method: message ? 'POST' : 'DELETE',
        headers: await this.#headers(),
        body: message && JSON.stringify(message),
        signal: AbortSignal.timeout(ASIDE_TIMEOUT_MS),
      });
      await response.body?.cancel();
    } catch {
      // The server may be gone already.
    }
  }

  async #exchange(
    method: string,
    params: UnknownRecord | undefined,
    { signal, onProgress, progress = false }: RequestOptions,
  ): Promise<unknown> {
    const id = ++this.#lastId;
    const token = progress ? `dorvane-${id}` : null;
    const sent = token ? { ...params, _meta: { progressToken: token } } : params;
    const startedAt = Date.now();
    const timeout = new AbortController();
    let timer: Timer | undefined;
    const heard = () => {
      clearTimeout(timer);
      const left = startedAt + MAX_CALL_MS - Date.now();
      timer = setTimeout(() => timeout.abort(), Math.max(0, Math.min(this.#idleMs, left)));
    };
    heard();
    const exchange: Exchange = { id, token, signal: eitherSignal(timeout.signal, signal), onProgress, heard };
    try {
      return await this.#post(method, { jsonrpc: '2.0', id, method, params: sent }, exchange);
    } catch (error) {
      if (!exchange.signal.aborted) throw error;
      const timedOut = timeout.signal.aborted;
      if (progress || method === 'tools/call') {
        const reason = timedOut ? 'timeout' : 'cancelled';
        void this.notify('notifications/cancelled', { requestId: id, reason });
      }
      throw timedOut ? this.#timeoutError(Date.now() - startedAt) : new McpHttpError(499, said('Stopped.'));
    } finally {
      clearTimeout(timer);
    }
  }

  #timeoutError(elapsedMs: number): McpHttpError {
    return new McpHttpError(
      408,
      elapsedMs >= MAX_CALL_MS
        ? said('The server did not finish within {minutes} minutes.', {
            minutes: Math.round(MAX_CALL_MS / MINUTE_MS),
          })
        : said('The server stopped answering for {seconds} s.', {
            seconds: Math.round(this.#idleMs / SECOND_MS),
          }),
    );
  }

  async #post(method: string, message: UnknownRecord, exchange: Exchange): Promise<unknown> {
    const response = await this.#send({
      method: 'POST',
      headers: await this.#headers(),
      body: JSON.stringify(message),
      signal: exchange.signal,
    });
    if (!response.ok) throw await refusalOf(response);
    const session = response.headers.get('mcp-session-id');
    if (method === 'initialize' && session && SESSION_ID.test(session)) this.#sessionId = session;

    const isStream = /text\/event-stream/i.test(response.headers.get('content-type') ?? '');
    return unwrap(await (isStream ? this.#readStream(response, exchange) : readBody(response, exchange.id)));
  }

  async #readStream(response: Response, exchange: Exchange): Promise<UnknownRecord> {
    const decoder = new TextDecoder();
    const read = sseReader();
    let bytes = 0;
    for await (const chunk of response.body ?? []) {
      bytes += chunk.length;
      if (bytes > MAX_ANSWER_BYTES) throw tooLarge(response);
      const answer = await this.#firstAnswer(read(decoder.decode(chunk, { stream: true })), exchange);
      // Leaving the loop cancels the stream.
      if (answer) return answer;
    }
    const answer = await this.#firstAnswer(read(`${decoder.decode()}\n\n`), exchange);
    if (answer) return answer;
    throw new McpHttpError(response.status, said("The server's stream ended without an answer."));
  }

  async #firstAnswer(events: readonly SseEvent[], exchange: Exchange): Promise<UnknownRecord | null> {
    for (const { event, data } of events) {
      exchange.heard();
      const message = event === 'message' ? asRecord(parseJson(data)) : {};
      if (message.id === exchange.id && ('result' in message || 'error' in message)) return message;
      if (message.method === 'notifications/progress') reportProgress(asRecord(message.params), exchange);
      else if (message.method && message.id != null) await this.#answerServer(message);
    }
    return null;
  }

  /** We declare no capabilities, so there is nothing that a server may ask of us. */
  async #answerServer({ id, method }: UnknownRecord): Promise<void> {
    const answer =
      method === 'ping'
        ? { result: {} }
        : { error: { code: -32_601, message: 'Dorvane does not offer this.' } };
    await this.#aside({ jsonrpc: '2.0', id, ...answer });
  }
}

async function refusalOf(response: Response): Promise<Error> {
  const { status, headers } = response;
  const body = (await readUpTo(response, MAX_ERROR_BYTES)).toString('utf8').slice(0, 160);
  const detail = isWebPage(body) ? '' : body;
  if (status === 401 || status === 403)
    return new McpAuthRequired(parseWwwAuthenticate(headers.get('www-authenticate')), status, detail);
  return new McpHttpError(
    status,
    detail
      ? said('The server answered {status}: {body}', { status, body: detail })
      : said('The server answered {status}', { status }),
  );
}

function tooLarge({ status }: Response): McpHttpError {
  return new McpHttpError(status, said("The server's answer was too large."));
}

async function readBody(response: Response, id: number): Promise<UnknownRecord> {
  const bytes = await readWhole(response, MAX_ANSWER_BYTES);
  if (!bytes) throw tooLarge(response);
  const text = new TextDecoder().decode(bytes);
  if (!text.trim()) throw new McpHttpError(response.status, said('The server answered with nothing.'));
  const body = parseJson(text);
  if (body === undefined)
    throw new McpHttpError(response.status, said('That is the address of a web page, not of a tool server.'));
  const answer = [body].flat().find((message) => isRecord(message) && message.id === id);
  if (isRecord(answer)) return answer;
  throw new McpHttpError(response.status, said("The server's answer was for a different request."));
}

function unwrap({ error, result }: UnknownRecord): unknown {
  if (!error) return result;
  const { code, message, data } = asRecord(error);
  const text = asString(message).slice(0, 300) || said('The server reported an error.');
  throw new McpRpcError(Number(code), text, data);
}

function reportProgress(params: UnknownRecord, { token, onProgress }: Exchange): void {
  const { progress, total, message, progressToken } = params;
  if (!token || progressToken !== token || !isFiniteNumber(progress)) return;
  const report: McpProgress = { progress };
  if (isFiniteNumber(total)) report.total = total;
  if (typeof message === 'string') report.message = message.slice(0, 200);
  bestEffort(() => onProgress?.(report));
}
