// The notebook: the user's notes and their meetings together, newest first.
import { cutText } from '../../../../shared/text/cut.ts';
import { type Note, noteKind, type NoteHit, type NoteLink } from '../../../../shared/notes/note.ts';
import { logger } from '../../../core/log/logger.ts';
import { readForSearch, searchNotes } from '../search.ts';
import { meetingEntries } from '../slots.ts';
import { addNoteReturning, listNotes } from '../store/notes.ts';

const LABEL_CHARS = 200;

/** The user's notes of a meeting already show in the meeting's own entry. */
function combineNotebook(notes: readonly Note[], entries: readonly Note[]): Note[] {
  const shown = new Set(
    entries.flatMap(({ links }) => links.filter(({ kind }) => kind === 'meeting').map(({ id }) => id)),
  );
  const isInEntry = (note: Note) => noteKind(note) === 'meeting_notes' && shown.has(note.meetingId ?? '');
  const own = notes.filter((note) => !note.archived && !isInEntry(note));
  return [...own, ...entries].toSorted((first, second) => second.createdAt - first.createdAt);
}

export async function wholeNotebook(): Promise<Note[]> {
  let entries: readonly Note[] = [];
  try {
    entries = (await meetingEntries.current?.()) ?? [];
  } catch (error) {
    logger('notes').error('could not read the meetings — showing the notes alone:', error);
  }
  return combineNotebook(listNotes(), entries);
}

export async function searchNotebook(query: string): Promise<NoteHit[]> {
  const entries = await wholeNotebook();
  await readForSearch(entries);
  return searchNotes(entries, query);
}

/** Null when nothing was added. Only a meeting or another note can be followed up. */
export function addFollowUp(text: string, target: NoteLink, source = 'typed', at = Date.now()): Note | null {
  const { kind, id, label = '' } = target;
  if (!id || (kind !== 'meeting' && kind !== 'note')) return null;
  const links = [{ kind, id, label: cutText(label, LABEL_CHARS) }];
  return addNoteReturning(text, source, at, { links }).note;
}
