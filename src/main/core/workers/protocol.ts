// The messages between a `WorkerClient` and the worker that it started.
import type { ConsoleMethod } from '../log/line-text.ts';
import { type Sayable } from '../../../shared/language/said.ts';

/** A worker's operations: each takes one plain value and answers with one. */
export type WorkerApi<Api> = { [Operation in keyof Api]: (input: never) => unknown };

export interface WorkerRequest {
  id: number;
  operation: string;
  input: unknown;
}

export type WorkerMessage<Notice = unknown> =
  | { id: number; result: unknown }
  | { id: number; error: Sayable }
  | { notice: Notice }
  | { logged: ConsoleMethod; text: string };
