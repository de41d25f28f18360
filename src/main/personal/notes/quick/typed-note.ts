// A note that was typed stays as it is, and sets the reminders that it asks for. In incognito it only sets these.
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { logger } from '../../../core/log/logger.ts';
import { addNoteReturning, NOTES_READ_ONLY } from '../store/notes.ts';
import { promoteNote, setReminders } from '../store/promote.ts';
import { understood } from './ask-when.ts';

/** Throws when there was more than reminders, so that nobody takes a note for saved. */
function setWithoutNote(thoughts: readonly Thought[], at: number): void {
  const requests = thoughts.filter(({ kind, asked }) => asked && kind !== 'note');
  for (const request of requests) setReminders(request, at);
  if (requests.length < thoughts.length) throw new Error(NOTES_READ_ONLY);
}

/** Throws when the note cannot be written. */
export async function saveTypedNote(text: string, source: string, at = Date.now()): Promise<void> {
  const { note } = addNoteReturning(text, source, at);
  const read = await Promise.all(thoughtsIn(text, at).map((thought) => understood(thought, text, at)));
  const thoughts = read.flat();
  if (!note) return setWithoutNote(thoughts, at);
  const requests = thoughts.filter(({ kind }) => kind !== 'note');
  if (requests.length === 0) return;
  try {
    promoteNote(note.id, 'reminder', at, requests);
  } catch (error) {
    logger('notes').warn('kept the note but could not set its reminder:', error);
  }
}
