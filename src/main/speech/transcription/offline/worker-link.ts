// The main process's end of a recogniser worker, as far as loading a model goes.
import { LOCAL_DTYPE } from '../../../../shared/transcription/local-models.ts';
import type { ByteProgress } from '../../../../shared/transcription/local-status.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { throughHub } from './download/through-hub.ts';
import { localModelDir, localModelDownloaded } from './model-folder.ts';
import type { RecogniserApi } from './worker/protocol.ts';

export const RECOGNISER_STOPPED = 'the local recogniser stopped';

export type RecogniserWorker = WorkerClient<RecogniserApi, ByteProgress>;

export function newRecogniserWorker(): RecogniserWorker {
  return new WorkerClient('recogniser');
}

/** Starts the worker's process at once. A model that is not whole on disk is fetched by the runtime as it loads. */
export function loadModel(worker: RecogniserWorker, model: string): Promise<void> {
  const request = { model, cacheDir: localModelDir(), dtype: LOCAL_DTYPE } as const;
  if (localModelDownloaded(model)) return worker.request('load', request);
  return throughHub(worker, RECOGNISER_STOPPED, (hub) => worker.request('load', { ...request, hub }));
}
