// The worker in which documents are parsed, so that a large or hostile file never holds or crashes the main process.
import { plainTrouble } from '../../../shared/basics/plain-trouble.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { WorkerError } from '../../core/workers/client.ts';
import { IdleWorker } from '../../core/workers/idle-worker.ts';
import type { DocumentsApi } from './documents.worker.ts';

const worker = new IdleWorker<DocumentsApi>('documents', {
  startMs: MINUTE_MS,
  answerMs: 3 * MINUTE_MS,
  idleMs: MINUTE_MS,
});

/** Every request that is still waiting fails. The next one starts a new worker. */
export const shutdownPdfReader = worker.stop;

function inPlainWords(error: unknown, kind: string): unknown {
  if (!(error instanceof WorkerError)) return error;
  const reasons: Record<WorkerError['reason'], string> = {
    failed: plainTrouble(error.message) || `the ${kind} could not be read`,
    'not-started': `the ${kind} reader did not start`,
    timeout: `reading the ${kind} took too long`,
    exited: `the ${kind} reader stopped`,
    stopped: `the ${kind} reader stopped`,
  };
  return new Error(reasons[error.reason]);
}

export async function askDocumentWorker<Operation extends keyof DocumentsApi>(
  operation: Operation,
  input: Parameters<DocumentsApi[Operation]>[0],
  /** What it is, for the reason of a failure. */
  kind = 'PDF',
): Promise<Awaited<ReturnType<DocumentsApi[Operation]>>> {
  try {
    return await worker.ask(operation, input);
  } catch (error) {
    throw inPlainWords(error, kind);
  }
}
