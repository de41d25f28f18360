// The stored meetings as entries of the notebook. Each is made again only when its Wrap or its notes have changed.
import type { Meeting } from '../../../../shared/meetings/records.ts';
import { type Note, noteKind } from '../../../../shared/notes/note.ts';
import { logger } from '../../../core/log/logger.ts';
import { meetingAsNote, meetingNoteId } from '../../notes/notebook/meeting-entry.ts';
import type { MeetingEntry } from '../../notes/slots.ts';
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

function readEntry(meeting: Meeting, own: Note | null): Note {
  const { id, title, taskCount } = meeting;
  const stamp = [wrapStamp(id), title, taskCount, own?.updatedAt ?? 0].join('|');
  const known = made.get(id);
  if (known?.stamp === stamp) return known.entry;
  try {
    const entry = meetingAsNote(meeting, wrapFor(id), own);
    made.set(id, { stamp, entry });
    return entry;
  } catch {
    // Its file is held now. The next reading tries again.
    return meetingAsNote(meeting, null, own);
  }
}

export function notesFromMeetings(): MeetingEntry[] {
  const meetings = listMeetings();
  const held = new Set(meetings.map(({ id }) => id));
  for (const id of made.keys()) if (!held.has(id)) made.delete(id);
  const notes = ownNotes();
  return meetings.map((meeting) => ({
    id: meetingNoteId(meeting.id),
    meetingId: meeting.id,
    createdAt: Date.parse(meeting.startedAt) || 0,
    read: () => readEntry(meeting, notes.get(meeting.id) ?? null),
  }));
}

/** For another data folder. */
export function forgetMeetingNotes(): void {
  made.clear();
}
