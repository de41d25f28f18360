// Sends a piece as soon as it is cut, and once more at the release if it did not come back.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { waitBudgetMs } from '../../../core/net/transfer-budget.ts';
import { transcribe } from '../../transcription/transcribe.ts';
import { advance } from './advance.ts';
import { withinBudget } from './patience.ts';
import {
  clipOf,
  isCaptionForPause,
  keepForLater,
  keepText,
  knownAs,
  noteQuietEnds,
  readPiece,
  withoutArtefacts,
} from './read-piece.ts';
import type { ChunkSession, RecordedPiece } from './session.ts';
import { offlineStore } from './slots.ts';
import { withUploadSlot } from './upload-queue.ts';

const log = logger('chunks');

const RETRY_DEADLINE_MS = 3000;
const NOTABLE_WAIT_MS = 50;

function land(session: ChunkSession, piece: RecordedPiece, text: string, timing: string): void {
  const { index } = piece;
  if (!text.trim()) {
    log.info(`piece ${index} was a pause — nothing to add`);
    session.addPause(index);
  } else if (isCaptionForPause(session, text)) {
    log.info(`piece ${index} came back as "${text.trim()}" — that is a pause, not speech`);
    session.addPause(index);
  } else {
    keepText(session, piece, text);
    log.info(`piece ${index} back in ${timing} (${text.trim().length} chars)`);
  }
}

/** Whether the piece landed, as text or as a pause. */
function upload(
  session: ChunkSession,
  settings: Settings,
  piece: RecordedPiece,
  signal: AbortSignal,
): Promise<boolean> {
  const queuedAt = Date.now();
  return withUploadSlot(async () => {
    if (session.closed || signal.aborted) return false;
    const sentAt = Date.now();
    const waitedMs = sentAt - queuedAt;
    const wait = waitedMs > NOTABLE_WAIT_MS ? ` (waited ${waitedMs}ms for a slot)` : '';
    try {
      const text = await readPiece(session, settings, piece, 'piece', signal);
      if (session.closed) return false;
      land(session, piece, text, `${Date.now() - sentAt}ms${wait}`);
      return true;
    } catch (error) {
      if (signal.aborted) return false;
      log.error(`piece ${piece.index} failed — it will be retried when the dictation ends:`, error);
      keepForLater(session, piece);
      return false;
    }
  });
}

export function startUpload(session: ChunkSession, settings: Settings, piece: RecordedPiece): void {
  session.failed.set(piece.index, piece);
  const { result } = session.run(async (signal) => {
    const landed = await upload(session, settings, piece, signal);
    session.inFlight.delete(piece.index);
    if (landed) advance(session);
  });
  session.inFlight.set(piece.index, result);
}

/** Whether the piece's text was recovered. */
async function retry(
  session: ChunkSession,
  settings: Settings,
  piece: RecordedPiece,
  signal: AbortSignal,
): Promise<boolean> {
  const { index } = piece;
  try {
    // The user is waiting now, so this computer may start on the piece together with the cloud.
    const answer = await transcribe(settings, { ...clipOf(session, piece), localStandbyMs: 0 }, signal);
    noteQuietEnds(session, piece, answer);
    const text = withoutArtefacts(index, answer.text);
    if (!text.trim()) {
      // Artefacts show that the piece was silence. An empty answer shows nothing, so its audio is kept.
      if (answer.text.trim()) session.failed.delete(index);
      else keepForLater(session, piece);
      return false;
    }
    session.addPart(piece, text);
    offlineStore.current?.resolveFailedPiece(session.id, knownAs(piece, text));
    log.info(`piece ${index} recovered on the retry (${text.trim().length} chars)`);
    return true;
  } catch (error) {
    log.warn(`piece ${index} failed again — offline keeps it:`, error);
    session.failure = error;
    keepForLater(session, piece);
    return false;
  }
}

/** Sends every failed piece again, all at once, and gives the number recovered. */
export async function retryFailed(session: ChunkSession): Promise<number> {
  const { settings } = session;
  const pieces = [...session.failed.values()];
  if (pieces.length === 0 || !settings) return 0;
  const bytes = sum(pieces.map(({ audio }) => audio.byteLength));
  const timeUp = new AbortController();
  const retries = Promise.all(pieces.map((piece) => retry(session, settings, piece, timeUp.signal)));
  await withinBudget(Math.max(RETRY_DEADLINE_MS, waitBudgetMs('retry', bytes)), retries);
  timeUp.abort();
  return (await retries).filter(Boolean).length;
}
