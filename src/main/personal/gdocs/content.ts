// What the user may mean by "save this": their last dictation, or a note.
import { nameKey } from '../../../shared/language/names.ts';
import type { Note } from '../../../shared/notes/note.ts';
import { tokenise } from '../../agent/memory/text/measures.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { searchNotes } from '../notes/search.ts';
import { listNotes } from '../notes/store/notes.ts';

export function lastDictation(): { text: string; at: string } | null {
  for (const { correctedText, rawText, action, timestamp } of readData().transcripts) {
    const text = (correctedText.trim() || rawText).trim();
    if (text && !action) return { text, at: timestamp };
  }
  return null;
}

/** The note that fits the words best; without words the newest. Meeting notes fall back to the newest too. */
export async function findNote(words: string, onlyMeetings: boolean): Promise<Note | null> {
  const notes = listNotes().filter(
    ({ archived, kind }) => !archived && (!onlyMeetings || kind === 'meeting_notes'),
  );
  const hits = words ? await searchNotes(notes, words) : [];
  // A note that merely holds "that" is not meant by it, but one may be called "To do".
  const saysMuch = tokenise(words).length > 0;
  const match = hits.find(({ note }) => saysMuch || nameKey(note.title) === nameKey(words))?.note;
  if (match || (words && !onlyMeetings)) return match ?? null;
  return notes.toSorted((first, second) => second.updatedAt - first.updatedAt)[0] ?? null;
}
