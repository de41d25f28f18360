// The signature generator, in a process of its own.
import { logger } from '../../../core/log/logger.ts';
import { WorkerClient } from '../../../core/workers/client.ts';
import type { SongSignerApi } from './song-signer.worker.ts';
import type { SongSignature } from './tag-request.ts';

const log = logger('song');

const LOAD_MS = 10_000;
const SIGN_MS = 5000;

export interface ShazamSigner {
  sign(samples: Float32Array, rate: number): Promise<SongSignature>;
}

let worker: WorkerClient<SongSignerApi> | undefined;
let loading: Promise<ShazamSigner | null> | undefined;

async function load(): Promise<ShazamSigner | null> {
  const client = new WorkerClient<SongSignerApi>('song-signer');
  worker = client;
  try {
    await client.request('load', undefined, LOAD_MS);
    return {
      async sign(samples, rate) {
        // It may have exited since.
        if (!client.isRunning) await client.request('load', undefined, LOAD_MS);
        return client.request('sign', { samples, rate }, SIGN_MS);
      },
    };
  } catch (error) {
    log.warn('the Shazam signer could not be loaded; the browser route will be used:', error);
    client.stop();
    return null;
  }
}

/** Loaded once; a failure is remembered too. */
export function loadSigner(): Promise<ShazamSigner | null> {
  return (loading ??= load());
}

export function stopSigner(): void {
  worker?.stop();
  worker = undefined;
  loading = undefined;
}
