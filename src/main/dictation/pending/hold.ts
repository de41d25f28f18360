// A copy of each recording on disk while it is transcribed, which the next start recovers after a crash or a quit.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs/promises';
import { logger } from '../../core/log/logger.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { renameInTime } from '../../core/store/atomic-file.ts';
import type { FailedPiece } from '../../speech/cleanup/pieces/slots.ts';
import { isPrivateSession } from './drafts.ts';
import {
  BOOT,
  heldJobIds,
  jobPath,
  MANIFEST,
  recordingName,
  removeJob,
  storedPieceFor,
  type PendingDictationJob,
} from './jobs.ts';

const log = logger('offline');

type Release = () => Promise<void>;

const releases = new Set<Release>();

/** Written beside the upload and off the event loop: the user is waiting, and the samples can be megabytes. */
async function writeCopy(
  id: string,
  recording: FailedPiece,
  language: string | null,
  sessionId: string,
  noteKind: NoteKind | null,
): Promise<void> {
  const piece = storedPieceFor(recording);
  await fs.mkdir(jobPath(id), { recursive: true });
  await fs.writeFile(jobPath(id, piece.file), recording.audio);
  if (piece.pcm && recording.samples) {
    await fs.writeFile(jobPath(id, piece.pcm), recording.samples).catch(() => delete piece.pcm);
  }
  const job: PendingDictationJob = {
    id,
    savedAt: Date.now(),
    pieces: [piece],
    known: [],
    attempts: 0,
    whole: true,
    language,
    noteKind: noteKind ?? undefined,
    inflight: BOOT,
    recording: recordingName(sessionId),
  };
  const temporary = jobPath(id, `${MANIFEST}.tmp`);
  await fs.writeFile(temporary, JSON.stringify(job));
  await renameInTime(temporary, jobPath(id, MANIFEST));
}

/** The result deletes the copy. It may be called more than once, and never rejects. */
export function holdInFlight(
  recording: Omit<FailedPiece, 'index' | 'hardCut'>,
  language: string | null,
  sessionId: string,
  noteKind: NoteKind | null = null,
): Release {
  if (isPrivateSession(sessionId) || recording.audio.byteLength === 0) return async () => {};
  const id = `inflight-${randomUUID()}`;
  const folder = jobPath(id);
  const remove = () => fs.rm(folder, { recursive: true, force: true }).catch(() => {});
  heldJobIds.add(id);
  const piece = { ...recording, index: 0, hardCut: false };
  const written = writeCopy(id, piece, language, sessionId, noteKind).catch((error: unknown) => {
    log.warn('could not hold the recording on disk while it is transcribed:', error);
    return remove();
  });

  const release = async () => {
    if (!releases.delete(release)) return;
    // At once: a quit just after the recording was saved for later would otherwise leave it to be recovered twice.
    removeJob(id, MANIFEST);
    await written;
    await remove();
    heldJobIds.delete(id);
  };
  releases.add(release);
  return release;
}

export function releaseAllHolds(): void {
  for (const release of releases) void release();
}
