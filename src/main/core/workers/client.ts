// The main process's half of a worker: started on demand, asked by id, and never left with a request hanging.
import { platform } from '../../../platform/current.ts';
import type { WorkerOptions, WorkerProcess } from '../../../platform/workers.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { SaidError } from '../../../shared/basics/failures.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { WorkerApi, WorkerMessage, WorkerRequest } from './protocol.ts';

export class WorkerError extends SaidError {
  readonly reason: 'failed' | 'timeout' | 'exited' | 'stopped' | 'not-started';

  constructor(reason: WorkerError['reason'], message: Sayable) {
    super(message);
    this.name = 'WorkerError';
    this.reason = reason;
  }
}

interface Pending {
  resolve(result: unknown): void;
  reject(error: WorkerError): void;
  timer: Timer | undefined;
}

export class WorkerClient<Api extends WorkerApi<Api>, Notice = never> {
  readonly #name: string;
  readonly #options: WorkerOptions;
  readonly #pending = new Map<number, Pending>();
  readonly #notices = new Emitter<[Notice]>();
  readonly #exits = new Emitter<[code: number | null]>();
  #process: WorkerProcess | undefined;
  #lastId = 0;

  readonly onNotice = this.#notices.on;
  /** Told when the worker ends by itself, not when it is stopped. */
  readonly onExit = this.#exits.on;

  constructor(name: string, options: WorkerOptions = {}) {
    this.#name = name;
    this.#options = options;
  }

  get isRunning(): boolean {
    return this.#process !== undefined;
  }

  get pid(): number | undefined {
    return this.#process?.pid;
  }

  /** Starts the worker when none runs. Rejects with a `WorkerError`. */
  request<Operation extends keyof Api & string>(
    operation: Operation,
    input: Parameters<Api[Operation]>[0],
    timeoutMs?: number,
  ): Promise<Awaited<ReturnType<Api[Operation]>>> {
    return new Promise((resolve, reject) => {
      const worker = (this.#process ??= this.#start());
      const id = ++this.#lastId;
      const giveUp = () =>
        this.#take(id)?.reject(
          new WorkerError('timeout', `The ${this.#name} worker did not answer in time.`),
        );
      const timer = timeoutMs === undefined ? undefined : setTimeout(giveUp, timeoutMs);
      this.#pending.set(id, { resolve, reject, timer });
      worker.post({ id, operation, input } satisfies WorkerRequest);
    });
  }

  stop(): void {
    this.#process?.kill();
    this.#forget(new WorkerError('stopped', `The ${this.#name} worker was stopped.`));
  }

  #start(): WorkerProcess {
    const worker = platform().workers.spawn(this.#name, this.#options);
    // Only our own `serveWorker` holds the other end of the port.
    worker.onMessage(
      (message) => this.#process === worker && this.#receive(message as WorkerMessage<Notice>),
    );
    worker.onExit((code) => {
      if (this.#process !== worker) return;
      this.#forget(new WorkerError('exited', `The ${this.#name} worker exited (${code ?? 'killed'}).`));
      this.#exits.emit(code);
    });
    return worker;
  }

  #receive(message: WorkerMessage<Notice>): void {
    if ('notice' in message) this.#notices.emit(message.notice);
    else if ('logged' in message) console[message.logged](message.text);
    else if ('error' in message) this.#take(message.id)?.reject(new WorkerError('failed', message.error));
    else this.#take(message.id)?.resolve(message.result);
  }

  #take(id: number): Pending | undefined {
    const pending = this.#pending.get(id);
    this.#pending.delete(id);
    clearTimeout(pending?.timer);
    return pending;
  }

  #forget(error: WorkerError): void {
    this.#process = undefined;
    for (const id of this.#pending.keys()) this.#take(id)?.reject(error);
  }
}
