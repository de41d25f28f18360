// Nothing calls it yet: tags of a note, and taking links off it again. Tags are compared without regard to case and
// keep the case they got.
import type { Note } from '../../../../shared/notes/note.ts';
import { getNote, listNotes, updateNote } from './notes.ts';

const keyOf = (tag: string) => tag.trim().toLowerCase();

/** @public Nothing calls it yet */
export function tagNote(id: string, tags: readonly string[], at = Date.now()): readonly Note[] {
  const note = getNote(id);
  const known = new Map((note?.tags ?? []).map((tag) => [keyOf(tag), tag]));
  const before = known.size;
  for (const tag of tags) if (tag.trim() && !known.has(keyOf(tag))) known.set(keyOf(tag), tag.trim());
  return note && known.size > before ? updateNote(id, { tags: [...known.values()] }, at) : listNotes();
}

/** @public Nothing calls it yet */
export function untagNote(id: string, tag: string, at = Date.now()): readonly Note[] {
  const note = getNote(id);
  if (!note) return listNotes();
  return updateNote(id, { tags: note.tags.filter((other) => keyOf(other) !== keyOf(tag)) }, at);
}

/** @public Nothing calls it yet */
export function unlinkNote(id: string, kind: string, linkId: string, at = Date.now()): readonly Note[] {
  const note = getNote(id);
  if (!note) return listNotes();
  const links = note.links.filter((link) => link.kind !== kind || link.id !== linkId);
  return updateNote(id, { links }, at);
}
