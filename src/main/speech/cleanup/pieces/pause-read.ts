// Reads the current piece while the speaker pauses. If they then release the key, the last piece is already here.
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { isCaptionForPause, keepForLater, keepText, readPiece } from './read-piece.ts';
import type { ChunkSession, PauseRead, RecordedPiece } from './session.ts';
import { tellPauseRead } from './slots.ts';
import { uploadsAreWaiting, withUploadSlot } from './upload-queue.ts';

const log = logger('chunks');

async function read(
  session: ChunkSession,
  settings: Settings,
  piece: RecordedPiece,
  signal: AbortSignal,
): Promise<string | null> {
  if (signal.aborted) return null;
  const sentAt = Date.now();
  try {
    const text = await readPiece(session, settings, piece, 'pause read of piece', signal);
    log.info(
      `pause read of piece ${piece.index} back in ${Date.now() - sentAt}ms (${text.trim().length} chars)`,
    );
    return text;
  } catch (error) {
    if (!signal.aborted) log.warn(`pause read of piece ${piece.index} failed:`, error);
    return null;
  }
}

function isOvertaken(session: ChunkSession, index: number): boolean {
  return session.inFlight.has(index) || session.hasLandedFrom(index);
}

export function cancelPauseRead(session: ChunkSession): void {
  session.speculation?.cancel.abort();
  session.speculation = undefined;
}

/** False when it is refused: a guess never queues, nor repeats a piece that is in hand. */
export function startPauseRead(session: ChunkSession, settings: Settings, piece: RecordedPiece): boolean {
  const { index, audio, durationMs } = piece;
  if (uploadsAreWaiting() || session.failed.has(index) || isOvertaken(session, index)) return false;
  session.settings = settings;
  cancelPauseRead(session);
  const running = session.run((signal) => withUploadSlot(() => read(session, settings, piece, signal)));
  session.speculation = { ...running, piece, sentAt: Date.now() };
  log.info(
    `piece ${index} read early while the speaker paused (${Math.round(audio.byteLength / 1024)}KB, ${Math.round(durationMs)}ms)`,
  );
  return true;
}

/** At the release: the pause read, if it is to be the last piece. Any other is cancelled. */
export function takePauseRead(session: ChunkSession, hasFinalPiece: boolean): PauseRead | null {
  const { speculation } = session;
  if (speculation && !hasFinalPiece && !isOvertaken(session, speculation.piece.index)) return speculation;
  cancelPauseRead(session);
  return null;
}

/** `text` is null when the read has not answered. */
export function settlePauseRead(
  session: ChunkSession,
  { piece, sentAt }: PauseRead,
  text: string | null,
): void {
  const { index } = piece;
  const how = text === null ? 'it did not answer' : `answered, sent ${Date.now() - sentAt}ms ago`;
  log.info(`the release sent no audio: the pause read of piece ${index} is the last piece (${how})`);
  if (text === null) {
    log.warn(`the pause read of piece ${index} did not come back — retrying it with the others`);
    session.failed.set(index, piece);
    keepForLater(session, piece);
  } else if (!text.trim() || isCaptionForPause(session, text)) {
    session.addPause(index);
  } else {
    keepText(session, piece, text);
    tellPauseRead(session.id, piece.audio, piece.mimeType, piece.durationMs);
  }
}
