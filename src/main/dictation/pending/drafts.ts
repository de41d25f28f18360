// What is known of each dictation while it is transcribed: the pieces that came back, and the audio of those that did
// not. Drafts live in memory; one is written to disk only when its dictation ends with pieces missing.
import { isIncognito } from '../../core/store/incognito.ts';
import type { FailedPiece, KnownPiece } from '../../speech/cleanup/pieces/slots.ts';

export interface Draft {
  /** In the order in which they failed. */
  failed: Map<number, FailedPiece>;
  known: KnownPiece[];
}

const drafts = new Map<string, Draft>();
const activeSessions = new Set<string>();
const privateSessions = new Set<string>();

/** A session that incognito has touched once stays private. */
export function isPrivateSession(sessionId: string): boolean {
  if (isIncognito()) privateSessions.add(sessionId);
  return privateSessions.has(sessionId);
}

export function registerOfflineSession(sessionId: string): void {
  if (!isPrivateSession(sessionId)) activeSessions.add(sessionId);
}

/** Undefined for a private session, of which nothing is kept. */
function draftFor(sessionId: string): Draft | undefined {
  if (isPrivateSession(sessionId)) return undefined;
  const draft = drafts.get(sessionId) ?? { failed: new Map(), known: [] };
  drafts.set(sessionId, draft);
  return draft;
}

/** A piece that is noted twice keeps its first audio. */
export function noteFailedPiece(sessionId: string, piece: FailedPiece): void {
  const failed = draftFor(sessionId)?.failed;
  const noted = failed?.get(piece.index);
  failed?.set(piece.index, noted ? { ...noted, samples: noted.samples ?? piece.samples } : piece);
}

export function noteGoodPiece(sessionId: string, piece: KnownPiece): void {
  const known = draftFor(sessionId)?.known;
  if (known && !known.some(({ index }) => index === piece.index)) known.push(piece);
}

/** A piece that had failed came back after all. */
export function resolveFailedPiece(sessionId: string, piece: KnownPiece): void {
  const draft = drafts.get(sessionId);
  if (!draft) return;
  draft.failed.delete(piece.index);
  noteGoodPiece(sessionId, piece);
}

export function forgetDraft(sessionId: string): void {
  drafts.delete(sessionId);
  activeSessions.delete(sessionId);
}

function forgetAllDrafts(): void {
  drafts.clear();
  activeSessions.clear();
}

/** Hands the draft over and forgets it. */
export function takeDraft(sessionId: string): Draft | undefined {
  const draft = isPrivateSession(sessionId) ? undefined : drafts.get(sessionId);
  forgetDraft(sessionId);
  return draft;
}

/** For a switch of incognito, whichever way it went. */
export function makeSessionsPrivate(): void {
  for (const sessionId of [...activeSessions, ...drafts.keys()]) privateSessions.add(sessionId);
  forgetAllDrafts();
}
