// The one voice process, and whether it has the Kokoro model.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { abortError } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { logger } from '../../../core/log/logger.ts';
import { WorkerClient, WorkerError } from '../../../core/workers/client.ts';
import { throughHub } from '../../transcription/offline/download/through-hub.ts';
import type {
  DownloadEvent,
  LoadRequest,
  SpeakRequest,
  VoiceApi,
  VoiceClip,
  VoiceNotice,
} from '../worker/protocol.ts';

const log = logger('tts');

const worker = new WorkerClient<VoiceApi, VoiceNotice>('voice');
const downloads = new Emitter<[DownloadEvent]>();

/** One at a time, so that what a hush made stale is never ahead of the next words. */
const inTurn = oneAtATime();

let hasKokoro = false;
let stopReason = '';

export const onVoiceDownload = downloads.on;

worker.onNotice((notice) => {
  if ('download' in notice) downloads.emit(notice.download);
  else logger('voice').warn(notice.warning);
});
worker.onExit((code) => {
  hasKokoro = false;
  stopReason = `the voice process exited (${code ?? 'killed'})`;
  log.warn(stopReason);
});

export function kokoroLoaded(): boolean {
  return hasKokoro && worker.isRunning;
}

export function voiceProcessId(): number | undefined {
  return worker.pid;
}

/** Fails whatever is waiting, with the reason. The next request starts another process. */
export function stopVoiceProcess(reason: string): void {
  if (!worker.isRunning) return;
  log.info(`stopping the voice process: ${reason}`);
  hasKokoro = false;
  stopReason = reason;
  worker.stop();
}

/** Once what is being said is done. */
export function restartVoiceProcess(reason: string): Promise<void> {
  return inTurn(() => stopVoiceProcess(reason));
}

/** In place of the worker's own error, says why the process ended. */
async function orStopReason<T>(work: Promise<T>): Promise<T> {
  try {
    return await work;
  } catch (error) {
    throw error instanceof WorkerError && error.reason !== 'failed' ? new Error(stopReason) : error;
  }
}

/** With `mayFetch`, the runtime downloads what is missing. */
export async function loadInProcess(
  request: LoadRequest,
  mayFetch: boolean,
): Promise<{ ms: number; threads: number }> {
  const load = mayFetch
    ? throughHub(worker, 'the voice process stopped', (hub) => worker.request('load', { ...request, hub }))
    : worker.request('load', request);
  const loaded = await orStopReason(load);
  hasKokoro = worker.isRunning;
  return loaded;
}

/** Rejects with an abort error when nobody wants the words any more by the time that their turn comes. */
export function synthesise(request: SpeakRequest, isWanted = () => true): Promise<VoiceClip> {
  return inTurn(() => {
    if (!isWanted()) throw abortError();
    return orStopReason(worker.request('speak', request));
  });
}
