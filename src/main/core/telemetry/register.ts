// Telemetry: everything that is uploaded and is not a feature's own request. See docs/shell/telemetry.md.
import { platform } from '../../../platform/current.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { authHeader, collectingNow } from '../account/api-call.ts';
import { account } from '../account/credentials.ts';
import { accountEvents, signedIn, waitingUploads } from '../account/slots.ts';
import { uploadsAtQuit } from '../lifecycle/slots.ts';
import { onProblemLogged } from '../log/log-file.ts';
import { apiOrigin } from '../net/addresses.ts';
import { getSettings, onSettingsSaved } from '../store/settings.ts';
import { discardPairs, setPairConsent } from './correction-pairs.ts';
import { emit } from './events.ts';
import { configureImprovement, discardImprovement, stopImprovement } from './improvement/queue.ts';
import { discardQueuedAudio } from './outbox/audio-queue.ts';
import { configureEvents } from './outbox/connection.ts';
import { drainBeforeQuit } from './outbox/drain.ts';
import { claimOutbox, discardQueue, startEvents, stopEvents } from './outbox/lifecycle.ts';
import { pendingRunIds } from './outbox/run-queue.ts';
import { flushSettingsChanged, noteLogLine, setSignalAppVersion, setSignalSink } from './signals/signals.ts';
import { startSkillLedger, stopSkillLedger } from './skill-ledger.ts';
import { setUsageSink } from './usage.ts';

let stopReadingLog: Unsubscribe | undefined;
let stopFollowingConsent: Unsubscribe | undefined;

/** Before this, every report is dropped. It comes early, so that other features can report as they register. */
export function registerTelemetry(): void {
  configureEvents({ apiOrigin, auth: authHeader, collecting: collectingNow });
  setPairConsent(() => collectingNow().audio);
  setUsageSink((payload) => emit('feature.used', payload));
  setSignalAppVersion(platform().app.version);
  setSignalSink(emit);
  accountEvents.fill(({ type, payload }) => emit(type, payload));
  waitingUploads.fill({ discardQueue, discardQueuedAudio, discardDataset: discardPairs });
  signedIn.fill(claimOutbox);
  uploadsAtQuit.fill({ pending: () => pendingRunIds().length > 0, drain: drainBeforeQuit });
}

export function startTelemetry(): void {
  configureImprovement({
    apiOrigin,
    enabled: () => collectingNow().events && getSettings().shareImprovementData !== false,
  });
  // At once: switched on again before the next upload, it would send what the user had withdrawn.
  stopFollowingConsent ??= onSettingsSaved((_settings, { shareImprovementData }) => {
    if (shareImprovementData === false) discardImprovement();
  });
  stopReadingLog ??= onProblemLogged(noteLogLine);
  const user = account();
  if (user) claimOutbox(user.id || user.email);
  startEvents();
  startSkillLedger();
}

export function stopTelemetry(): void {
  stopReadingLog?.();
  stopReadingLog = undefined;
  stopFollowingConsent?.();
  stopFollowingConsent = undefined;
  stopImprovement();
  stopSkillLedger();
  flushSettingsChanged();
  stopEvents();
}
