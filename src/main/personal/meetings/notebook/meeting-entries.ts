// The stored meetings as entries of the notebook. Each is made again only when its Wrap or its notes have changed.
import type { Meeting } from '../../../../shared/meetings/records.ts';
import { type Note, noteKind } from '../../../../shared/notes/note.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { meetingAsNote } from '../../notes/notebook/meeting-entry.ts';
import { listNotes } from '../../notes/store/notes.ts';
import { wrapFor } from '../session/open-wrap.ts';
import { listMeetings } from '../store/meetings.ts';
import { wrapStamp } from '../store/wrap-file.ts';

const made = new Map<string, { stamp: string; entry: Note }>();

/** The user's own note of each meeting. */
function ownNotes(): Map<string, Note> {
  try {
    const notes = listNotes().filter((note) => noteKind(note) === 'meeting_notes');
    return new Map(notes.map((note) => [note.meetingId ?? '', note]));
  } catch (error) {
    logger('meet').error('notes could not be read — showing meetings alone:', error);
    return new Map();
  }
}

function stampOf({ id, title, taskCount }: Meeting, own: Note | null): string {
  return [wrapStamp(id), title, taskCount, own?.updatedAt ?? 0].join('|');
}

/** Reads one Wrap after another, and lets other work go between. */
export async function notesFromMeetings(): Promise<Note[]> {
  const meetings = listMeetings();
  const notes = ownNotes();
  const entries: Note[] = [];
  const pace = pacer();
  for (const meeting of meetings) {
    const own = notes.get(meeting.id) ?? null;
    const stamp = stampOf(meeting, own);
    let known = made.get(meeting.id);
    if (known?.stamp !== stamp) {
      known = { stamp, entry: meetingAsNote(meeting, wrapFor(meeting.id), own) };
      made.set(meeting.id, known);
    }
    entries.push(known.entry);
    await pace();
  }
  // Meetings may have been deleted meanwhile.
  const held = new Set(listMeetings().map(({ id }) => id));
  for (const id of made.keys()) if (!held.has(id)) made.delete(id);
  return entries.filter((_, at) => held.has(meetings[at]?.id ?? ''));
}

/** For another data folder. */
export function forgetMeetingNotes(): void {
  made.clear();
}
