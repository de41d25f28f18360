// The dictations that are going up in pieces, by id: opening one, handing it a piece, and giving it up.
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { cancelPauseRead, startPauseRead } from './pause-read.ts';
import { contextFor } from './read-piece.ts';
import { ChunkSession, type EarlyChecker, type EarlyCleaner, type RecordedPiece } from './session.ts';
import { offlineStore } from './slots.ts';
import { startUpload } from './uploads.ts';

const log = logger('chunks');

const SESSION_MAX_AGE_MS = 10 * MINUTE_MS;
const MAX_SPENT = 64;

const sessions = new Map<string, ChunkSession>();
/** The latest ids to have ended, oldest first. A piece that arrives after the release must not reopen one. */
const spent = new Set<string>();

export interface IncomingPiece extends Omit<RecordedPiece, 'overlapMs'> {
  /** How much of its sound the next piece has too. */
  overlapMs?: number;
  /** A pause read: the audio so far of the piece that will have this index. */
  speculative?: boolean;
}

function dropStaleSessions(): void {
  for (const [id, session] of sessions) {
    if (Date.now() - session.startedAt <= SESSION_MAX_AGE_MS) continue;
    session.abort();
    sessions.delete(id);
    offlineStore.current?.forgetDraft(id);
    log.warn(`dropped stale session ${id}`);
  }
}

export function beginChunkSession(id: string, cleaner?: EarlyCleaner, checker?: EarlyChecker): void {
  offlineStore.current?.registerOfflineSession(id);
  dropStaleSessions();
  if (spent.has(id)) return;
  sessions.get(id)?.abort();
  sessions.set(id, new ChunkSession(id, cleaner, checker));
}

/** Returns at once. False when the id has no open session, or when a pause read is refused. */
export function acceptChunk(
  id: string,
  settings: Settings,
  { overlapMs, speculative, ...recorded }: IncomingPiece,
): boolean {
  const session = sessions.get(id);
  if (!session) return false;
  const piece = { ...recorded, overlapMs: session.overlaps.get(recorded.index - 1) };
  if (speculative) return startPauseRead(session, settings, piece);
  if (session.speculation && session.speculation.piece.index <= piece.index) cancelPauseRead(session);
  if (isFiniteNumber(overlapMs) && overlapMs >= 0) session.overlaps.set(piece.index, overlapMs);
  session.settings = settings;
  startUpload(session, settings, piece);
  return true;
}

/** Marks the id as spent, and hands over its session if it has one. */
export function retireSession(id: string): ChunkSession | undefined {
  spent.add(id);
  const [oldest] = spent;
  if (spent.size > MAX_SPENT && oldest !== undefined) spent.delete(oldest);
  const session = sessions.get(id);
  sessions.delete(id);
  return session;
}

export function abortChunkSession(id: string): void {
  retireSession(id)?.abort();
}

/** As `abortChunkSession`, and nothing of the dictation is kept for a retry. */
export function discardChunkSession(id: string): void {
  abortChunkSession(id);
  offlineStore.current?.forgetDraft(id);
}

export function chunkSessionExists(id: string): boolean {
  return sessions.has(id);
}

export function chunkSessionSpent(id: string): boolean {
  return spent.has(id);
}

export function chunkSessionLanguage(id: string): string | null {
  return sessions.get(id)?.language ?? null;
}

/** The recogniser context for the release's own piece. */
export function chunkSessionContext(id: string, finalIndex: number | undefined, durationMs: number): string {
  const session = sessions.get(id);
  if (!session || finalIndex === undefined) return '';
  session.finalTail = contextFor(session, finalIndex, durationMs);
  return session.finalTail;
}
