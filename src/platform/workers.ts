// Worker processes, for models and whatever else would hold the event loop.
import type { Unsubscribe } from '../shared/basics/emitter.ts';

/** Messages are structured clones: typed arrays cross as they are. */
export interface WorkerProcess {
  readonly pid: number | undefined;
  post(message: unknown): void;
  onMessage(listener: (message: unknown) => void): Unsubscribe;
  /** Also told when the process could not be started. */
  onExit(listener: (code: number | null) => void): Unsubscribe;
  kill(): void;
}

export interface WorkerOptions {
  args?: string[];
  /** Added to this process's environment. */
  env?: Record<string, string>;
}

export interface Workers {
  /** Starts `<name>.worker.ts`, wherever in the project it lies. A worker never outlives the program. */
  spawn(name: string, options?: WorkerOptions): WorkerProcess;
}
