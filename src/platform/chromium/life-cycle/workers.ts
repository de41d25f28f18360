// The built workers, as child processes that end with the program.
import path from 'node:path';
import type { WorkerOptions, WorkerProcess, Workers } from '../../workers.ts';
import { forkWorker } from '../node-worker.ts';

export class ChromiumWorkers implements Workers {
  readonly #root: string;
  readonly #running = new Set<WorkerProcess>();

  constructor(root: string) {
    this.#root = root;
  }

  spawn(name: string, options?: WorkerOptions): WorkerProcess {
    const worker = forkWorker(path.join(this.#root, 'dist/chromium', `${name}.worker.js`), options);
    this.#running.add(worker);
    worker.onExit(() => this.#running.delete(worker));
    return worker;
  }

  killAll(): void {
    for (const worker of this.#running) worker.kill();
  }
}
