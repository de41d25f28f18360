// The one recogniser process: started with a model, kept warm, and handed jobs.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { abortError, errorMessage } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import type { ByteProgress } from '../../../../shared/transcription/local-status.ts';
import { logger } from '../../../core/log/logger.ts';
import { explainLoadFailure } from '../../../core/machine/native-runtime.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { WorkerError } from '../../../core/workers/client.ts';
import { fetchingModel } from './download/downloads.ts';
import { publishProgress } from './download/progress.ts';
import type { JobResult, Phrase } from './worker/protocol.ts';
import { loadModel, newRecogniserWorker, RECOGNISER_STOPPED, type RecogniserWorker } from './worker-link.ts';

const log = logger('local');

const READY_POLL_MS = 100;
/** How long a waiting caller gives a process to appear. */
const NO_PROCESS_WAIT_MS = 1000;

let running: { worker: RecogniserWorker; ready: boolean } | undefined;
/** Stays after the process has ended. */
let loadingModel = '';
let lastError = '';
const pendingJobs = new Set<symbol>();
const inTurn = oneAtATime();
const arrivals = new Emitter<[]>();

/** Told when a model has been loaded and can transcribe. */
export const onLocalReady = arrivals.on;

export function localReady(): boolean {
  return running?.ready === true;
}

export function localLoading(): boolean {
  return running?.ready === false;
}

export function loadedLocalModel(): string {
  return localReady() ? loadingModel : '';
}

export function hasPendingJobs(): boolean {
  return pendingJobs.size > 0;
}

export function recogniserState(): { model: string; error: string } {
  return { model: loadingModel, error: lastError };
}

export function noteLocalError(message: string): void {
  lastError = message;
}

/** A download's progress matters more than that of a model loading beside it. */
function showLoadProgress(progress: ByteProgress | null): void {
  if (!fetchingModel()) publishProgress(progress);
}

/** Fails every pending job. */
export function stopRecogniser(): void {
  if (localLoading()) showLoadProgress(null);
  running?.worker.stop();
  running = undefined;
}

async function start(model: string): Promise<void> {
  const started = { worker: newRecogniserWorker(), ready: false };
  running = started;
  loadingModel = model;
  lastError = '';
  started.worker.onNotice(showLoadProgress);
  // An exit during the load fails the load.
  started.worker.onExit(() => started.ready && stopRecogniser());
  try {
    await loadModel(started.worker, model);
    if (running !== started) return;
    started.ready = true;
    showLoadProgress(null);
    log.info(`${model} loaded and warm`);
    arrivals.emit();
  } catch (error) {
    if (running !== started) return;
    lastError = explainLoadFailure(errorMessage(error));
    log.error(`worker: ${lastError}`);
    // Left up, it would count as loading for ever, and this model would never be tried again.
    stopRecogniser();
  }
}

/** Replaces a process that runs another model. */
export function runModel(model: string): void {
  if (running && loadingModel === model) return;
  stopRecogniser();
  void start(model);
}

export async function whenLocalReady(ms: number, signal?: AbortSignal): Promise<boolean> {
  const startedAt = Date.now();
  const waitedTooLong = () => Date.now() - startedAt > (running ? ms : Math.min(ms, NO_PROCESS_WAIT_MS));
  while (!localReady() && !signal?.aborted && !waitedTooLong()) await sleep(READY_POLL_MS);
  return localReady();
}

function enabledLanguages(): string[] {
  try {
    return resolveChoice(getSettings().language).languages;
  } catch {
    // The recogniser then chooses among all that it knows.
    return [];
  }
}

/** Whether the offline recogniser works on something, or is about to. */
export function localWorking(): boolean {
  return hasPendingJobs() || localLoading();
}

/**
 * A null language is chosen among the user's. `languageNow` is asked when the clip's turn comes, so that it can follow
 * from the clip before. There is no time limit: a decode always ends, or its process does.
 */
export async function readLocally(
  pcm: Float32Array,
  languageNow: () => string | null,
  signal?: AbortSignal,
  expected?: Phrase,
): Promise<Pick<JobResult, 'text' | 'language'>> {
  if (signal?.aborted) throw abortError();
  if (!running?.ready) throw new Error('the local recogniser is not ready');
  const { worker } = running;
  const id = Symbol('job');
  const withdrawal = Promise.withResolvers<never>();
  const withdraw = () => withdrawal.reject(abortError());

  pendingJobs.add(id);
  signal?.addEventListener('abort', withdraw);
  try {
    const job = inTurn(() => {
      if (signal?.aborted) throw abortError();
      if (running?.worker !== worker) throw new Error(RECOGNISER_STOPPED);
      const language = languageNow();
      return worker.request('transcribe', {
        pcm,
        language,
        candidates: language ? null : enabledLanguages(),
        expected,
      });
    });
    const { text, language, ms } = await Promise.race([job, withdrawal.promise]);
    log.info(`transcribed in ${ms}ms`);
    return { text, language };
  } catch (error) {
    throw error instanceof WorkerError && error.reason !== 'failed' ? new Error(RECOGNISER_STOPPED) : error;
  } finally {
    pendingJobs.delete(id);
    signal?.removeEventListener('abort', withdraw);
  }
}

export async function transcribeLocally(
  pcm: Float32Array,
  language: string | null,
  signal?: AbortSignal,
): Promise<string> {
  return (await readLocally(pcm, () => language, signal)).text;
}
