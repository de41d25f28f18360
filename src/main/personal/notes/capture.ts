// Keeping a thought as it was said. One that asks for a reminder or an alarm becomes that too.
import type { Note } from '../../../shared/notes/note.ts';
import { parseSpoken, saysReminder, type ThoughtKind } from '../../../shared/notes/spoken/thought.ts';
import { logger } from '../../core/log/logger.ts';
import { addNoteReturning, listNotes } from './store/notes.ts';
import { promoteNote } from './store/promote.ts';

const log = logger('notes');

export interface CapturedThought {
  notes: readonly Note[];
  /** Null when nothing was saved. */
  note: Note | null;
  kind: ThoughtKind;
  /** The time that was said, once there is a reminder for it. */
  dueAt: number | null;
  promoted: boolean;
}

/** The note keeps the words as they were said, whatever becomes of them. */
export function captureThought(said: string, source: string, at = Date.now()): CapturedThought {
  const text = said.trim();
  const { kind: read, dueAt } = text ? parseSpoken(text, at) : { kind: 'note' as const, dueAt: null };
  // "Remind me every day" is no work for the agent.
  const kind = read === 'routine' && saysReminder(text) ? 'reminder' : read;
  const { notes, note } = addNoteReturning(text, source, at);
  const plain = { notes, note, kind, dueAt: null, promoted: false };
  if (!note || kind === 'note') return plain;
  try {
    const promotion = promoteNote(note.id, kind, at);
    return { notes: listNotes(), note: promotion.note, kind, dueAt, promoted: true };
  } catch (error) {
    log.warn('kept the note but could not promote it:', error);
    return plain;
  }
}
