// What every kind of dictation begins and ends with. Between the two, a key that is pressed ends it.
import { isDictating } from '../../core/lifecycle/activity.ts';
import { voiceCoding } from '../slots.ts';
import { captureFocusContext } from './focus-capture.ts';
import {
  clearHandsFreeTimers,
  clearStopWatchdog,
  dictationState,
  type DictationRequest,
  type FocusCapture,
} from './state.ts';
import { showDictationPill } from './surroundings.ts';

/** Marks the dictation as requested, and starts reading the focus. */
export function noteRequest(): Promise<FocusCapture> {
  dictationState.dictationRequested = true;
  // The last words are still written when this dictation is cancelled.
  dictationState.activeTranscription = null;
  // A stop that no recording followed must not count as this dictation's.
  dictationState.stopRequestedAt = 0;
  const capture = captureFocusContext();
  dictationState.pendingCapture = capture;
  return capture;
}

/** Also while the last words are being written. The bar then shows this dictation. */
export function beginRequest(): Promise<FocusCapture> {
  dictationState.requests++;
  // What the bar last reported was the recording before this one.
  dictationState.recordingActive = false;
  const capture = noteRequest();
  showDictationPill(capture);
  return capture;
}

/** Whatever were left set here would make the next dictation a command, a note or a code request. */
function endRequest(): DictationRequest {
  if (dictationState.dictationRequested) dictationState.lastDictationEndedAt = Date.now();
  const request = {
    number: dictationState.requests,
    commandMode: dictationState.commandModeActive,
    noteKind: dictationState.noteModeActive,
    isForCode: voiceCoding.current?.quilletKeyArmed() ?? false,
    capture: dictationState.pendingCapture,
    selection: dictationState.pendingSelection,
  };
  dictationState.dictationRequested = false;
  dictationState.handsFreeActive = false;
  clearHandsFreeTimers();
  dictationState.commandModeActive = false;
  dictationState.noteModeActive = null;
  voiceCoding.current?.disarmQuilletKey();
  dictationState.pendingCapture = null;
  dictationState.pendingSelection = null;
  return request;
}

/** For a stop. The next dictation may be asked for before the bar has handed this one in, and does not mix with it. */
export function stopRequest(): void {
  dictationState.stoppedRequests.push(endRequest());
}

function waitFor(requests: DictationRequest[]): void {
  dictationState.stoppedRequests = requests;
  if (requests.length === 0) clearStopWatchdog();
}

/** For the recording that the bar hands in. */
export function takeRequest(): DictationRequest {
  const [oldest, ...others] = dictationState.stoppedRequests;
  waitFor(others);
  return oldest ?? endRequest();
}

/** The bar hands in its recordings in their order, so those before this one held nothing. */
export function forgetRequestsBefore(number: number): void {
  waitFor(dictationState.stoppedRequests.filter((request) => request.number >= number));
}

/** For a recording that is never handed in. */
export function dropLatestRequest(): void {
  if (isDictating()) endRequest();
  else waitFor(dictationState.stoppedRequests.slice(0, -1));
}

export function dropRequests(): void {
  endRequest();
  waitFor([]);
}
