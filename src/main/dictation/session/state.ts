// The one dictation that the program runs at a time. Other features may read it; only this folder changes it.
import type { Timer } from '../../../shared/basics/time.ts';
import type { DeliveryOrigin, DeliveryTarget } from '../../../shared/focus/delivery.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';

/** Where a dictation was begun, and so where its words go back to. */
export interface FocusCapture {
  focus: FocusContext | null;
  target: DeliveryTarget | null;
  /** Absent when context awareness is off. */
  origin?: DeliveryOrigin;
}

/** What the session knows of a recording, for its release. */
export interface DictationRequest {
  /** As the bar was told it. */
  number: number;
  commandMode: boolean;
  noteKind: NoteKind | null;
  /** The voice-coding key started it. */
  isForCode: boolean;
  capture: Promise<FocusCapture> | null;
  selection: Promise<string> | null;
}

interface DictationState {
  /** How many were asked for. */
  requests: number;
  /** A start was asked for, and no stop yet. */
  dictationRequested: boolean;
  /** As the bar reports it, so it stays set until the words are delivered. */
  recordingActive: boolean;
  handsFreeActive: boolean;
  commandModeActive: boolean;
  noteModeActive: NoteKind | null;
  pendingCapture: Promise<FocusCapture> | null;
  pendingSelection: Promise<string> | null;
  /** Of the recordings that the bar has yet to hand in, in their order. */
  stoppedRequests: DictationRequest[];
  /** Aborts the release that is under way. */
  activeTranscription: AbortController | null;
  /** Aborts the live previews of the current recording. */
  liveSessionAbort: AbortController | null;
  lastFocusContext: FocusContext | null;
  lastDeliveryTarget: DeliveryTarget | null;
  /** The last capture that was made in another program. */
  lastExternalCapture: { capture: FocusCapture; at: number } | null;
  /** 0 when no stop is waiting for its recording. */
  stopRequestedAt: number;
  /** When somebody last stopped speaking. The words may still be written. */
  lastDictationEndedAt: number;
  /** Empty until the first dictation of this launch. */
  lastTranscript: string;
  startWatchdog: Timer | undefined;
  stopWatchdog: Timer | undefined;
  handsFreeTimers: { warn?: Timer; max?: Timer };
}

function idleState(): DictationState {
  return {
    requests: 0,
    dictationRequested: false,
    recordingActive: false,
    handsFreeActive: false,
    commandModeActive: false,
    noteModeActive: null,
    pendingCapture: null,
    pendingSelection: null,
    stoppedRequests: [],
    activeTranscription: null,
    liveSessionAbort: null,
    lastFocusContext: null,
    lastDeliveryTarget: null,
    lastExternalCapture: null,
    stopRequestedAt: 0,
    lastDictationEndedAt: 0,
    lastTranscript: '',
    startWatchdog: undefined,
    stopWatchdog: undefined,
    handsFreeTimers: {},
  };
}

export const dictationState = idleState();

export function clearDictationWatchdog(): void {
  clearTimeout(dictationState.startWatchdog);
}

export function clearStopWatchdog(): void {
  clearTimeout(dictationState.stopWatchdog);
}

export function clearHandsFreeTimers(): void {
  clearTimeout(dictationState.handsFreeTimers.warn);
  clearTimeout(dictationState.handsFreeTimers.max);
  dictationState.handsFreeTimers = {};
}

export function abortLiveSession(): void {
  dictationState.liveSessionAbort?.abort();
  dictationState.liveSessionAbort = null;
}

/** Of the oldest recording that the bar still has. */
export function recordingNoteKind(): NoteKind | null {
  const { stoppedRequests, noteModeActive } = dictationState;
  return stoppedRequests[0] ? stoppedRequests[0].noteKind : noteModeActive;
}

/** For quitting. A release that is under way is not aborted: that would delete the copy that the next start recovers. */
export function forgetDictationState(): void {
  clearDictationWatchdog();
  clearStopWatchdog();
  clearHandsFreeTimers();
  abortLiveSession();
  Object.assign(dictationState, idleState());
}
