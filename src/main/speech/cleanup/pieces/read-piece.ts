// Transcribes one piece, and takes out of the answer what the recogniser made up.
import type { Settings } from '../../../../shared/settings/settings.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { dictationMeterTag } from '../../../core/routes/meter-headers.ts';
import { isNoiseCaption, stripHallucinations } from '../../transcription/artefacts/hallucinations.ts';
import type { DictationClip, TranscribeResult } from '../../transcription/clip.ts';
import { previousPieceTail } from '../../transcription/prompt/context.ts';
import { stripTailEcho } from '../../transcription/prompt/echo.ts';
import { transcribe } from '../../transcription/transcribe.ts';
import type { ChunkSession, RecordedPiece } from './session.ts';
import { habitLanguageNow, type KnownPiece, offlineStore } from './slots.ts';

const log = logger('chunks');

/** The language detected in a shorter piece is too often wrong to pin the rest of the dictation to. */
const MIN_LANGUAGE_EVIDENCE_MS = 3000;

export function clipOf({ id }: ChunkSession, piece: RecordedPiece): DictationClip {
  const { audio, mimeType, durationMs, asrPrompt, pcm } = piece;
  const meterTag = dictationMeterTag(id, piece.index);
  return {
    audioBuffer: audio,
    mimeType,
    durationMs,
    appContext: 'general',
    formatMode: 'prose',
    asrPrompt,
    pcm,
    meterTag,
  };
}

export function withoutArtefacts(index: number, answer: string): string {
  if (!answer.trim()) return answer;
  const { text, removed } = stripHallucinations(answer);
  if (removed.length === 0) return answer;
  log.info(`piece ${index}: cut ${removed.length} artefact(s) before stitching`);
  return text;
}

/** The end of the piece before, for the recogniser's prompt; "" when that has not landed. */
export function contextFor({ parts, language }: ChunkSession, index: number, durationMs: number): string {
  const previous = parts.find((part) => part.index === index - 1);
  return previous ? previousPieceTail(previous.text, { language, durationMs }) : '';
}

export function withoutEcho(index: number, answer: string, context: string): string {
  if (!answer || !context) return answer;
  const { text, removed } = stripTailEcho(answer, context);
  if (removed) {
    log.warn(
      `piece ${index}: cut the previous piece's words read back from the prompt (${splitWords(removed).length} words)`,
    );
  }
  return text;
}

function settleLanguage(
  session: ChunkSession,
  code: string,
  { index, durationMs }: RecordedPiece,
  label: string,
): void {
  if (session.language || !code) return;
  if (durationMs > 0 && durationMs < MIN_LANGUAGE_EVIDENCE_MS) {
    log.info(
      `${label} ${index} detected "${code}" but is only ${Math.round(durationMs)}ms — not enough to settle the dictation's language`,
    );
    return;
  }
  session.language = code;
  log.info(`this dictation is "${code}" — later pieces are pinned to it`);
}

export function noteQuietEnds(
  { quietEnds }: ChunkSession,
  { index }: RecordedPiece,
  { quiet }: TranscribeResult,
): void {
  if (quiet) quietEnds.set(index, quiet);
  else quietEnds.delete(index);
}

export async function readPiece(
  session: ChunkSession,
  settings: Settings,
  piece: RecordedPiece,
  label: 'piece' | 'pause read of piece',
  signal: AbortSignal,
): Promise<string> {
  const context = contextFor(session, piece.index, piece.durationMs);
  const clip: DictationClip = {
    ...clipOf(session, piece),
    runningTranscript: context || undefined,
    habitLanguage: habitLanguageNow(),
    sessionLanguage: session.language ?? undefined,
    sessionLanguageNow: () => session.language,
    onSessionLanguage: (code) => settleLanguage(session, code, piece, label),
  };
  const answer = await transcribe(settings, clip, signal);
  noteQuietEnds(session, piece, answer);
  return withoutEcho(piece.index, withoutArtefacts(piece.index, answer.text), context);
}

/** "You" is what the recogniser hears in noise, but a dictation may also begin with it. */
export function isCaptionForPause({ parts }: ChunkSession, text: string): boolean {
  return parts.length > 0 && isNoiseCaption(text);
}

export function knownAs({ index, hardCut, overlapMs }: RecordedPiece, text: string): KnownPiece {
  return { index, text, hardCut, overlapMs };
}

export function keepText(session: ChunkSession, piece: RecordedPiece, text: string): void {
  session.addPart(piece, text);
  offlineStore.current?.noteGoodPiece(session.id, knownAs(piece, text));
}

export function keepForLater({ id }: ChunkSession, piece: RecordedPiece): void {
  offlineStore.current?.noteFailedPiece(id, { ...piece, samples: piece.pcm });
}
