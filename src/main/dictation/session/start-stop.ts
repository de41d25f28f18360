// Asking the bar to record and to stop, with the watchdogs that keep a silent recorder from blocking the hotkey.
import type { DictationPurpose } from '../../../shared/panels/bar.ts';
import { dictationInFlight, isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { captureSelection } from '../../shell/delivery/selection.ts';
import { refreshLibraryIfStale } from '../../language/lexicon/library/sync.ts';
import { closeAgentMicrophone } from '../../shell/hotkeys/dispatch/agent-microphone.ts';
import { sendToPill } from '../../shell/panels/bar/bar-window.ts';
import { raiseOwnChrome } from '../../shell/panels/floating/floating-window.ts';
import { endCinema } from '../../shell/panels/floating/opacity.ts';
import { warmConnection } from '../../speech/transcription/cloud/warm-up.ts';
import { spokenBranches } from '../slots.ts';
import { resetDictationState } from './endings.ts';
import { gateOpen, passesGate } from './gate.ts';
import { beginRequest, stopRequest } from './request.ts';
import { clearDictationWatchdog, clearStopWatchdog, dictationState } from './state.ts';
import { holdMedia } from './surroundings.ts';

const log = logger('dictation');
const commandLog = logger('command');

const DICTATION_CONFIRM_TIMEOUT_MS = 6000;
const STOP_CONFIRM_TIMEOUT_MS = 10_000;

function armDictationWatchdog(): void {
  clearDictationWatchdog();
  dictationState.startWatchdog = setTimeout(() => {
    const { dictationRequested, recordingActive, handsFreeActive } = dictationState;
    if (!dictationRequested || recordingActive || handsFreeActive) return;
    log.warn(
      `no recording started within ${DICTATION_CONFIRM_TIMEOUT_MS}ms — clearing the request so the hotkey keeps working`,
    );
    resetDictationState('the recording never started');
  }, DICTATION_CONFIRM_TIMEOUT_MS);
}

function armStopWatchdog(): void {
  clearStopWatchdog();
  dictationState.stopWatchdog = setTimeout(() => {
    if (!dictationInFlight()) return;
    log.warn(
      `the recorder never answered the stop within ${STOP_CONFIRM_TIMEOUT_MS}ms — clearing the state so the hotkey keeps working`,
    );
    resetDictationState('the recorder never answered the stop');
  }, STOP_CONFIRM_TIMEOUT_MS);
}

function openMicrophone(purpose: DictationPurpose): void {
  holdMedia();
  // What is dictated is not meant for the agent too, which gets what it was told so far.
  closeAgentMicrophone('a dictation has begun');
  warmConnection();
  sendToPill('recording:push-start', purpose, dictationState.requests);
}

/** The bar names the `purpose`. */
export function startDictation(purpose: DictationPurpose = 'type'): void {
  if (!passesGate()) return;
  armDictationWatchdog();
  refreshLibraryIfStale();
  endCinema();
  raiseOwnChrome();
  void beginRequest();
  openMicrophone(purpose);
}

async function readSelection(): Promise<string> {
  const selection = await captureSelection();
  commandLog.info(selection ? `${selection.length} characters selected` : 'nothing selected');
  return selection;
}

/** The words are an instruction for the selected text. */
export function startCommandDictation(): void {
  // With nobody to carry it out, the instruction would be typed over the selection.
  if (!spokenBranches.get('commandMode') || !passesGate()) return;
  dictationState.commandModeActive = true;
  // Copying presses keys, so it waits until the focus has been read.
  dictationState.pendingSelection = beginRequest().then(readSelection, readSelection);
  openMicrophone('command');
}

/** The bar answers by handing in its recording. */
export function stopDictation(): void {
  if (!isDictating()) return;
  stopRequest();
  dictationState.stopRequestedAt = Date.now();
  clearDictationWatchdog();
  armStopWatchdog();
  sendToPill('recording:push-stop');
}

/** For a microphone button in a window that shows a refusal by itself. */
export function toggleDictation(): 'started' | 'stopped' | 'refused' {
  if (isDictating()) {
    stopDictation();
    return 'stopped';
  }
  if (!gateOpen()) return 'refused';
  startDictation();
  return 'started';
}
