// Gets the Kokoro model loaded: fetched when it is missing, and fetched again when it is damaged.
import { statfs } from 'node:fs/promises';
import { errorMessage, type OkResult } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, joined, type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import type { VoiceStatus } from '../../../../shared/speech/voice-status.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import type { DownloadEvent } from '../worker/protocol.ts';
import {
  clearKokoroCache,
  isKokoroWhole,
  KOKORO_MODEL,
  kokoroCache,
  kokoroFault,
  kokoroModelFile,
  leastBytes,
  megabytes,
  noteKokoroWhole,
} from './voice-cache.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import {
  kokoroLoaded,
  loadInProcess,
  onVoiceDownload,
  restartVoiceProcess,
  stopVoiceProcess,
} from './voice-process.ts';
import { reportVoiceProgress } from './voice-progress.ts';

const log = logger('tts');

const PASSES = 3;
const BETWEEN_PASSES_MS = SECOND_MS;
const COOL_DOWN_MS = MINUTE_MS;

/** The model is somewhat larger than the least that is taken for one. */
const ROOM_FOR_LEAST = 1.3;

const VOICE_READY = said('Voice ready.');

const CORRUPT = /protobuf|failed to load model|load model from|invalid model|unexpected end|corrupt/i;
const NETWORK =
  /fetch failed|network|enotfound|econn|etimedout|socket|terminated|locate file|trying to load file/i;
const NO_SPACE = /enospc|no space/i;

let loading: Promise<boolean> | undefined;
let lastFailure: { at: number; message: string } | undefined;
/** Ends at shutdown, so that no further pass starts a process. */
let lifetime = new AbortController();

export function voiceStatus(): VoiceStatus {
  const bytes = sizeOf(kokoroModelFile());
  const loaded = kokoroLoaded();
  const size = megabytes(bytes);
  if (bytes === 0) {
    const message = said('Not downloaded yet — about 330 MB, once.');
    return { state: 'missing', loaded, megabytes: 0, message };
  }
  const fault = kokoroFault();
  // The file grows while it arrives.
  if (fault && loading)
    return { state: 'missing', loaded, megabytes: size, message: said('Downloading the voice…') };
  if (fault) {
    const message =
      bytes < leastBytes.kokoro
        ? said('The download did not finish. It will try again by itself.')
        : said('Needs downloading again — {reason}.', { reason: fault });
    return { state: 'damaged', loaded, megabytes: size, message };
  }
  const message = said(
    loaded
      ? 'Downloaded and loaded ({size} MB). It works offline.'
      : 'Downloaded ({size} MB). It works offline.',
    { size },
  );
  return { state: 'ready', loaded, megabytes: size, message };
}

export function kokoroLoading(): boolean {
  return loading !== undefined;
}

/** Only Windows has a voice that can take its place. */
function untilThen(what: Said): Said {
  return joined([
    what,
    said(isWindows() ? 'Until then the Windows voice is used.' : 'Until then nothing is read aloud.'),
  ]);
}

/** Why the last load failed, for the user. */
export function voiceFailure(): Said {
  const message = lastFailure?.message;
  if (!message) return untilThen(said('The voice could not be loaded.'));
  if (NETWORK.test(message))
    return untilThen(said('Could not download the voice — check the connection and try again.'));
  if (CORRUPT.test(message))
    return untilThen(said('The downloaded voice was damaged and is being fetched again.'));
  if (NO_SPACE.test(message))
    return said('There is not enough disk space for the voice (it needs about 330 MB).');
  log.warn(`shown to the user in plain words: ${message}`);
  return untilThen(said('The voice could not be loaded. It will try again by itself.'));
}

function reportDownload({ status, progress, loaded = 0, total = 0 }: DownloadEvent): void {
  if (status === 'download' || status === 'initiate') reportVoiceProgress(said('Downloading the voice…'));
  if (status !== 'progress' || progress === undefined) return;
  const percent = clamp(Math.round(progress), 0, 100);
  reportVoiceProgress(
    total > 0
      ? said('Downloading the voice — {percent}% ({loaded} of {total} MB)', {
          percent,
          loaded: megabytes(loaded),
          total: megabytes(total),
        })
      : said('Downloading the voice — {percent}%', { percent }),
  );
}

async function loadOnce(): Promise<void> {
  const stopReporting = sizeOf(kokoroModelFile()) > 0 ? undefined : onVoiceDownload(reportDownload);
  try {
    const request = { cacheDir: kokoroCache(), modelId: KOKORO_MODEL };
    const { ms, threads } = await loadInProcess(request, !isKokoroWhole());
    lastFailure = undefined;
    noteKokoroWhole();
    log.info(`the voice loaded in ${ms}ms on ${threads} threads`);
    reportVoiceProgress(VOICE_READY);
  } finally {
    stopReporting?.();
  }
}

async function replaceCache(text: Said): Promise<void> {
  reportVoiceProgress(text);
  await clearKokoroCache();
}

/** Makes ready for the next try. */
async function recoverFrom(message: string, pass: number, signal: AbortSignal): Promise<void> {
  if (CORRUPT.test(message)) {
    log.warn(`the voice model is unusable: ${message}`);
    await restartVoiceProcess('the cached voice model was unusable');
    return replaceCache(said('The downloaded voice was damaged. Fetching it again…'));
  }
  log.warn(`pass ${pass} of loading the voice failed: ${message}`);
  reportVoiceProgress(said('The download was interrupted. Trying again…'));
  // The runtime remembers what it could not fetch.
  await restartVoiceProcess('the voice model did not load');
  await sleep(BETWEEN_PASSES_MS, signal);
}

/** A download that ran out of room would end the voice's process, and begin again until nothing else had any. */
async function refuseFullDisk(): Promise<void> {
  if (sizeOf(kokoroModelFile()) > 0) return;
  const disk = await statfs(dataPath()).catch(() => null);
  // Some drives do not tell their size.
  if (disk?.blocks && disk.bavail * disk.bsize < leastBytes.kokoro * ROOM_FOR_LEAST)
    throw new Error('no space is left for the voice');
}

async function dropFaultyCache(): Promise<void> {
  const fault = kokoroFault();
  if (!fault) return;
  log.warn(`${fillPlaceholders(fault)} — deleting it and downloading again`);
  await replaceCache(said('The downloaded voice was incomplete. Fetching it again…'));
}

const reasonOf = (error: unknown) => errorMessage(error) || 'the voice model could not be loaded';

/** Throws what the last pass failed with. */
async function loadInPasses(signal: AbortSignal): Promise<void> {
  for (let pass = 1; ; pass++) {
    await dropFaultyCache();
    try {
      return await loadOnce();
    } catch (error) {
      if (signal.aborted || pass === PASSES) throw error;
      await recoverFrom(reasonOf(error), pass, signal);
    }
  }
}

async function load(signal: AbortSignal): Promise<boolean> {
  reportVoiceProgress(said('Starting…'));
  try {
    await refuseFullDisk();
    await loadInPasses(signal);
    return true;
  } catch (error) {
    if (signal.aborted) return false;
    const message = reasonOf(error);
    lastFailure = { at: Date.now(), message };
    await restartVoiceProcess('there is no voice model');
    log.warn(`the voice is unavailable: ${message}`);
    reportVoiceProgress(voiceFailure());
    return false;
  }
}

/** Shares a load under way. Unless forced, it is not tried again for a minute after a failure. Never rejects. */
export function loadKokoro(force: boolean): Promise<boolean> {
  if (kokoroLoaded()) return Promise.resolve(true);
  if (!loading && !force && lastFailure && Date.now() - lastFailure.at < COOL_DOWN_MS)
    return Promise.resolve(false);
  loading ??= load(lifetime.signal).finally(() => (loading = undefined));
  return loading;
}

export async function warmVoice(): Promise<OkResult<Sayable>> {
  return (await loadKokoro(true))
    ? { ok: true, message: VOICE_READY }
    : { ok: false, message: voiceFailure() };
}

export async function stopKokoro(reason: string): Promise<void> {
  lifetime.abort();
  lifetime = new AbortController();
  lastFailure = undefined;
  stopVoiceProcess(reason);
  await loading;
}
