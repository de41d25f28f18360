// JSON-RPC 2.0 with a tool server over its standard input and output, a message a line.
import { abortError } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { asRecord, asString, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { ServerProcess } from '../launch/server-process.ts';
import { lineReader } from './line-reader.ts';

export interface StdioTexts {
  timedOut(method: string, seconds: number): Sayable;
  /** For an error without a message. */
  refused(error: unknown): string;
}

/** The request was sent, and nobody knows what became of it. */
export class Unanswered extends SaidError {}

interface Pending {
  resolve(result: unknown): void;
  reject(error: Error): void;
  /** Nothing ends it any more but its answer. */
  settle(): void;
}

export class StdioClient {
  readonly #process: ServerProcess;
  readonly #texts: StdioTexts;
  readonly #onWriteFailed: (error: unknown) => void;
  readonly #pending = new Map<number, Pending>();
  #lastId = 0;

  /** A request that could not be written waits for its time-out, or for the end of the server. */
  constructor(process: ServerProcess, texts: StdioTexts, onWriteFailed: (error: unknown) => void = () => {}) {
    this.#process = process;
    this.#texts = texts;
    this.#onWriteFailed = onWriteFailed;
    process.output?.setEncoding('utf8').on(
      'data',
      lineReader((line) => this.#receive(line)),
    );
  }

  request(
    method: string,
    params: UnknownRecord | undefined,
    timeoutMs: number,
    signal?: AbortSignal,
  ): Promise<unknown> {
    if (signal?.aborted) return Promise.reject(abortError());
    return new Promise((resolve, reject) => {
      const id = ++this.#lastId;
      const giveUp = (error: Error) => {
        this.#take(id);
        this.notify('notifications/cancelled', { requestId: id, reason: error.message });
        reject(error);
      };
      const cancel = () => giveUp(abortError());
      const timer = setTimeout(
        () => giveUp(new Unanswered(this.#texts.timedOut(method, Math.round(timeoutMs / SECOND_MS)))),
        timeoutMs,
      );
      signal?.addEventListener('abort', cancel);
      const settle = () => {
        clearTimeout(timer);
        signal?.removeEventListener('abort', cancel);
      };
      this.#pending.set(id, { resolve, reject, settle });
      this.#send({ jsonrpc: '2.0', id, method, params });
    });
  }

  #take(id: number): Pending | undefined {
    const pending = this.#pending.get(id);
    this.#pending.delete(id);
    pending?.settle();
    return pending;
  }

  notify(method: string, params?: UnknownRecord): void {
    this.#send({ jsonrpc: '2.0', method, params });
  }

  /** Ends every request that is still waiting. */
  failAll(why: Sayable): void {
    for (const id of this.#pending.keys()) this.#take(id)?.reject(new Unanswered(why));
  }

  #send(message: UnknownRecord): void {
    try {
      this.#process.write(`${JSON.stringify(message)}\n`);
    } catch (error) {
      this.#onWriteFailed(error);
    }
  }

  #receive(line: string): void {
    // Servers also print what is not meant for us.
    const message = asRecord(parseJson(line));
    // A line with a method asks or tells something, whatever its id.
    if (typeof message.id !== 'number' || 'method' in message) return;
    const pending = this.#take(message.id);
    if (!pending) return;
    const { error } = message;
    if (error) pending.reject(new Error(asString(asRecord(error).message) || this.#texts.refused(error)));
    else pending.resolve(message.result);
  }
}
