// Runs a few jobs at a time, in the order they came.
export class JobQueue {
  readonly #most: number;
  readonly #waiting: (() => void)[] = [];
  readonly #idle: (() => void)[] = [];
  #running = 0;

  constructor(most: number) {
    this.#most = most;
  }

  get running(): number {
    return this.#running;
  }

  /** Whether jobs wait for a place. */
  get hasWaiting(): boolean {
    return this.#waiting.length > 0;
  }

  async run<Result>(job: () => Promise<Result>): Promise<Result> {
    // Whoever ends hands its place on, so that nobody who comes later can slip in before those who wait.
    if (this.#running < this.#most) this.#running++;
    else await new Promise<void>((resolve) => void this.#waiting.push(resolve));
    try {
      return await job();
    } finally {
      const next = this.#waiting.shift();
      if (next) next();
      else if (--this.#running === 0) for (const resolve of this.#idle.splice(0)) resolve();
    }
  }

  /** Resolves once nothing runs or waits. */
  async drain(): Promise<void> {
    if (this.#running > 0) await new Promise<void>((resolve) => void this.#idle.push(resolve));
  }
}
