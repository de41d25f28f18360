// Speech to text, in the cloud or on this computer.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { liveLocalModel } from '../../../shared/transcription/local-models.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { getSettings } from '../../core/store/settings.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { resetCloudHealth } from './cloud/health.ts';
import { speechWarmer, timeSpeechConnections } from './cloud/warm-up.ts';
import { registerTranscriptionHandlers } from './handlers.ts';
import { resetRecentLanguage } from './language/early-arabic.ts';
import { localModelDownloaded } from './offline/model-folder.ts';
import { startOfflineProvisioning, stopProvisioning } from './offline/provision/provisioner.ts';
import { onProvisionStatus } from './offline/provision/status.ts';
import { localLoading, localReady } from './offline/recogniser.ts';
import { shutdownLocal } from './offline/service.ts';
import { onRouteDegraded, prepareLocal } from './transcribe.ts';
import { stopVoiceCheck } from './voice/somebody-speaks.ts';

export { applyLanguageScripts } from './language/language-scripts.ts';
export { chooseFirstRecogniser } from './offline/first-run.ts';

let subscriptions: Unsubscribe[] = [];

/** A model that is only chosen is not downloaded before it is needed. */
function followOfflineSettings(settings: Settings): void {
  const { transcription, localModel } = settings;
  if (transcription === 'local' || localModelDownloaded(liveLocalModel(localModel))) prepareLocal(settings);
}

export function registerTranscription(): void {
  registerTranscriptionHandlers();
  settingsEffects.fill('offlineRecogniser', followOfflineSettings);
}

/**
 * Where this computer is the only recogniser, dictations that were kept for want of a model are waiting for it. Only the model
 * counts: a voice that did not download leaves the whole set-up as failed.
 */
function loadOnArrival(): void {
  if (localReady() || localLoading()) return;
  const settings = getSettings();
  const isHere = () => localModelDownloaded(liveLocalModel(settings.localModel));
  if (settings.transcription === 'local' && isHere()) prepareLocal(settings);
}

export function startTranscription(): void {
  subscriptions = [
    onRouteDegraded((degraded) => broadcastAll('transcript:route', degraded)),
    onProvisionStatus(loadOnArrival),
  ];
  timeSpeechConnections();
  prepareLocal(getSettings());
}

export function provisionAtLaunch(): Promise<void> {
  return startOfflineProvisioning('launch');
}

export async function stopTranscription(): Promise<void> {
  for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
  speechWarmer().stop();
  stopVoiceCheck();
  resetCloudHealth();
  resetRecentLanguage();
  await Promise.all([shutdownLocal(), stopProvisioning()]);
}
