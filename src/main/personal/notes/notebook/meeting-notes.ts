// The user's own notes of a meeting: one note for each meeting, which its record carries a copy of.
import { type Note, noteKind } from '../../../../shared/notes/note.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { meetingNotesHost, type MeetingRef } from '../slots.ts';
import {
  addNoteReturning,
  hasNotesMigration,
  listNotes,
  markNotesMigration,
  updateNote,
} from '../store/notes.ts';

const log = logger('notes');

const MEETING_NOTES_LIMIT = 20_000;
const MIGRATION_MEETING_THOUGHTS = 'meeting-thoughts-v1';

export function meetingNotesFor(meetingId: string, notes = listNotes()): Note | null {
  if (!meetingId) return null;
  return notes.find((note) => noteKind(note) === 'meeting_notes' && note.meetingId === meetingId) ?? null;
}

function store({ id, title }: MeetingRef, text: string, source: string, at: number): Note | null {
  const note = meetingNotesFor(id);
  if (note?.text === text && note.title === title) return note;
  if (note) {
    updateNote(note.id, { text, title }, at);
    return meetingNotesFor(id);
  }
  if (!text.trim()) return null;
  const links = [{ kind: 'meeting', id, label: title }];
  return addNoteReturning(text, source, at, { kind: 'meeting_notes', meetingId: id, links, title }).note;
}

function mirror(meetingId: string, text: string): void {
  try {
    meetingNotesHost.current?.mirror(meetingId, text);
  } catch (error) {
    log.error('could not copy the meeting notes onto the meeting:', error);
  }
}

/** Null when the meeting has no note: nothing was written, or it is not kept. */
export function saveMeetingNotes(
  meeting: MeetingRef,
  text: string,
  source = 'typed',
  at = Date.now(),
  options: { mirror?: boolean } = {},
): Note | null {
  const kept = cutText(text, MEETING_NOTES_LIMIT);
  const note = store({ id: meeting.id, title: meeting.title || 'Meeting' }, kept, source, at);
  if (options.mirror !== false) mirror(meeting.id, kept);
  return note;
}

/** For a meeting that got another title. */
export function retitleMeetingNotes(meeting: MeetingRef): void {
  const note = meetingNotesFor(meeting.id);
  if (note) saveMeetingNotes(meeting, note.text, note.source, Date.now(), { mirror: false });
}

/** Null also when the notes have no room left for the line, which would be cut off. */
export function appendMeetingNotes(
  meeting: MeetingRef,
  line: string,
  source = 'voice',
  at = Date.now(),
): Note | null {
  const note = meetingNotesFor(meeting.id);
  const words = line.trim();
  if (!words) return note;
  const before = note?.text.trimEnd();
  const text = before ? `${before}\n${words}` : words;
  return text.length > MEETING_NOTES_LIMIT ? null : saveMeetingNotes(meeting, text, source, at);
}

/** The meeting that a note of that time is for: the live one, or else the last. */
export function meetingForNotes(at: number): (MeetingRef & { live: boolean }) | null {
  try {
    const host = meetingNotesHost.current;
    const live = host?.live(at);
    if (live) return { ...live, live: true };
    const recent = host?.recent(at);
    return recent ? { ...recent, live: false } : null;
  } catch (error) {
    log.error('could not tell which meeting is current:', error);
    return null;
  }
}

/**
 * Moves the notes that older versions kept with each meeting into the notes, once. Answers how many there were. The
 * meetings are asked for only when the move is still to be made.
 */
export async function migrateMeetingThoughts(
  meetings: () => Iterable<MeetingRef & { startedAt: string; thoughts?: string }>,
): Promise<number> {
  if (hasNotesMigration(MIGRATION_MEETING_THOUGHTS)) return 0;
  let moved = 0;
  const pace = pacer();
  for (const { id, title, startedAt, thoughts = '' } of meetings()) {
    await pace();
    if (!id || !thoughts.trim() || meetingNotesFor(id)) continue;
    const at = Date.parse(startedAt) || Date.now();
    if (saveMeetingNotes({ id, title }, thoughts.trim(), 'typed', at, { mirror: false })) moved++;
  }
  markNotesMigration(MIGRATION_MEETING_THOUGHTS);
  if (moved > 0) log.info(`moved ${moved} meeting(s)' own notes into the one notes store`);
  return moved;
}
