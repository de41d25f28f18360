// Writes what is missing of a dictation to disk, to be retried.
import { randomUUID } from 'node:crypto';
import { sum } from '../../../shared/basics/numbers.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import type { RecoveryAddress } from '../../shell/delivery/type-back.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { returnAddresses } from './bring-back.ts';
import type { FailedPiece } from '../../speech/cleanup/pieces/slots.ts';
import { takeDraft } from './drafts.ts';
import { noteInHistory } from './history-note.ts';
import { keepJob, recordingName, storedPieceFor, type PendingDictationJob } from './jobs.ts';
import { armSweep, FIRST_RETRY_MS, WHOLE_RETRY_MS } from './sweep.ts';

const log = logger('offline');

interface SaveOptions {
  /** Nothing of the dictation was delivered. */
  whole?: boolean;
  language?: string | null;
  returnTo?: RecoveryAddress | null;
  noteKind?: NoteKind | null;
  /** Words that came back are kept although no audio waits, because nobody is left to deliver them. */
  evenIfAllRead?: boolean;
  /** Whose recording it is, when the draft has a name of its own. */
  recordedAs?: string;
}

/** The piece as it is listed, with its files. */
function storedForm(failed: FailedPiece) {
  const piece = storedPieceFor(failed);
  const { audio, samples } = failed;
  const files: [string, Uint8Array][] = [[piece.file, audio]];
  if (piece.pcm && samples)
    files.push([piece.pcm, new Uint8Array(samples.buffer, samples.byteOffset, samples.byteLength)]);
  return { piece, files };
}

/** Where a quit would leave it. */
export type KeptIn = 'on disk' | 'in memory';

function announce({ id, savedAt, pieces, known, whole }: PendingDictationJob): void {
  const seconds = Math.round(sum(pieces.map(({ durationMs }) => durationMs)) / SECOND_MS);
  const urgency = whole ? ' — nothing of it was delivered, so it is retried straight away' : '';
  log.info(`kept ${pieces.length} piece(s) (~${seconds}s) as job ${id}${urgency}`);
  if (!whole) return;
  const texts = known.toSorted((first, second) => first.index - second.index).map(({ text }) => text);
  noteInHistory({ jobId: id, savedAt, text: texts.join(' '), status: 'kept' });
}

/** Undefined when there was nothing to keep. Either way the session's draft is gone. */
export function saveForLater(
  sessionId: string,
  {
    whole = false,
    language = null,
    returnTo,
    noteKind,
    evenIfAllRead = false,
    recordedAs = sessionId,
  }: SaveOptions = {},
): KeptIn | undefined {
  const draft = takeDraft(sessionId);
  if (!draft || draft.failed.size + (evenIfAllRead ? draft.known.length : 0) === 0) return undefined;
  const id = randomUUID();
  const stored = [...draft.failed.values()].map(storedForm);
  const job = {
    id,
    savedAt: Date.now(),
    pieces: stored.map(({ piece }) => piece),
    known: draft.known,
    attempts: 0,
    whole,
    language,
    noteKind: noteKind ?? undefined,
    recording: recordingName(recordedAs),
  };
  const isOnDisk = keepJob(job, new Map(stored.flatMap(({ files }) => files)), () => announce(job));
  if (whole && returnTo) returnAddresses.set(id, returnTo);
  armSweep(whole ? WHOLE_RETRY_MS : FIRST_RETRY_MS);
  return isOnDisk ? 'on disk' : 'in memory';
}
