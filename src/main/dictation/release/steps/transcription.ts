// Turns the recording into the working text, joined to the pieces that went up while the user spoke.
import { finishChunkSession, type ChunkResult } from '../../../speech/cleanup/pieces/finish.ts';
import { healSeams } from '../../../speech/cleanup/seams/heal-seams.ts';
import { UNNUMBERED_FINAL } from '../../../speech/cleanup/seams/stitch.ts';
import { transcribe } from '../../../speech/transcription/transcribe.ts';
import type { BranchEnd } from '../../branches/spoken-dictation.ts';
import { spendOnceLanguagePin } from '../../../speech/transcription/language/language-pin.ts';
import { noteGoodPiece } from '../../pending/drafts.ts';
import { mark, noteTiming } from '../../timing/records.ts';
import type { Release } from '../release.ts';
import { keepMissingPieces, recoverFromFailure } from './failures.ts';

/** The bar gives a dictation up when it has heard nothing of it for 90 s, which an offline reading may take. */
const BAR_REMINDER_MS = 30_000;

async function transcribeClip(release: Release): Promise<void> {
  const { settings, clip, recording, signal } = release;
  // The last piece may have gone up during a pause, leaving nothing to send.
  if (recording.audio.byteLength > 0 || !recording.chunkSessionId) {
    const result = await transcribe(settings, { ...clip, pcm: recording.samples }, signal);
    release.text = result.text;
    release.route = result.route;
    release.quiet = result.quiet;
    release.language = result.language || release.language;
  }
  release.language ??= clip.sessionLanguageNow?.() ?? undefined;
  spendOnceLanguagePin();
  mark(release.id, 'upload');
}

async function takeJoinedText(release: Release, joined: ChunkResult): Promise<void> {
  const healed = joined.needsHealing ? await healSeams(release.settings, joined.text, release.signal) : '';
  release.text = healed || joined.text;
  release.early = joined;
  noteTiming(release.id, { pieces: joined.pieces });
}

async function joinPieces(release: Release, sessionId: string): Promise<void> {
  const { finalIndex: index = UNNUMBERED_FINAL, hardCut } = release.recording;
  const { text, quiet } = release;
  const finalPiece = text.trim() ? { index, text, hardCut, quiet } : null;
  // A dictation that is recovered later is stitched again, from all of its pieces.
  if (finalPiece) noteGoodPiece(sessionId, finalPiece);
  const joined = await finishChunkSession(sessionId, finalPiece);
  if (joined?.text.trim()) await takeJoinedText(release, joined);
  release.failure = joined?.failure;
  mark(release.id, 'stitch');
  release.signal.throwIfAborted();
  if (joined?.missing.length) keepMissingPieces(release, joined.missing.length);
}

export async function transcribeRecording(release: Release): Promise<BranchEnd | undefined> {
  const { chunkSessionId } = release.recording;
  const stillWriting = setInterval(() => release.send('transcript:finalizing'), BAR_REMINDER_MS);
  try {
    await transcribeClip(release);
    if (chunkSessionId) await joinPieces(release, chunkSessionId);
    return undefined;
  } catch (error) {
    release.signal.throwIfAborted();
    return recoverFromFailure(release, error);
  } finally {
    clearInterval(stillWriting);
  }
}
