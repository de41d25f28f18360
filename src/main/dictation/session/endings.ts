// The ways a dictation is left: the recorder's own report, a cancel, and a reset.
import { inputLibrary } from '../../core/input/input-library.ts';
import { logger } from '../../core/log/logger.ts';
import { isWindows } from '../../core/machine/os.ts';
import { captureRecordingPrivacy, keepRecordingPrivate } from '../../core/store/incognito.ts';
import { sendToPill, setPillActive } from '../../shell/panels/bar/bar-window.ts';
import { warmLocalCorrect } from '../../language/text/grammar/local-correct.ts';
import { forgetAllDrafts } from '../pending/drafts.ts';
import { dropCopies } from '../pending/running-copy.ts';
import { discardUnfinishedPieces, keepUnfinishedPieces } from '../pending/unfinished.ts';
import { duckAlarm, voiceCoding } from '../slots.ts';
import { captureFocusContext } from './focus-capture.ts';
import { passesGate } from './gate.ts';
import { leaveHandsFree, stopHandsFree } from './hands-free.ts';
import {
  abortLiveSession,
  clearDictationWatchdog,
  clearStopWatchdog,
  dictationState,
  type FocusCapture,
} from './state.ts';
import { maybeHideBar, releaseMedia } from './surroundings.ts';

const log = logger('dictation');

/** Whatever is left set here would make the next dictation a command, a note or a code request. */
function clearRequest(): void {
  dictationState.dictationRequested = false;
  dictationState.commandModeActive = false;
  dictationState.noteModeActive = null;
  dictationState.pendingCapture = null;
  dictationState.pendingSelection = null;
  voiceCoding.current?.disarmQuilletKey();
}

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
  if (!dictationState.pendingCapture) adoptRecording();
  void dictationState.pendingCapture?.then(keepPasswordsPrivate);
}

/** What is spoken into a password box arrives there, and stays nowhere else. */
function keepPasswordsPrivate({ focus, target }: FocusCapture): void {
  if (focus?.isPassword || target?.isPassword) keepRecordingPrivate();
}

/** A click on the bar starts the recorder with no request before it. */
function adoptRecording(): void {
  if (!passesGate()) return cancelActiveRecording();
  dictationState.pendingCapture = captureFocusContext();
}

/** After the recording was dealt with, or when the recorder gave up. `request` is the latest that it had heard of. */
export function recorderStopped(request = dictationState.requests): void {
  setRecordingActive(false);
  dictationState.lastDictationEndedAt = Date.now();
  keepUnfinishedPieces();
  dropCopies();
  clearStopWatchdog();
  // The next recording has been asked for since, and is about to begin.
  if (request < dictationState.requests) return;
  clearDictationWatchdog();
  clearRequest();
  // The bar's own Stop ends a hands-free recording too, and the mode would go on blocking the keys.
  leaveHandsFree();
  void releaseMedia();
  maybeHideBar();
}

/** For a recorder that is silent or gone. Words that were already handed in are still delivered, and pieces are kept. */
export function resetDictationState(reason: string): void {
  log.warn(`state reset — ${reason}`);
  clearDictationWatchdog();
  clearStopWatchdog();
  clearRequest();
  setRecordingActive(false);
  leaveHandsFree();
  if (dictationState.activeTranscription) log.info('a transcription is still under way — letting it finish');
  dictationState.activeTranscription = null;
  keepUnfinishedPieces();
  dropCopies();
  abortLiveSession();
  void releaseMedia();
  sendToPill('recording:reset');
  setPillActive(false);
}

/** Nothing is delivered or kept. `notify` is false when the bar itself asked. */
export function cancelActiveRecording(notify = true): void {
  clearDictationWatchdog();
  clearRequest();
  dictationState.activeTranscription?.abort();
  dictationState.activeTranscription = null;
  abortLiveSession();
  setRecordingActive(false);
  discardUnfinishedPieces();
  dropCopies();
  forgetAllDrafts();
  // Before the end of hands-free, on which the bar would hand its recording in.
  if (notify) sendToPill('recording:cancel');
  stopHandsFree('cancelled with Escape');
  void releaseMedia();
  maybeHideBar();
}
