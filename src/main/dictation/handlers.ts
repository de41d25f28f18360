// Bridge handlers of the dictation bar: its recorder, its Paste button, and the pages that it opens.
import { asBytes, asNumber, asString } from '../../shared/basics/records.ts';
import type { Calls } from '../../shared/bridge/contract.ts';
import type { DeliveryResult } from '../../shared/focus/delivery.ts';
import {
  acceptChunk,
  beginChunkSession,
  chunkSessionExists,
  chunkSessionSpent,
} from '../speech/cleanup/pieces/sessions.ts';
import { handle, handleWithCaller } from '../core/bridge/handle.ts';
import { logger } from '../core/log/logger.ts';
import { dictationScoped } from '../core/store/incognito.ts';
import { getSettings } from '../core/store/settings.ts';
import { queueAudio } from '../core/telemetry/outbox/audio-queue.ts';
import { showMainWindow } from '../core/windows/main-window.ts';
import { deliverSaid, NOWHERE } from '../shell/delivery/deliver-text.ts';
import { clearHeld, heldText } from '../shell/delivery/held-text.ts';
import { transcribeWithGroq } from '../speech/transcription/cloud/client.ts';
import { checkMisheardEarly, preCleanPrefix } from './cleanup/while-speaking.ts';
import { dictationHints } from './dictionary/hints.ts';
import { dictationSettings } from '../speech/transcription/language/language-pin.ts';
import { copyRecording } from './pending/running-copy.ts';
import { notePiecesBegun } from './pending/unfinished.ts';
import { releaseRecording } from './release/pipeline.ts';
import { asSamples, readRecording } from './release/recording.ts';
import {
  cancelActiveRecording,
  recorderFinished,
  recorderStarted,
  recorderStopped,
} from './session/endings.ts';
import { dictationState, recordingNoteKind } from './session/state.ts';
import { formatTimingReport } from './timing/report.ts';
import { enqueueTranscribe } from './transcribe-queue.ts';

const deliverLog = logger('deliver');

function takePiece(...args: Calls['recording:chunk']['args']): boolean {
  const [sessionId, index, audio, mimeType, durationMs, hardCut, samples, overlapMs, speculative] = args;
  const id = asString(sessionId);
  if (!id || !Number.isSafeInteger(index) || chunkSessionSpent(id)) return false;
  if (!chunkSessionExists(id)) beginChunkSession(id, preCleanPrefix, checkMisheardEarly);
  // A piece that crosses a cancel belongs to no recording, and must not be kept when the bar reports its stop.
  if (dictationState.recordingActive) notePiecesBegun(id, recordingNoteKind());
  const piece = {
    index,
    audio: asBytes(audio),
    mimeType: asString(mimeType),
    durationMs: asNumber(durationMs),
    hardCut: !!hardCut,
    asrPrompt: dictationHints().asrPrompt ?? '',
    pcm: asSamples(samples),
    overlapMs,
    speculative: speculative === true,
  };
  if (!piece.speculative) queueAudio(piece.audio, piece.mimeType, piece.durationMs, id);
  return acceptChunk(id, dictationSettings(), piece);
}

function copyPart(...[sessionId, offset, audio, mimeType]: Calls['recording:copy']['args']): void {
  const part = {
    offset: asNumber(offset),
    audio: asBytes(audio),
    mimeType: asString(mimeType),
    noteKind: recordingNoteKind(),
  };
  if (asString(sessionId)) copyRecording(sessionId, part, dictationState.recordingActive);
}

/** Empty when it fails. */
function livePreview(audio: Uint8Array, mimeType: string): Promise<string> {
  const signal = dictationState.liveSessionAbort?.signal;
  const preview = async () => {
    const settings = dictationSettings();
    // The preview is made in the cloud, where this user's voice must not go.
    if (settings.transcription === 'local') return '';
    const clip = {
      audioBuffer: asBytes(audio),
      mimeType: asString(mimeType),
      durationMs: 0,
      asrPrompt: dictationHints().asrPrompt,
      appContext: 'general',
      formatMode: 'prose',
    } as const;
    return transcribeWithGroq(settings, clip, signal, { live: true });
  };
  return enqueueTranscribe(preview).catch(() => '');
}

/** For a transcript that was held because no text box was in front. */
async function pasteHeld(): Promise<DeliveryResult> {
  const text = heldText();
  if (text === null) return { ...NOWHERE, reason: 'nothing-held', ms: 0 };
  const options = { restoreClipboard: getSettings().clipboardRestore, requireTextField: false };
  const result = await deliverSaid(text, null, options);
  const pasted = result.ok && !result.clipboardOnly;
  if (pasted) clearHeld();
  deliverLog.info(`Paste pressed — ${pasted ? 'pasted' : 'not pasted'}`);
  return result;
}

function reportTimings(): string {
  const report = formatTimingReport();
  console.log(`\n${report}\n`);
  return report;
}

export function registerDictationHandlers(): void {
  handle('recording:setActive', (active, request) =>
    active ? recorderStarted(request) : recorderStopped(request),
  );
  handle('recording:finished', recorderFinished);
  handle('recording:cancel', () => cancelActiveRecording(false));
  handle('recording:chunk', dictationScoped(takePiece));
  handle('recording:copy', dictationScoped(copyPart));
  handle('recording:live', dictationScoped(livePreview));
  handleWithCaller(
    'recording:stop',
    dictationScoped((bar, ...args) => releaseRecording(bar, readRecording(...args))),
  );
  handle('transcript:paste-held', pasteHeld);
  handle('timing:report', reportTimings);

  handle('window:home', () => showMainWindow('/'));
  handle('window:settings', () => showMainWindow('/settings'));
  // Another meeting may be open by now than the one that the page shows.
  handle('window:wrap', () => showMainWindow('/wrap', { afresh: true }));
  handle('window:meetings', () => showMainWindow('/meetings'));
}
