// The process that tells voices apart: started for a meeting or an enrolment, and ended when it has long been idle.
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { MINUTE_MS, type Timer } from '../../../../../shared/basics/time.ts';
import { logger } from '../../../../core/log/logger.ts';
import { WorkerClient } from '../../../../core/workers/client.ts';
import type { DiariserApi } from '../diarise.worker.ts';
import { cancelModelDownload, ensureModels, modelPaths } from './models.ts';

const log = logger('diarize');

const LOAD_MS = MINUTE_MS;
const IDLE_MS = 5 * MINUTE_MS;

/** Its models are loaded. A process that was started anew has none. */
let isReady = false;
let starting: Promise<boolean> | undefined;
let waiting = 0;
let isKept = false;
let idleTimer: Timer | undefined;

const worker = new WorkerClient<DiariserApi>('diarise', { serviceName: 'dorvane-diarize' });
worker.onExit((code) => {
  isReady = false;
  log.warn(`the diariser exited (${code ?? 'killed'})`);
});

async function startWorker(): Promise<boolean> {
  if (!(await ensureModels())) return false;
  try {
    const ms = await worker.request('load', modelPaths(), LOAD_MS);
    log.info(`models loaded in ${Math.round(ms)}ms`);
    isReady = true;
  } catch (error) {
    log.warn(`the models would not load: ${errorMessage(error)}`);
    stopWorker();
  }
  return isReady;
}

/** False when the models cannot be had, or do not load. */
export function ensureWorker(): Promise<boolean> {
  if (isReady) return Promise.resolve(true);
  starting ??= startWorker().finally(() => (starting = undefined));
  return starting;
}

export function diariserIsReady(): boolean {
  return isReady;
}

/** Fails without a worker that has its models. There is no time limit: many pieces may lie ahead of this one. */
export async function ask<Operation extends 'analyse' | 'enrol'>(
  operation: Operation,
  input: Parameters<DiariserApi[Operation]>[0],
): Promise<Awaited<ReturnType<DiariserApi[Operation]>>> {
  if (!isReady) throw new Error('the diariser is not running');
  clearTimeout(idleTimer);
  waiting++;
  try {
    return await worker.request(operation, input);
  } finally {
    waiting--;
  }
}

function stopWorker(): void {
  clearTimeout(idleTimer);
  isReady = false;
  worker.stop();
}

/** Ends the worker after a while, unless it is needed again. */
export function idleLater(): void {
  clearTimeout(idleTimer);
  idleTimer = setTimeout(() => {
    if (waiting === 0 && !isKept) stopWorker();
  }, IDLE_MS).unref();
}

/** A meeting keeps the worker to its end, however long nobody speaks. */
export function keepWorker(keep: boolean): void {
  isKept = keep;
  if (!keep) idleLater();
}

export function shutdownDiarizer(): void {
  cancelModelDownload();
  stopWorker();
}
