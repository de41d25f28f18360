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
import {
  dropLatestRequest,
  dropRequests,
  forgetRequestsBefore,
  noteRequest,
  stopRequest,
} from './request.ts';
import { abortLiveSession, clearDictationWatchdog, dictationState, type FocusCapture } from './state.ts';
import { maybeHideBar, releaseMedia } from './surroundings.ts';

const log = logger('dictation');

function setRecordingActive(active: boolean): void {
  dictationState.recordingActive = active;
  duckAlarm.current?.(active);
}

/** `request` is the latest that the bar had heard of when the recording began. */
export function recorderStarted(request = dictationState.requests): void {
  captureRecordingPrivacy();
  warmLocalCorrect();
  // Loaded while the user speaks, and not when they are waiting for the first paste.
  if (!isWindows()) inputLibrary();
  setRecordingActive(true);
  clearDictationWatchdog();
  abortLiveSession();
  dictationState.liveSessionAbort = new AbortController();
  forgetRequestsBefore(request);
  // It may have been stopped before this report of its start came.
  const [stopped] = dictationState.stoppedRequests;
  if (!stopped && !isDictating()) adoptRecording();
  void (stopped?.capture ?? dictationState.pendingCapture)?.then(keepPasswordsPrivate);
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

/** By a click on the bar, say. Where a key ended it, the main process knows. */
export function recorderFinished(request = dictationState.requests): void {
  if (isDictating() && request >= dictationState.requests) stopRequest();
}

/** After all recordings were dealt with, or when the recorder gave up. `request` is the latest that it had heard of. */
export function recorderStopped(request = dictationState.requests): void {
  setRecordingActive(false);
  keepUnfinishedPieces();
  dropCopies();
  // The next recording has been asked for since, and is about to begin.
  if (request < dictationState.requests) return forgetRequestsBefore(request + 1);
  clearDictationWatchdog();
  dropRequests();
  void releaseMedia();
  maybeHideBar();
}

/** For a recorder that is silent or gone. Words that were already handed in are still delivered, and pieces are kept. */
export function resetDictationState(reason: string): void {
  log.warn(`state reset — ${reason}`);
  clearDictationWatchdog();
  dropRequests();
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

/** Nothing is left of the dictation, on its way to text or on disk. */
function discardRecording(): void {
  dictationState.activeTranscription?.abort();
  dictationState.activeTranscription = null;
  abortLiveSession();
  setRecordingActive(false);
  discardUnfinishedPieces();
  dropCopies();
}

/** Of the latest dictation nothing is delivered or kept. `notify` is false when the bar itself asked. */
export function cancelActiveRecording(notify = true): void {
  clearDictationWatchdog();
  const wasHandsFree = dictationState.handsFreeActive;
  dropLatestRequest();
  // Else the bar has yet to hand in the one before, whose pieces have to stay.
  if (dictationState.stoppedRequests.length === 0) discardRecording();
  // Before the end of hands-free, on which the bar would hand its recording in.
  if (notify) sendToPill('recording:cancel');
  if (wasHandsFree) sendToPill('recording:hf-stop');
  void releaseMedia();
  maybeHideBar();
}
