// The main process's end of a recogniser worker, as far as loading a model goes.
import { LOCAL_DTYPE } from '../../../../shared/transcription/local-models.ts';
import type { ByteProgress } from '../../../../shared/transcription/local-status.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { proxyInForce } from '../../../core/net/register.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import { localDownloadsHeld, onLocalDownloadsHeld } from './download/holds.ts';
import { localModelDir, localModelDownloaded } from './model-folder.ts';
import type { RecogniserApi } from './worker/protocol.ts';

export const RECOGNISER_STOPPED = 'the local recogniser stopped';

export type RecogniserWorker = WorkerClient<RecogniserApi, ByteProgress>;

export function newRecogniserWorker(): RecogniserWorker {
  return new WorkerClient('recogniser');
}

/** Starts the worker's process at once. A model that is not whole on disk is fetched by the runtime as it loads. */
export async function loadModel(worker: RecogniserWorker, model: string): Promise<void> {
  const request = { model, cacheDir: localModelDir(), dtype: LOCAL_DTYPE } as const;
  if (localModelDownloaded(model)) return worker.request('load', request);

  const starting = worker.request('hold', localDownloadsHeld());
  const stopRelaying = onLocalDownloadsHeld((held) => {
    // A worker that has ended fails the load, which says all there is to say.
    if (worker.isRunning) worker.request('hold', held).catch(() => {});
  });
  try {
    const [proxy] = await Promise.all([proxyInForce(), starting]);
    if (!worker.isRunning) throw new Error(RECOGNISER_STOPPED);
    await worker.request('load', { ...request, hub: { origin: outsideAddress('modelHub'), proxy } });
  } finally {
    stopRelaying();
  }
}
