// Gets offline dictation ready without being asked: picks the model that fits, downloads it, and retries by itself.
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { sentenceOf } from '../../../../../shared/basics/failures.ts';
import { SYSTEM_TROUBLES } from '../../../../../shared/basics/plain-trouble.ts';
import { MINUTE_MS, type Timer } from '../../../../../shared/basics/time.ts';
import { resolveChoice } from '../../../../../shared/language/languages.ts';
import { said, type Sayable } from '../../../../../shared/language/said.ts';
import type { Settings } from '../../../../../shared/settings/settings.ts';
import { LOCAL_MODELS } from '../../../../../shared/transcription/local-models.ts';
import { outsideAddress } from '../../../../core/net/addresses.ts';
import { logger } from '../../../../core/log/logger.ts';
import { getSettings, setSettings } from '../../../../core/store/settings.ts';
import { downloadLocalModel } from '../download/downloads.ts';
import { localDownloadsHeld, onLocalDownloadsHeld } from '../download/holds.ts';
import { onLocalProgress } from '../download/progress.ts';
import { bytesToCome, chooseSpeechModel, GIB, MIB } from '../fit.ts';
import { downloadedModels, localDiskFacts, localPartialBytes } from '../model-folder.ts';
import { online } from '../service.ts';
import { publishFailure, publishOffline, publishStatus } from './status.ts';
import { provisionVoices } from './voices.ts';

const log = logger('offline');

/** After the first, second, third and every later failure in a row. */
const BACKOFF_MS = [2, 10, 30, 60].map((minutes) => minutes * MINUTE_MS);
const OFFLINE_RETRY_MS = MINUTE_MS;

type Reason = 'launch' | 'onboarding' | 'retry';

interface ModelOutcome {
  /** Why it did not arrive. */
  failure: Sayable | null;
  /** What a failed download still needs of the disk. */
  reservedBytes: number;
}

const NOTHING_LEFT: ModelOutcome = { failure: null, reservedBytes: 0 };

let run: Promise<void> | undefined;
let failuresInARow = 0;
let retry: Timer | undefined;

function retryIn(ms: number | undefined): void {
  clearTimeout(retry);
  retry = setTimeout(() => void startOfflineProvisioning('retry'), ms).unref();
}

const modelHost = () => new URL(outsideAddress('modelHub')).host;

const isConnectionTrouble = (why: Sayable) =>
  why === SYSTEM_TROUBLES.offline || why === SYSTEM_TROUBLES.failed;

function tellFailure(missing: 'model' | 'voice', why: Sayable): void {
  publishFailure(
    missing,
    isConnectionTrouble(why) ? said('{host} cannot be reached.', { host: modelHost() }) : why,
  );
}

function endAsFailed(missing: 'model' | 'voice', why: Sayable): void {
  tellFailure(missing, why);
  retryIn(BACKOFF_MS[failuresInARow++] ?? BACKOFF_MS.at(-1));
}

function everythingIsHere(settings: Settings): boolean {
  return settings.transcription === 'cloud' || downloadedModels().length > 0;
}

/** Why it failed, or null. */
async function downloadInView(model: string): Promise<Sayable | null> {
  let percent = 0;
  const show = () => publishStatus(localDownloadsHeld() ? 'paused' : 'downloading', percent);
  const subscriptions = [
    onLocalDownloadsHeld(show),
    onLocalProgress((progress) => {
      if (!progress?.total) return;
      percent = (progress.loaded / progress.total) * 100;
      show();
    }),
  ];
  show();
  try {
    await downloadLocalModel(model);
    return null;
  } catch (error) {
    log.warn(`the speech model download stopped: ${errorMessage(error)}`);
    return sentenceOf(error);
  } finally {
    for (const unsubscribe of subscriptions) unsubscribe();
  }
}

function saveChoice(localModel: string): void {
  try {
    setSettings({ localModel });
  } catch (error) {
    log.warn('could not save the offline model choice:', error);
  }
}

/** Null when no model fits. */
async function provisionSpeechModel(settings: Settings, reason: Reason): Promise<ModelOutcome | null> {
  if (settings.transcription === 'cloud') return NOTHING_LEFT;
  const partial = Object.fromEntries(LOCAL_MODELS.map(({ id }) => [id, localPartialBytes(id)]));
  const facts = {
    ...localDiskFacts(),
    partial,
    current: settings.localModel,
    downloaded: downloadedModels(),
  };
  const { model, download, changeSetting, why } = chooseSpeechModel(facts);
  const room = `${Math.round(facts.freeBytes / MIB)}MB free, ${Math.round(facts.totalRamBytes / GIB)}GB memory`;
  log.info(`${reason}: speech model ${model ?? 'none'} — ${why} (${room})`);

  if (!model) return null;
  if (changeSetting) saveChoice(model);
  const failure = download ? await downloadInView(model) : null;
  return failure === null ? NOTHING_LEFT : { failure, reservedBytes: bytesToCome(model, facts) };
}

function readableSettings(): Settings | null {
  return orElse(getSettings, null);
}

async function provision(reason: Reason): Promise<void> {
  const settings = readableSettings();
  if (!settings) return;
  publishStatus('checking');
  if (!online()) {
    log.info('no connection — the offline download will start when there is one');
    retryIn(OFFLINE_RETRY_MS);
    return everythingIsHere(settings) ? publishStatus('ready') : publishOffline();
  }

  const model = await provisionSpeechModel(settings, reason);
  if (!model) return publishStatus('no-space');
  // The voices take their time to fail, and nothing is being downloaded for dictation meanwhile.
  if (model.failure !== null) tellFailure('model', model.failure);
  // Whoever has turned speech off is not made to download it. The reader fetches its voice when it is first used.
  const languages = settings.agentVoice ? resolveChoice(settings.language).languages : [];
  const voices = await provisionVoices(languages, model.reservedBytes);
  if (model.failure !== null) return endAsFailed('model', model.failure);
  if (voices.failure !== null) return endAsFailed('voice', voices.failure);
  failuresInARow = 0;
  publishStatus(everythingIsHere(settings) || !voices.skipped ? 'ready' : 'no-space');
}

/** Shares a run that is in progress. Never rejects. `reason` only goes to the log. */
export function startOfflineProvisioning(reason: Reason): Promise<void> {
  run ??= provision(reason)
    .catch((error: unknown) => {
      log.warn('provisioning failed:', error);
      endAsFailed('model', sentenceOf(error));
    })
    .finally(() => (run = undefined));
  return run;
}

/** A run in progress ends when its download is cancelled. */
export async function stopProvisioning(): Promise<void> {
  await run;
  clearTimeout(retry);
  failuresInARow = 0;
}
