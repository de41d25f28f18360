// The user's notes, in notes.json, most recently changed first. Lists are replaced and never changed in place. In
// incognito they can only be read.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
  isRecord,
  toText,
} from '../../../../shared/basics/records.ts';
import { deriveTitle, isNoteLink, type Note, type NoteLink } from '../../../../shared/notes/note.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { holdsList, KeptState } from '../../../core/store/kept-state.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';

const log = logger('notes');

/** Said to whoever wants a note made or changed in incognito. */
export const NOTES_READ_ONLY = 'Notes are read-only in Incognito.';

const CURRENT_VERSION = 2;
const FIRST_VERSION_COPY = 'notes.v1.json';

interface NotesFile {
  version: number;
  notes: readonly Note[];
  /** The moves of older data that are done. */
  migrations: readonly string[];
}

export interface NoteExtras {
  title?: string;
  links?: readonly NoteLink[];
  kind?: Note['kind'];
  meetingId?: string;
}

/** As this program writes them. Copies of thousands would hold the event loop. */
function isNote(stored: unknown): stored is Note {
  if (!isRecord(stored)) return false;
  const { id, text, title, createdAt, updatedAt, source, links, tags, kind } = stored;
  return (
    [id, title].every((words) => typeof words === 'string' && words !== '') &&
    [text, source].every((words) => typeof words === 'string') &&
    [createdAt, updatedAt].every(isFiniteNumber) &&
    Array.isArray(links) &&
    links.every(isNoteLink) &&
    Array.isArray(tags) &&
    tags.every((tag) => typeof tag === 'string') &&
    isOneOf(kind, ['note', 'meeting_notes'])
  );
}

/** Fields that nothing here knows stay in the file. */
function cleanNote(stored: unknown): Note | null {
  if (isNote(stored)) return stored;
  if (!isRecord(stored) || typeof stored.id !== 'string' || !stored.id) return null;
  const { id, text, title, createdAt, updatedAt, source, links, tags, kind } = stored;
  const words = toText(text);
  return {
    ...stored,
    id,
    text: words,
    title: asString(title) || deriveTitle(words),
    createdAt: asNumber(createdAt),
    updatedAt: asNumber(updatedAt),
    source: asString(source, 'typed'),
    links: asList(links).filter(isNoteLink),
    tags: asStrings(tags),
    kind: kind === 'meeting_notes' ? kind : 'note',
  };
}

const stored = new KeptState<NotesFile>(
  'notes.json',
  (file) => {
    const { version, notes, migrations } = asRecord(file);
    return {
      version: file ? asNumber(version, 1) : CURRENT_VERSION,
      notes: asList(notes)
        .map(cleanNote)
        .filter((note) => note !== null),
      migrations: asStrings(migrations),
    };
  },
  { indent: 2, accepts: holdsList('notes'), rows: 'notes' },
);

const changed = new Emitter<[notes: readonly Note[]]>();

export const onNotesChanged = changed.on;

/** Files of the first version had no kinds. The old file is kept beside the new one. */
function migrate(file: NotesFile): void {
  const copy = dataPath(FIRST_VERSION_COPY);
  try {
    if (!fs.existsSync(copy)) fs.copyFileSync(dataPath('notes.json'), copy);
  } catch (error) {
    return log.warn('could not keep a copy of the old notes file:', error);
  }
  stored.note(() => ({ ...file, version: CURRENT_VERSION }));
  log.info(`notes file moved to version ${CURRENT_VERSION} (${file.notes.length} notes)`);
}

function notesFile(): NotesFile {
  const file = stored.current;
  if (file.version < CURRENT_VERSION && !isIncognito()) migrate(file);
  return stored.current;
}

/**
 * Throws when the file cannot be written. But words that are new are kept all the same, and written when there is room:
 * nobody should have to say them again.
 */
function commit(notes: readonly Note[], { isNew = false } = {}): readonly Note[] {
  const file = notesFile();
  if (isIncognito()) return file.notes;
  const sorted = notes.toSorted((first, second) => second.updatedAt - first.updatedAt);
  const next = () => ({ version: CURRENT_VERSION, notes: sorted, migrations: file.migrations });
  if (isNew) stored.note(next);
  else stored.change(next);
  changed.emit(sorted);
  return sorted;
}

export function listNotes(): readonly Note[] {
  return notesFile().notes;
}

/** Before the first look at them, where somebody can wait. */
export function readNotesAhead(): Promise<void> {
  return stored.readAhead();
}

export function getNote(id: string): Note | null {
  return listNotes().find((note) => note.id === id) ?? null;
}

/** The note is null when nothing was added: for blank text, and in incognito. */
export function addNoteReturning(
  text: string,
  source = 'typed',
  at = Date.now(),
  { title, links = [], kind = 'note', meetingId }: NoteExtras = {},
): { notes: readonly Note[]; note: Note | null } {
  const words = text.trim();
  if (!words || isIncognito()) return { notes: listNotes(), note: null };
  const note: Note = {
    id: randomUUID(),
    text: words,
    title: title?.trim() || deriveTitle(words),
    createdAt: at,
    updatedAt: at,
    source,
    links: links.filter(isNoteLink),
    tags: [],
    kind,
    ...(meetingId && { meetingId }),
  };
  const notes = commit([note, ...listNotes()], { isNew: true });
  noteUse('note', source);
  return { notes, note };
}

function patched(note: Note, patch: Partial<Note>, at: number): Note {
  const title = patch.text === undefined ? note.title : deriveTitle(patch.text);
  return { ...note, title, ...patch, id: note.id, createdAt: note.createdAt, updatedAt: at };
}

/** New text brings a new title, unless the patch has one. */
export function updateNote(id: string, patch: Partial<Note>, at = Date.now()): readonly Note[] {
  const notes = listNotes().map((note) => (note.id === id ? patched(note, patch, at) : note));
  return commit(notes, { isNew: patch.text !== undefined });
}

export function deleteNote(id: string): readonly Note[] {
  return commit(listNotes().filter((note) => note.id !== id));
}

/** After its deletion. */
export function restoreNote(note: Note): void {
  commit([...listNotes(), note]);
}

const isSameLink = (first: NoteLink, kind: string, id: string) => first.kind === kind && first.id === id;

/** A link that is there already moves to the end, with its new label. */
export function linkNote(id: string, link: NoteLink, at = Date.now()): readonly Note[] {
  const note = getNote(id);
  if (!note || !isNoteLink(link)) return listNotes();
  const others = note.links.filter((other) => !isSameLink(other, link.kind, link.id));
  return updateNote(id, { links: [...others, link] }, at);
}

export function hasNotesMigration(name: string): boolean {
  return notesFile().migrations.includes(name);
}

export function markNotesMigration(name: string): void {
  const file = notesFile();
  if (isIncognito() || file.migrations.includes(name)) return;
  stored.change(() => ({ ...file, migrations: [...file.migrations, name] }));
}

export function forgetNotes(): void {
  stored.forget();
}
