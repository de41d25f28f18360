// Worker processes, for models and whatever else would hold the event loop.
import type { Readable } from 'node:stream';
import type { Unsubscribe } from '../shared/basics/emitter.ts';

/** Messages are structured clones: typed arrays cross as they are. */
export interface WorkerProcess {
  readonly pid: number | undefined;
  /** What it prints, when `pipes` asked for it. Otherwise it goes where the program's own output goes. */
  readonly output: { stdout: Readable; stderr: Readable } | null;
  post(message: unknown): void;
  onMessage(listener: (message: unknown) => void): Unsubscribe;
  /** Also told when the process could not be started. */
  onExit(listener: (code: number | null) => void): Unsubscribe;
  kill(): void;
}

export interface WorkerOptions {
  args?: string[];
  /** Over this process's environment. An undefined variable is taken away. */
  env?: Record<string, string | undefined>;
  /** What the system calls the process. */
  serviceName?: string;
  pipes?: boolean;
}

export interface Workers {
  /** Starts `<name>.worker.ts`, wherever in the project it lies. A worker never outlives the program. */
  spawn(name: string, options?: WorkerOptions): WorkerProcess;
}
