// A worker that runs only while it is asked, and for a while after.
import type { Timer } from '../../../shared/basics/time.ts';
import { WorkerClient, WorkerError } from './client.ts';
import type { WorkerApi } from './protocol.ts';

/** Each such worker answers "ready" at once, so that a slow start is told from slow work. */
type ReadyApi<Api> = WorkerApi<Api> & { ready: (input: undefined) => true };

interface Patience {
  startMs: number;
  answerMs: number;
  /** How long it stays after its last answer. */
  idleMs: number;
}

export class IdleWorker<Api extends ReadyApi<Api>> {
  readonly #client: WorkerClient<Api>;
  readonly #patience: Patience;
  #started: Promise<unknown> | undefined;
  #idleTimer: Timer | undefined;
  #waiting = 0;

  constructor(name: string, patience: Patience) {
    this.#client = new WorkerClient<Api>(name);
    this.#patience = patience;
  }

  /** Every request that is still waiting fails. The next one starts the worker again. */
  stop = (): void => {
    clearTimeout(this.#idleTimer);
    this.#client.stop();
  };

  /** Rejects with a `WorkerError`. */
  async ask<Operation extends keyof Api & string>(
    operation: Operation,
    input: Parameters<Api[Operation]>[0],
  ): Promise<Awaited<ReturnType<Api[Operation]>>> {
    clearTimeout(this.#idleTimer);
    this.#waiting++;
    try {
      // Starting a process and handing it a long text each hold up this one, so they do not follow at once.
      if (!this.#client.isRunning) this.#started = this.#start();
      await this.#started;
      return await this.#client.request(operation, input, this.#patience.answerMs);
    } finally {
      if (--this.#waiting === 0) this.#idleTimer = setTimeout(this.stop, this.#patience.idleMs).unref();
    }
  }

  #start(): Promise<unknown> {
    return this.#client.request('ready', undefined, this.#patience.startMs).catch((error: unknown) => {
      if (!(error instanceof WorkerError) || error.reason !== 'timeout') throw error;
      this.#client.stop();
      throw new WorkerError('not-started', error.message);
    });
  }
}
