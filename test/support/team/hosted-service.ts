// A small stand-in for a hosted service, which plays the user's colleagues and their other devices. What it has no
// answer for goes on to the local API, when it was given one.
import { once } from 'node:events';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import { WebSocket, WebSocketServer } from 'ws';
import { asRecord, parseJson, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { type LoopbackServer, serveOnLoopback } from '../local-api/loopback-server.ts';

type Answer = object | ((body: UnknownRecord) => object | null | Promise<object>);

export class HostedService {
  /** Each as "POST /path", with its body. `bytes` are for one that is not JSON. */
  readonly calls: { route: string; body: UnknownRecord; bytes: Buffer }[] = [];
  /** What the program sent to its room. */
  readonly heard: UnknownRecord[] = [];
  readonly #answers = new Map<string, Answer>();
  readonly #rooms = new WebSocketServer({ noServer: true });
  readonly #localOrigin: string | undefined;
  #server!: LoopbackServer;

  static async start(localOrigin?: string): Promise<HostedService> {
    const service = new HostedService(localOrigin);
    service.#server = await serveOnLoopback((request, response) => service.#answer(request, response));
    service.#server.server.on('upgrade', (request, socket, head) =>
      service.#rooms.handleUpgrade(request, socket, head, (room) => service.#rooms.emit('connection', room)),
    );
    service.#rooms.on('connection', (room) =>
      room.on('message', (data: Buffer) => service.heard.push(asRecord(parseJson(data.toString())))),
    );
    return service;
  }

  private constructor(localOrigin: string | undefined) {
    this.#localOrigin = localOrigin;
  }

  get origin(): string {
    return this.#server.origin;
  }

  /** `route` is "GET /api/org/team". A function that gives null refuses with 403, and may take its time. */
  on(route: string, answer: Answer): void {
    this.#answers.set(route, answer);
  }

  bodiesOf(route: string): UnknownRecord[] {
    return this.calls.filter((call) => call.route === route).map(({ body }) => body);
  }

  /** Opens rooms to the program, from a moment on, and gives how often it has come for a ticket. */
  openRooms(from?: Promise<unknown>): () => number {
    const url = `ws://127.0.0.1:${this.#server.port}/room`;
    const ticket = { url, title: 'Launch', mine: true, visibility: 'team' };
    this.on('POST /api/chat/rooms/ticket', async () => {
      await from;
      return ticket;
    });
    return () => this.bodiesOf('POST /api/chat/rooms/ticket').length;
  }

  /** The program's connection to its room. */
  async room(): Promise<WebSocket> {
    const open = () => [...this.#rooms.clients].find(({ readyState }) => readyState === WebSocket.OPEN);
    if (!open()) await once(this.#rooms, 'connection');
    return open()!;
  }

  async close(): Promise<void> {
    for (const room of this.#rooms.clients) room.terminate();
    await this.#server.close();
  }

  async #answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const route = `${request.method} ${request.url?.split('?', 1)[0]}`;
    const bytes = await buffer(request);
    const body = asRecord(parseJson(bytes.toString()));
    this.calls.push({ route, body, bytes });
    const known = this.#answers.get(route);
    // The local API may have gone by the end of a test.
    if (!known && this.#localOrigin)
      return this.#passOn(request, bytes, response).catch(() => void response.destroy());
    const answer = typeof known === 'function' ? await known(body) : known;
    const status = known ? (answer ? 200 : 403) : 404;
    response.writeHead(status, { 'content-type': 'application/json' });
    response.end(JSON.stringify(answer ?? { message: 'The stand-in refuses.' }));
  }

  async #passOn({ method, url, headers }: IncomingMessage, bytes: Buffer, response: ServerResponse) {
    const { host: _host, 'content-length': _length, connection: _connection, ...kept } = headers;
    const answer = await fetch(`${this.#localOrigin}${url}`, {
      method,
      headers: kept as Record<string, string>,
      ...(bytes.length > 0 && { body: new Uint8Array(bytes) }),
    });
    response.writeHead(answer.status, { 'content-type': answer.headers.get('content-type') ?? 'text/plain' });
    response.end(Buffer.from(await answer.arrayBuffer()));
  }
}
