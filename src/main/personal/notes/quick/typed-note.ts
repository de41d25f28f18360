// A note that was typed stays as it is, and sets the reminders that it asks for.
import { thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { logger } from '../../../core/log/logger.ts';
import { addNoteReturning } from '../store/notes.ts';
import { promoteNote } from '../store/promote.ts';
import { understood } from './ask-when.ts';

/** Throws when the note cannot be written. */
export async function saveTypedNote(text: string, source: string, at = Date.now()): Promise<void> {
  const { note } = addNoteReturning(text, source, at);
  if (!note) return;
  const read = await Promise.all(thoughtsIn(text, at).map((thought) => understood(thought, text, at)));
  const requests = read.flat().filter(({ kind }) => kind !== 'note');
  if (requests.length === 0) return;
  try {
    promoteNote(note.id, 'reminder', at, requests);
  } catch (error) {
    logger('notes').warn('kept the note but could not set its reminder:', error);
  }
}
