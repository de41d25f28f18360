// The ways a dictation is left: the recorder's own report, a cancel, and a reset.
import { inputLibrary } from '../../core/input/input-library.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { isWindows } from '../../core/machine/os.ts';
import { captureRecordingPrivacy, keepRecordingPrivate } from '../../core/store/incognito.ts';
import { sendToPill, setPillActive } from '../../shell/panels/bar/bar-window.ts';
import { warmLocalCorrect } from '../../language/text/grammar/local-correct.ts';
import { dropCopies } from '../pending/running-copy.ts';
import { discardUnfinishedPieces, keepUnfinishedPieces } from '../pending/unfinished.ts';
import { duckAlarm } from '../slots.ts';
import { passesGate } from './gate.ts';
import { dropRequest, endRequest, noteRequest } from './request.ts';
import {
  abortLiveSession,
  clearDictationWatchdog,
  clearStopWatchdog,
  dictationState,
  type FocusCapture,
} from './state.ts';
import { maybeHideBar, releaseMedia } from './surroundings.ts';

const log = logger('dictation');

function setRecordingActive(active: boolean): void {
  dictationState.recordingActive = active;
  duckAlarm.current?.(active);
}

export function recorderStarted(): void {
  captureRecordingPrivacy();
  warmLocalCorrect();
  // Loaded while the user speaks, and not when they are waiting for the first paste.
  if (!isWindows()) inputLibrary();
  setRecordingActive(true);
  clearDictationWatchdog();
  clearStopWatchdog();
  abortLiveSession();
  dictationState.liveSessionAbort = new AbortController();
  const { pendingCapture, stoppedRequest } = dictationState;
  // A recording that was stopped before this report of its start came is still to be handed in.
  if (pendingCapture) dictationState.stoppedRequest = null;
  else if (!stoppedRequest) adoptRecording();
  void (dictationState.pendingCapture ?? stoppedRequest?.capture)?.then(keepPasswordsPrivate);
}

/** What is spoken into a password box arrives there, and stays nowhere else. */
function keepPasswordsPrivate({ focus, target }: FocusCapture): void {
  if (focus?.isPassword || target?.isPassword) keepRecordingPrivate();
}

/** A click on the bar starts the recorder with no request before it. */
function adoptRecording(): void {
  if (!passesGate()) return cancelActiveRecording();
  void noteRequest();
}

/** After the recording was dealt with, or when the recorder gave up. `request` is the latest that it had heard of. */
export function recorderStopped(request = dictationState.requests): void {
  setRecordingActive(false);
  dictationState.lastDictationEndedAt = Date.now();
  keepUnfinishedPieces();
  dropCopies();
  clearStopWatchdog();
  dictationState.stoppedRequest = null;
  // The next recording has been asked for since, and is about to begin.
  if (request < dictationState.requests) return;
  clearDictationWatchdog();
  dropRequest();
  void releaseMedia();
  maybeHideBar();
}

/** For a recorder that is silent or gone. Words that were already handed in are still delivered, and pieces are kept. */
export function resetDictationState(reason: string): void {
  log.warn(`state reset — ${reason}`);
  clearDictationWatchdog();
  clearStopWatchdog();
  dropRequest();
  setRecordingActive(false);
  if (dictationState.activeTranscription) log.info('a transcription is still under way — letting it finish');
  dictationState.activeTranscription = null;
  keepUnfinishedPieces();
  dropCopies();
  abortLiveSession();
  void releaseMedia();
  sendToPill('recording:reset');
  setPillActive(false);
}

/** The bar has yet to hand in the last recording, which stays. */
function cancelNext(): void {
  endRequest();
  sendToPill('recording:cancel');
  void releaseMedia();
}

/** Nothing is delivered or kept. `notify` is false when the bar itself asked. */
export function cancelActiveRecording(notify = true): void {
  clearDictationWatchdog();
  if (notify && isDictating() && dictationState.stoppedRequest) return cancelNext();
  const wasHandsFree = dictationState.handsFreeActive;
  dropRequest();
  dictationState.activeTranscription?.abort();
  dictationState.activeTranscription = null;
  abortLiveSession();
  setRecordingActive(false);
  discardUnfinishedPieces();
  dropCopies();
  // Before the end of hands-free, on which the bar would hand its recording in.
  if (notify) sendToPill('recording:cancel');
  if (wasHandsFree) sendToPill('recording:hf-stop');
  void releaseMedia();
  maybeHideBar();
}
