import type { IncomingMessage, ServerResponse } from 'node:http';
import { json } from 'node:stream/consumers';
import { gzipSync } from 'node:zlib';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import {
  type LoopbackServer,
  serveOnLoopback,
} from '../../../../../test/support/local-api/loopback-server.ts';
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { McpAuthRequired } from './errors.ts';
import { type ClientOptions, StreamableHttpClient } from './http-client.ts';
import { renderToolResult } from './render-result.ts';
import { parseSse, sseReader } from './sse.ts';

type Message = UnknownRecord & { id?: number; method?: string; params?: UnknownRecord };
type Answer = (response: ServerResponse, message: Message, request: IncomingMessage) => unknown;

useFakeHost();

let server: LoopbackServer | undefined;
afterEach(() => server?.close());

const initialised = { protocolVersion: '2025-06-18', serverInfo: { name: 'peer' }, capabilities: {} };

/** A connected client of a server that answers by method. `heard` holds every message. */
async function connect(answers: Record<string, Answer>, options: Partial<ClientOptions> = {}) {
  const heard: (Message & { headers: IncomingMessage['headers'] })[] = [];
  server = await serveOnLoopback(async (request, response) => {
    if (request.method === 'DELETE') {
      heard.push({ method: 'DELETE', headers: request.headers });
      return response.end();
    }
    const message = asRecord(await json(request)) as Message;
    heard.push({ ...message, headers: request.headers });
    const answer = answers[message.method ?? 'answer'];
    if (answer) return answer(response, message, request);
    if (message.method === 'initialize') response.setHeader('mcp-session-id', `session-${heard.length}`);
    return message.id === undefined
      ? response.writeHead(202).end()
      : reply(response, message.id, initialised);
  });
  const client = new StreamableHttpClient({
    url: server.origin,
    fetchImpl: fetch,
    authorization: async () => 'Bearer key',
    ...options,
  });
  await client.connect();
  return { client, heard, methods: () => heard.map(({ method }) => method) };
}

function reply(response: ServerResponse, id: number | undefined, result: unknown): void {
  response.setHeader('content-type', 'application/json');
  response.end(
    JSON.stringify([
      { jsonrpc: '2.0', method: 'noise' },
      { jsonrpc: '2.0', id, result },
    ]),
  );
}

const event = (message: unknown) => `data: ${JSON.stringify(message)}`;

test('a call follows its stream: progress is passed on, and the server is answered', async () => {
  const { client, heard } = await connect({
    'tools/call': (response, { id, params }) => {
      const progressToken = asRecord(params?._meta).progressToken;
      const progress = (token: unknown, more = {}) =>
        event({ method: 'notifications/progress', params: { progressToken: token, progress: 1, ...more } });
      response.writeHead(200, { 'content-type': 'text/event-stream; charset=utf-8' });
      const events = [
        ': a comment',
        progress('another call'),
        progress(progressToken, { total: 2, message: 'x'.repeat(300) }),
        event({ id: 7, method: 'ping' }),
        event({ id: 's', method: 'sampling/createMessage' }),
        event({ id: String(id), result: 'not this one' }),
        event({ id, result: { content: [{ type: 'text', text: 'done' }] } }),
      ].join('\r\n\r\n');
      response.write(events.slice(0, 100));
      setImmediate(() => response.end(events.slice(100)));
    },
  });
  const onProgress = vi.fn();
  expect(renderToolResult(await client.callTool('t', { a: 1 }, { onProgress }))).toEqual({
    ok: true,
    text: 'done',
  });
  expect(onProgress.mock.calls).toEqual([[{ progress: 1, total: 2, message: 'x'.repeat(200) }]]);
  expect(heard.filter(({ method }) => !method)).toMatchObject([
    { id: 7, result: {} },
    { id: 's', error: { code: -32601, message: 'Dorvane does not offer this.' } },
  ]);
  expect(heard.at(-1)?.headers).toMatchObject({
    authorization: 'Bearer key',
    'mcp-session-id': 'session-1',
    'mcp-protocol-version': '2025-06-18',
  });
});

test('an expired session is begun anew once, and a closed one is ended', async () => {
  let expired = 1;
  const { client, methods } = await connect({
    'prompts/get': (response, { id }) =>
      expired-- > 0 ? response.writeHead(404).end() : reply(response, id, 'got it'),
  });
  expect(await client.request('prompts/get')).toBe('got it');
  expired = 2;
  await expect(client.request('prompts/get')).rejects.toMatchObject({ status: 404 });
  await client.close();
  await client.close();
  const begin = ['initialize', 'notifications/initialized'];
  const again = ['prompts/get', ...begin, 'prompts/get'];
  expect(methods()).toEqual([...begin, ...again, ...again, 'DELETE']);
});

test('a list is read for at most twenty pages', async () => {
  const { client } = await connect({
    'tools/list': (response, { id, params }) =>
      reply(response, id, { tools: [{ name: `after ${String(params?.cursor)}` }], nextCursor: 'more' }),
  });
  const tools = await client.listTools();
  expect([tools.length, tools[0], tools[19]]).toEqual([
    20,
    { name: 'after undefined' },
    { name: 'after more' },
  ]);
});

test('a silent call and a stopped one are cancelled at the server too', async () => {
  const { client, heard } = await connect({ 'tools/call': () => {} }, { idleTimeoutMs: 300 });
  await expect(client.callTool('t', {})).rejects.toMatchObject({
    status: 408,
    message: 'The server stopped answering for 0 s.',
  });
  const stop = new AbortController();
  const call = client.callTool('t', {}, { signal: stop.signal });
  await vi.waitFor(() => expect(heard.filter(({ method }) => method === 'tools/call')).toHaveLength(2));
  stop.abort();
  await expect(call).rejects.toMatchObject({ status: 499, message: 'Stopped.' });
  const reasons = () =>
    heard.flatMap(({ method, params }) => (method === 'notifications/cancelled' ? [params] : []));
  await vi.waitFor(() =>
    expect(reasons()).toEqual([
      { requestId: 2, reason: 'timeout' },
      { requestId: 3, reason: 'cancelled' },
    ]),
  );
});

test.each<[string, Answer]>([
  ['The server answered 500: broken', (response) => response.writeHead(500).end('broken')],
  ['The server answered 404', (response) => response.writeHead(404).end('<html>Not here</html>')],
  ['The server answered with nothing.', (response) => response.end(' ')],
  ['That is the address of a web page, not of a tool server.', (response) => response.end('<!doctype html>')],
  ["The server's answer was for a different request.", (response) => reply(response, 99, {})],
  [
    "The server's stream ended without an answer.",
    (response) => response.writeHead(200, { 'content-type': 'text/event-stream' }).end('data: {}\n\n'),
  ],
  [
    'No such tool',
    (response, { id }) => response.end(JSON.stringify({ id, error: { code: 1, message: 'No such tool' } })),
  ],
])('an answer that cannot be used fails with "%s"', async (message, answer) => {
  const { client } = await connect({ 'tools/call': answer });
  await expect(client.callTool('t', {})).rejects.toMatchObject({ message });
});

test('a message and its keys follow the server to another address of its own, and to no other site', async () => {
  const elsewhere: IncomingMessage['headers'][] = [];
  const other = await serveOnLoopback((request, response) => {
    elsewhere.push(request.headers);
    response.end();
  });
  onTestFinished(() => other.close());
  let to = '/mcp/';
  const { client, heard } = await connect(
    {
      'tools/call': (response, { id }, { url }) =>
        url === '/mcp/'
          ? reply(response, id, { content: [] })
          : response.writeHead(307, { location: to }).end(),
    },
    { headers: { 'x-api-key': 'own key' } },
  );
  await client.callTool('t', {});
  expect(heard.at(-1)).toMatchObject({ method: 'tools/call', headers: { 'x-api-key': 'own key' } });
  to = other.origin;
  await expect(client.callTool('t', {})).rejects.toThrow('to another site');
  expect(elsewhere).toEqual([]);
});

test('a refusal carries what the server asks for, and an unknown protocol is refused by us', async () => {
  const challenge = 'Bearer error="x", resource_metadata="https://a.example/m", scope="a b"';
  const { client } = await connect({
    'tools/call': (response) => response.writeHead(403, { 'www-authenticate': challenge }).end(),
  });
  const refusal = await client.callTool('t', {}).catch((error: unknown) => error);
  expect(refusal).toBeInstanceOf(McpAuthRequired);
  expect(refusal).toMatchObject({
    status: 403,
    challenge: { scheme: 'bearer', params: { scope: 'a b', resource_metadata: 'https://a.example/m' } },
  });
  await server?.close();
  const old: Answer = (response, { id }) =>
    reply(response, id, { ...initialised, protocolVersion: '1999-01-01' });
  await expect(connect({ initialize: old })).rejects.toThrow(
    'The server speaks MCP 1999-01-01, which this version',
  );
});

test('events are the same however the stream is cut', () => {
  const text =
    ':x\r\n\r\nevent: a\r\ndata: one\r\ndata:two\r\nid: 3\r\nretry: 9\r\n\r\ndata\n\nevent: b\n\nrest';
  const { events, rest } = parseSse(text);
  expect([events, rest]).toEqual([
    [
      { event: 'a', data: 'one\ntwo', id: '3' },
      { event: 'message', data: '' },
    ],
    'rest',
  ]);
  for (const size of [1, 2, 3, 7]) {
    const read = sseReader();
    const chunks = text.match(new RegExp(`[^]{1,${size}}`, 'g')) ?? [];
    expect(chunks.flatMap(read)).toEqual(events);
  }
});

test.each([
  [{ content: [{ type: 'image', mimeType: 'image/png' }] }, '[image image/png omitted]'],
  [{ content: [{ type: 'resource_link', uri: 'a://b' }, { type: 'text' }] }, '[link] a://b'],
  [{ content: [{ type: 'resource', resource: { uri: 'a://b', text: 'hi' } }] }, '[a://b]\nhi'],
  [{ content: [{ type: 'resource', resource: { uri: 'a://b', mimeType: 'x/y' } }] }, '[resource a://b x/y]'],
  [{ structuredContent: { a: 1 } }, '{"a":1}'],
  [{ content: [] }, '(the server returned nothing)'],
  [{ content: [{ type: 'text', text: 'x'.repeat(50_000) }] }, `${'x'.repeat(40_000)}\n… (cut)`],
])('the result %j is told to the model', (result, text) => {
  expect(renderToolResult(result)).toEqual({ ok: true, text });
});

test('an answer that unpacks to more than memory holds is given up', async () => {
  const packed = gzipSync(Buffer.alloc(33 * 1024 ** 2, ' '), { level: 1 });
  const { client } = await connect({
    'tools/call': (response, { params }) =>
      response
        .writeHead(200, { 'content-type': String(params?.name), 'content-encoding': 'gzip' })
        .end(packed),
  });
  for (const type of ['application/json', 'text/event-stream'])
    await expect(client.callTool(type, {})).rejects.toThrow("The server's answer was too large.");
});
