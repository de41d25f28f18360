// The worker in which documents are parsed, so that a large or hostile file never holds or crashes the main process.
import { MINUTE_MS, type Timer } from '../../../shared/basics/time.ts';
import { WorkerClient, WorkerError } from '../../core/workers/client.ts';
import type { DocumentsApi } from './documents.worker.ts';

const START_TIMEOUT_MS = 15_000;
const READ_TIMEOUT_MS = 3 * MINUTE_MS;
const IDLE_MS = MINUTE_MS;

const worker = new WorkerClient<DocumentsApi>('documents');
let started: Promise<unknown> | undefined;
let idleTimer: Timer | undefined;
let waiting = 0;

/** Every request that is still waiting fails. The next one starts a new worker. */
export function shutdownPdfReader(): void {
  clearTimeout(idleTimer);
  worker.stop();
}

function start(): Promise<unknown> {
  return worker.request('ready', undefined, START_TIMEOUT_MS).catch((error: unknown) => {
    if (!(error instanceof WorkerError) || error.reason !== 'timeout') throw error;
    worker.stop();
    throw new Error('the PDF reader did not start');
  });
}

function inPlainWords(error: unknown, kind: string): unknown {
  if (!(error instanceof WorkerError)) return error;
  if (error.reason === 'failed') return new Error(error.message || `the ${kind} could not be read`);
  return new Error(
    error.reason === 'timeout' ? `reading the ${kind} took too long` : `the ${kind} reader stopped`,
  );
}

export async function askDocumentWorker<Operation extends keyof DocumentsApi>(
  operation: Operation,
  input: Parameters<DocumentsApi[Operation]>[0],
  /** What it is, for the reason of a failure. */
  kind = 'PDF',
): Promise<Awaited<ReturnType<DocumentsApi[Operation]>>> {
  clearTimeout(idleTimer);
  waiting++;
  try {
    if (!worker.isRunning) started = start();
    await started;
    return await worker.request(operation, input, READ_TIMEOUT_MS);
  } catch (error) {
    throw inPlainWords(error, kind);
  } finally {
    if (--waiting === 0) idleTimer = setTimeout(shutdownPdfReader, IDLE_MS).unref();
  }
}
