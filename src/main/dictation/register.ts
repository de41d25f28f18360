// Dictation: from the key that starts it to the words in the user's field.
import { platform } from '../../platform/current.ts';
import type { Unsubscribe } from '../../shared/basics/emitter.ts';
import { offlineStore, setHabitSource, setPauseReadSink } from '../speech/cleanup/pieces/slots.ts';
import { activities, dictationInFlight, isDictating } from '../core/lifecycle/activity.ts';
import { onIncognito } from '../core/store/incognito.ts';
import { onCloudBack } from '../speech/transcription/cloud/health.ts';
import { getSettings } from '../core/store/settings.ts';
import { queueAudio } from '../core/telemetry/outbox/audio-queue.ts';
import { cardDictation } from '../shell/feedback/card/slots.ts';
import { dictationKeys, noteKeys, quilletKey } from '../shell/hotkeys/slots.ts';
import { dictationInMenus } from '../shell/menus/menu-slots.ts';
import { lastFocusContext, onPillPageLost } from '../shell/panels/bar/bar-window.ts';
import { feedbackBranch } from './branches/feedback.ts';
import { registerDictationHandlers } from './handlers.ts';
import { chooseDictationLanguage } from '../speech/transcription/language/language-pin.ts';
import { onLocalReady } from '../speech/transcription/offline/recogniser.ts';
import { usualLanguage } from './language/languages.ts';
import {
  forgetDraft,
  noteFailedPiece,
  noteGoodPiece,
  registerOfflineSession,
  resolveFailedPiece,
} from './pending/drafts.ts';
import { forgetUnfinishedDictations, retryKeptSoon, stopOfflineRecovery } from './pending/sweep.ts';
import { keepUnfinishedPieces } from './pending/unfinished.ts';
import { forgetTurns } from './release/turns.ts';
import { cancelActiveRecording, resetDictationState } from './session/endings.ts';
import { recoveryLanded } from './session/failure-notice.ts';
import { startHandsFree, stopHandsFree, upgradeToHandsFree } from './session/hands-free.ts';
import {
  noteKeyPressed,
  noteKeyReleased,
  quilletKeyPressed,
  quilletKeyReleased,
} from './session/purpose-keys.ts';
import {
  startCommandDictation,
  startDictation,
  stopDictation,
  toggleDictation,
} from './session/start-stop.ts';
import { dictationState, forgetDictationState } from './session/state.ts';
import { spokenBranches } from './slots.ts';

export { startOfflineRecovery } from './pending/sweep.ts';

let subscriptions: Unsubscribe[] = [];

function reportActivity(): void {
  activities.fill('dictationRequested', () => dictationState.dictationRequested);
  activities.fill('recording', () => dictationState.recordingActive);
  activities.fill('handsFree', () => dictationState.handsFreeActive);
  activities.fill('transcribing', () => dictationState.activeTranscription !== null);
  lastFocusContext.fill(() => dictationState.lastFocusContext);
}

function takeKeysAndMenus(): void {
  dictationKeys.fill({
    start: startDictation,
    stop: stopDictation,
    cancel: cancelActiveRecording,
    startCommand: startCommandDictation,
    startHandsFree,
    stopHandsFree,
    upgradeToHandsFree,
  });
  noteKeys.fill({ noteKeyPressed, noteKeyReleased });
  quilletKey.fill({ quilletKeyPressed, quilletKeyReleased });
  dictationInMenus.fill({
    isRecording: isDictating,
    start: startDictation,
    stop: stopDictation,
    lastTranscript: () => dictationState.lastTranscript,
    chooseLanguage: chooseDictationLanguage,
  });
  cardDictation.fill({ toggleDictation });
}

function servePieceSessions(): void {
  offlineStore.fill({
    registerOfflineSession,
    noteGoodPiece,
    noteFailedPiece,
    resolveFailedPiece,
    forgetDraft,
  });
  setHabitSource(() => usualLanguage(getSettings()));
  setPauseReadSink((id, audio, mimeType, durationMs) => queueAudio(audio, mimeType, durationMs, id));
}

function resetIfInFlight(reason: string): void {
  if (dictationInFlight()) resetDictationState(reason);
}

/** The key that is held will be let go while nobody watches. What was said until now is handed in. */
function endBeforeSleep(): void {
  if (dictationState.handsFreeActive) stopHandsFree('the computer goes to sleep, or is locked');
  else stopDictation();
}

export function watchForSleep(): void {
  const { power } = platform();
  subscriptions.push(power.on('suspend', endBeforeSleep), power.on('lock-screen', endBeforeSleep));
}

export function registerDictation(): void {
  registerDictationHandlers();
  reportActivity();
  takeKeysAndMenus();
  servePieceSessions();
  spokenBranches.fill('feedback', feedbackBranch);
  subscriptions = [
    onPillPageLost(resetIfInFlight),
    onIncognito(forgetUnfinishedDictations),
    onCloudBack(retryKeptSoon),
    onLocalReady(retryKeptSoon),
  ];
}

export function stopDictationService(): void {
  for (const unsubscribe of subscriptions.splice(0)) unsubscribe();
  keepUnfinishedPieces();
  stopOfflineRecovery();
  recoveryLanded();
  forgetDictationState();
  forgetTurns();
}
