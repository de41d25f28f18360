// The pieces of the recording under way, for when the bar never hands that recording in.
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { discardChunkSession, retireSession } from '../../speech/cleanup/pieces/sessions.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { pinnedLanguage } from '../language/languages.ts';
import { noteFailedPiece } from './drafts.ts';
import { saveForLater } from './save.ts';

let openSessionId: string | undefined;
let openNoteKind: NoteKind | null = null;

export function notePiecesBegun(sessionId: string, noteKind: NoteKind | null): void {
  openSessionId = sessionId;
  openNoteKind = noteKind;
}

/** From here on its release answers for them. */
export function notePiecesHandedIn(sessionId: string | undefined): void {
  if (openSessionId === sessionId) openSessionId = undefined;
}

/** For a cancel. Their uploads end, so that no late answer leaves a draft behind. */
export function discardUnfinishedPieces(): void {
  if (openSessionId) discardChunkSession(openSessionId);
  openSessionId = undefined;
}

/** For a recorder that is gone. The words stop short, so they have no return address and are copied, not typed. */
export function keepUnfinishedPieces(): void {
  const session = openSessionId ? retireSession(openSessionId) : undefined;
  openSessionId = undefined;
  if (!session) return;
  session.abort();
  const unread = [...session.failed.values(), ...(session.speculation ? [session.speculation.piece] : [])];
  for (const piece of unread) noteFailedPiece(session.id, { ...piece, samples: piece.pcm });
  const language = pinnedLanguage(dictationSettings());
  saveForLater(session.id, { whole: true, evenIfAllRead: true, language, noteKind: openNoteKind });
}
