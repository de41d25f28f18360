// The DevTools protocol over the browser's private pipe: JSON messages, each ended by a zero byte.
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { CDPEvents, CDPSession } from 'puppeteer-core';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';

interface Message {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
}

interface Pending {
  sessionId: string | undefined;
  resolve(result: unknown): void;
  reject(error: Error): void;
}

export class DevToolsPipe {
  readonly #output: Writable;
  readonly #pending = new Map<number, Pending>();
  readonly #sessions = new Map<string | undefined, EventEmitter>();
  #unfinished: string[] = [];
  #lastId = 0;

  constructor(output: Writable, input: Readable) {
    this.#output = output;
    // The browser's exit is reported by its process; a broken pipe adds nothing to that.
    output.on('error', () => {});
    input.on('error', () => {});
    input.setEncoding('utf8').on('data', (text: string) => this.#read(text));
  }

  /** Starts a session's bookkeeping, and returns its events. The browser's own session has no id. */
  begin(sessionId: string | undefined): EventEmitter {
    const events = new EventEmitter().setMaxListeners(0);
    this.#sessions.set(sessionId, events);
    return events;
  }

  request(sessionId: string | undefined, method: string, params: unknown): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (!this.#sessions.has(sessionId)) return reject(new Error('The page has gone.'));
      const id = ++this.#lastId;
      this.#pending.set(id, { sessionId, resolve, reject });
      this.#output.write(`${JSON.stringify({ id, sessionId, method, params })}\0`);
    });
  }

  /** Fails what a session is still waiting for. */
  abandon(sessionId: string | undefined): void {
    for (const [id, pending] of this.#pending) {
      if (pending.sessionId !== sessionId) continue;
      this.#pending.delete(id);
      pending.reject(new Error('The page has gone.'));
    }
  }

  end(sessionId: string | undefined): void {
    this.#sessions.delete(sessionId);
    this.abandon(sessionId);
  }

  #read(text: string): void {
    const [first = '', ...rest] = text.split('\0');
    this.#unfinished.push(first);
    for (const next of rest) {
      const message: Message = JSON.parse(this.#unfinished.join(''));
      this.#unfinished = [next];
      this.#receive(message);
    }
  }

  #receive({ id, sessionId, method, params, result, error }: Message): void {
    if (method) this.#sessions.get(sessionId)?.emit(method, params);
    if (id === undefined) return;
    const pending = this.#pending.get(id);
    this.#pending.delete(id);
    if (error) pending?.reject(new Error(error.message));
    else pending?.resolve(result);
  }
}

export class DevToolsSession {
  readonly #pipe: DevToolsPipe;
  readonly #id: string | undefined;
  readonly #events: EventEmitter;

  constructor(pipe: DevToolsPipe, id?: string) {
    this.#pipe = pipe;
    this.#id = id;
    this.#events = pipe.begin(id);
  }

  // The browser answers each command in the shape that the protocol declares for it.
  readonly send = ((method: string, params?: unknown) =>
    this.#pipe.request(this.#id, method, params)) as CDPSession['send'];

  /** Sends a command that has no meaning any more when its page has gone. */
  readonly tell: (...command: Parameters<CDPSession['send']>) => void = (method, params) => {
    this.#pipe.request(this.#id, method, params).catch(() => {});
  };

  on<Event extends keyof CDPEvents>(event: Event, listener: (params: CDPEvents[Event]) => void): Unsubscribe {
    this.#events.on(event, listener);
    return () => void this.#events.off(event, listener);
  }

  abandonRequests(): void {
    this.#pipe.abandon(this.#id);
  }

  end(): void {
    this.#pipe.end(this.#id);
  }
}
