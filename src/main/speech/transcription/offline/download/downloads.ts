// Downloads offline models, one at a time.
import { SECOND_MS } from '../../../../../shared/basics/time.ts';
import {
  findLocalModel,
  type LocalModel,
  type ModelFile,
} from '../../../../../shared/transcription/local-models.ts';
import type { ByteProgress } from '../../../../../shared/transcription/local-status.ts';
import { logger } from '../../../../core/log/logger.ts';
import { localModelDownloaded } from '../model-folder.ts';
import { loadModel, newRecogniserWorker } from '../worker-link.ts';
import { fetchFile } from './fetch-file.ts';
import { whileHeld } from './holds.ts';
import { publishProgress } from './progress.ts';

const log = logger('local');

const PROGRESS_EVERY_MS = 250;

type Report = (progress: ByteProgress) => void;

let inFlight: { id: string; done: Promise<void>; cancel: AbortController } | undefined;

/** The model that is being downloaded, or the empty text. */
export function fetchingModel(): string {
  return inFlight?.id ?? '';
}

async function fetchPinned(
  model: LocalModel,
  files: readonly ModelFile[],
  report: Report,
  signal: AbortSignal,
): Promise<void> {
  let loaded = 0;
  const onBytes = (count: number) => report({ loaded: (loaded += count), total: model.approxBytes });
  for (const file of files) await fetchFile(model, file, onBytes, signal);
}

/** The runtime fetches a model by loading it. That happens in a process of its own, so dictation can go on. */
async function fetchThroughRuntime({ id }: LocalModel, report: Report, signal: AbortSignal): Promise<void> {
  await whileHeld(signal);
  const worker = newRecogniserWorker();
  signal.addEventListener('abort', () => worker.stop());
  worker.onNotice(report);
  await loadModel(worker, id).finally(() => worker.stop());
  if (!localModelDownloaded(id)) throw new Error(`not every file of ${id} could be saved`);
}

async function download(model: LocalModel, signal: AbortSignal): Promise<void> {
  const startedAt = Date.now();
  let reportedAt = startedAt;
  function report(progress: ByteProgress): void {
    if (Date.now() - reportedAt <= PROGRESS_EVERY_MS) return;
    reportedAt = Date.now();
    publishProgress(progress);
  }

  publishProgress({ loaded: 0, total: model.approxBytes });
  if (model.download) await fetchPinned(model, model.download.files, report, signal);
  else await fetchThroughRuntime(model, report, signal);
  log.info(`downloaded ${model.id} in ${Math.round((Date.now() - startedAt) / SECOND_MS)}s`);
}

/** Resolves once the whole model is on disk. Waits for another model's download, and shares this model's. */
export async function downloadLocalModel(id: string): Promise<void> {
  const model = findLocalModel(id);
  if (localModelDownloaded(model.id)) return;
  if (inFlight?.id === model.id) return inFlight.done;
  if (inFlight) {
    const { done, cancel } = inFlight;
    await done.catch(() => cancel.signal.throwIfAborted());
    return downloadLocalModel(id);
  }
  const cancel = new AbortController();
  const done = download(model, cancel.signal).finally(() => {
    inFlight = undefined;
    publishProgress(null);
  });
  inFlight = { id: model.id, done, cancel };
  return done;
}

/** What has arrived is kept for the next launch. */
export async function cancelDownloads(): Promise<void> {
  inFlight?.cancel.abort();
  await inFlight?.done.catch(() => {});
}
