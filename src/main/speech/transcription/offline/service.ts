// Gets a model running: downloads it when need be, and has another stand in meanwhile.
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { fallbackLocalModel, findLocalModel } from '../../../../shared/transcription/local-models.ts';
import type { LocalStatus } from '../../../../shared/transcription/local-status.ts';
import { logger } from '../../../core/log/logger.ts';
import { cancelDownloads, downloadLocalModel, fetchingModel } from './download/downloads.ts';
import { localProgress } from './download/progress.ts';
import { affordable } from './fit.ts';
import { downloadedModels, localDiskFacts, localModelDownloaded, localPartialBytes } from './model-folder.ts';
import {
  hasPendingJobs,
  localLoading,
  localReady,
  noteLocalError,
  recogniserState,
  runModel,
  stopRecogniser,
} from './recogniser.ts';

const log = logger('local');

const SWITCH_WAIT_MS = 30_000;
const SWITCH_POLL_MS = 200;

/** Ends at shutdown, so that a download which finishes late starts no process. */
let lifetime = new AbortController();

export function online(): boolean {
  return platform().network.isOnline();
}

export function localCanStart(): boolean {
  return localReady() || localLoading() || downloadedModels().length > 0;
}

export function localStatus(): LocalStatus {
  const { model, error } = recogniserState();
  const progress = localProgress();
  const downloading = fetchingModel() || (progress ? model : '');
  return { ready: localReady(), model, error, progress, downloaded: downloadedModels(), downloading };
}

/** A change of the model fails the jobs of the one before it, so it lets them end. */
async function runWhenIdle(id: string, signal: AbortSignal): Promise<void> {
  const giveUpAt = Date.now() + SWITCH_WAIT_MS;
  while (hasPendingJobs() && Date.now() < giveUpAt) await sleep(SWITCH_POLL_MS);
  if (!signal.aborted) runModel(id);
}

async function downloadThenRun(id: string, signal: AbortSignal): Promise<void> {
  try {
    await downloadLocalModel(id);
    await runWhenIdle(id, signal);
  } catch (error) {
    if (signal.aborted) return;
    noteLocalError(errorMessage(error));
    log.error(`could not download ${id}: ${errorMessage(error)}`);
  }
}

/** Returns at once. `localStatus` tells how it goes. */
export function warmLocal(wanted?: string): void {
  const { id, download } = findLocalModel(wanted);
  if (localModelDownloaded(id)) return void runWhenIdle(id, lifetime.signal);
  const fallback = fallbackLocalModel(id, downloadedModels());
  // The runtime fetches a model without a download list as it loads it, which takes a connection.
  if (!download) return runModel(fallback && !online() ? fallback : id);

  if (fallback) runModel(fallback);
  if (fetchingModel()) return;
  if (affordable(id, { ...localDiskFacts(), partial: { [id]: localPartialBytes(id) } })) {
    void downloadThenRun(id, lifetime.signal);
  } else {
    noteLocalError('There is not enough free space or memory on this computer for this offline model.');
    log.warn(`not downloading ${id}: it does not fit on this machine`);
  }
}

export async function shutdownLocal(): Promise<void> {
  lifetime.abort();
  lifetime = new AbortController();
  stopRecogniser();
  await cancelDownloads();
}
