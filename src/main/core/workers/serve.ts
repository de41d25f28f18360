// The worker's half: answers requests by id.
import { parentPort } from '../../../platform/parent-port.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { SaidError } from '../../../shared/basics/failures.ts';
import { type ConsoleMethod, lineText } from '../log/line-text.ts';
import type { WorkerApi, WorkerMessage, WorkerRequest } from './protocol.ts';

const LOGS_BY: readonly ConsoleMethod[] = ['log', 'warn', 'error'];

/** Serves `api` to the main process. The returned function tells it something unasked, such as progress. */
export function serveWorker<Api extends WorkerApi<Api>, Notice = never>(api: Api): (notice: Notice) => void {
  const port = parentPort();
  const post = (message: WorkerMessage<Notice>) => port.post(message);

  async function answer({ id, operation, input }: WorkerRequest): Promise<void> {
    try {
      post({ id, result: await Reflect.apply(Reflect.get(api, operation), api, [input]) });
    } catch (error) {
      post({ id, error: error instanceof SaidError ? error.said : errorMessage(error) });
    }
  }

  // The main process writes the log file, and prints what is logged.
  for (const method of LOGS_BY)
    console[method] = (...values: unknown[]) => post({ logged: method, text: lineText(values) });

  // Only our own `WorkerClient` holds the other end of the port.
  port.onMessage((message) => void answer(message as WorkerRequest));
  return (notice) => post({ notice });
}
