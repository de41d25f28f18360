// Lets a worker fetch a model from the hub as it loads it: by our proxy, and on hold while a dictation uploads.
import { outsideAddress } from '../../../../core/net/addresses.ts';
import { proxyInForce } from '../../../../core/net/register.ts';
import type { HubAccess } from '../worker/hub-access.ts';
import { localDownloadsHeld, onLocalDownloadsHeld } from './holds.ts';

interface FetchingWorker {
  readonly isRunning: boolean;
  request(operation: 'hold', held: boolean): Promise<unknown>;
}

/** Starts the worker's process at once. `stopped` is the error when it ends before it was asked to load. */
export async function throughHub<T>(
  worker: FetchingWorker,
  stopped: string,
  load: (hub: HubAccess) => Promise<T>,
): Promise<T> {
  const starting = worker.request('hold', localDownloadsHeld());
  const stopRelaying = onLocalDownloadsHeld((held) => {
    // A worker that has ended fails the load, which says all there is to say.
    if (worker.isRunning) worker.request('hold', held).catch(() => {});
  });
  try {
    const [proxy] = await Promise.all([proxyInForce(), starting]);
    if (!worker.isRunning) throw new Error(stopped);
    return await load({ origin: outsideAddress('modelHub'), proxy });
  } finally {
    stopRelaying();
  }
}
