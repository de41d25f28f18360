// JSON-RPC 2.0 with a tool server over its standard input and output, a message a line.
import { asRecord, asString, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { ServerProcess } from '../launch/server-process.ts';
import { lineReader } from './line-reader.ts';

export interface StdioTexts {
  timedOut(method: string, seconds: number): string;
  /** For an error without a message. */
  refused(error: unknown): string;
}

interface Pending {
  resolve(result: unknown): void;
  reject(error: Error): void;
  timer: Timer;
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

  request(method: string, params: UnknownRecord | undefined, timeoutMs: number): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const id = ++this.#lastId;
      const giveUp = () => {
        this.#pending.delete(id);
        reject(new Error(this.#texts.timedOut(method, Math.round(timeoutMs / SECOND_MS))));
      };
      this.#pending.set(id, { resolve, reject, timer: setTimeout(giveUp, timeoutMs) });
      this.#send({ jsonrpc: '2.0', id, method, params });
    });
  }

  notify(method: string, params?: UnknownRecord): void {
    this.#send({ jsonrpc: '2.0', method, params });
  }

  /** Ends every request that is still waiting. */
  failAll(why: string): void {
    for (const { reject, timer } of this.#pending.values()) {
      clearTimeout(timer);
      reject(new Error(why));
    }
    this.#pending.clear();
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
    const pending = this.#pending.get(message.id);
    if (!pending) return;
    this.#pending.delete(message.id);
    clearTimeout(pending.timer);
    const { error } = message;
    if (error) pending.reject(new Error(asString(asRecord(error).message) || this.#texts.refused(error)));
    else pending.resolve(message.result);
  }
}
