// The global hook for X. Its library holds connections to the X server from the moment it is loaded, and Xlib ends the
// process that it is in when the server goes. In a process of its own it takes nothing along, and the program can quit
// in order.
import { EventEmitter } from 'node:events';
import { WorkerClient } from '../../../core/workers/client.ts';
import type { GlobalHook } from './library.ts';

export interface HookWorker {
  start: (input: undefined) => void;
  stop: (input: undefined) => void;
}

export type HookNotice = [name: string, event: unknown];

export class HookProcess extends EventEmitter implements GlobalHook {
  readonly #worker = new WorkerClient<HookWorker, HookNotice>('keyboard-hook');
  readonly onLost = this.#worker.onExit;

  constructor() {
    super();
    this.#worker.onNotice(([name, event]) => this.emit(name, event));
  }

  start(): Promise<void> {
    return this.#worker.request('start', undefined);
  }

  /** The process stays for the next start, which then loses no key that it has yet to report. */
  stop(): void {
    if (this.#worker.isRunning) this.#worker.request('stop', undefined).catch(() => {});
  }
}
