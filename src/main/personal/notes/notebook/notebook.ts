// The notebook: the user's notes and their meetings together, newest first.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { cutAtBlank, cutText } from '../../../../shared/text/cut.ts';
import {
  type Note,
  noteKind,
  type NoteHit,
  type NoteLink,
  noteLinkTarget,
  noteMeetingId,
} from '../../../../shared/notes/note.ts';
import type { NotebookEntry, NotebookPart, NotebookView } from '../../../../shared/notes/notebook.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { comingFromNote } from '../reminders/due.ts';
import { searchNotes } from '../search.ts';
import { meetingEntries, type MeetingEntry } from '../slots.ts';
import { addNoteReturning, listNotes } from '../store/notes.ts';

const LABEL_CHARS = 200;
const OPENING = { lines: 8, chars: 500 };

/** A meeting is only read when it is needed: its text lies in a sealed file of its own. */
interface Unread {
  id: string;
  createdAt: number;
  isMeeting: boolean;
  read: () => Note;
}

function storedMeetings(): readonly MeetingEntry[] {
  try {
    return meetingEntries.current?.() ?? [];
  } catch (error) {
    logger('notes').error('could not read the meetings — showing the notes alone:', error);
    return [];
  }
}

/** The user's notes of a meeting already show in the meeting's own entry. */
function notesBeside(meetings: readonly MeetingEntry[]): Note[] {
  const shown = new Set(meetings.map(({ meetingId }) => meetingId));
  const isInEntry = (note: Note) => noteKind(note) === 'meeting_notes' && shown.has(note.meetingId ?? '');
  return listNotes().filter((note) => !note.archived && !isInEntry(note));
}

function unreadNotebook(): Unread[] {
  const meetings = storedMeetings();
  return [
    ...notesBeside(meetings).map((note) => ({
      id: note.id,
      createdAt: note.createdAt,
      isMeeting: false,
      read: () => note,
    })),
    ...meetings.map((entry) => ({ ...entry, isMeeting: true })),
  ].toSorted((first, second) => second.createdAt - first.createdAt);
}

/** Reads one after another, and lets other work go between. */
async function readAll(unread: readonly Unread[]): Promise<Note[]> {
  const notes: Note[] = [];
  const pace = pacer();
  for (const { read } of unread) {
    notes.push(read());
    await pace();
  }
  return notes;
}

export async function wholeNotebook(): Promise<Note[]> {
  return readAll(unreadNotebook());
}

/** What the note is now, as far as that is still to come. One that became a reminder in incognito does not say so itself. */
function becameOf(note: Note): Pick<NotebookEntry, 'promotedTo' | 'comesAt' | 'wasReminder'> {
  const { promotedTo } = note;
  if (promotedTo && promotedTo.kind !== 'reminder') return { promotedTo };
  const coming = orElse(() => comingFromNote(note), undefined);
  if (!coming) return promotedTo ? { promotedTo } : {};
  const [next] = coming;
  if (!next) return promotedTo ? { wasReminder: true } : {};
  const { id, createdAt } = next.reminder;
  const known = new Set(coming.map(({ reminder }) => (reminder.alarm ? 'alarm' : 'reminder')));
  const became = promotedTo ?? { kind: 'reminder', id, at: createdAt };
  return { promotedTo: { ...became, known: [...known] }, comesAt: next.at };
}

/** For the page, which has no use for more of a text than it shows. */
function asEntries(notes: readonly Note[]): NotebookEntry[] {
  const followUps = Map.groupBy(notesBeside(storedMeetings()), (note) => noteLinkTarget(note)?.id);
  return notes.map(({ promotedTo, ...note }) => {
    const text = cutAtBlank(note.text.split('\n', OPENING.lines).join('\n'), OPENING.chars, 0);
    const following = followUps.get(noteMeetingId(note) ?? note.id) ?? [];
    return {
      ...note,
      ...becameOf({ ...note, promotedTo }),
      text,
      isCut: text.length < note.text.length,
      followUps: following.map(({ id, title, createdAt }) => ({ id, title, createdAt })),
    };
  });
}

export async function notebookPart({ kind, count, upTo }: NotebookView): Promise<NotebookPart> {
  const all = unreadNotebook().filter(
    ({ isMeeting }) => kind === 'all' || isMeeting === (kind === 'meetings'),
  );
  const end = Math.max(count, all.findIndex(({ id }) => id === upTo) + 1);
  return { entries: asEntries(await readAll(all.slice(0, end))), total: all.length };
}

/** The whole text of an entry, or the empty text when it is gone. */
export function notebookText(id: string): string {
  const entry = unreadNotebook().find((each) => each.id === id);
  return entry?.read().text ?? '';
}

export async function searchNotebook(query: string): Promise<NoteHit[]> {
  return searchNotes(await wholeNotebook(), query);
}

export async function entriesFound(query: string): Promise<NotebookEntry[]> {
  return asEntries((await searchNotebook(query)).map(({ note }) => note));
}

/** Null when nothing was added. Only a meeting or another note can be followed up. */
export function addFollowUp(text: string, target: NoteLink): Note | null {
  const { kind, id, label = '' } = target;
  if (!id || (kind !== 'meeting' && kind !== 'note')) return null;
  const links = [{ kind, id, label: cutText(label, LABEL_CHARS) }];
  return addNoteReturning(text, 'typed', Date.now(), { links }).note;
}
