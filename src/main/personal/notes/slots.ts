// What meetings give to the notes.
import { Slot } from '../../../shared/basics/slot.ts';
import type { Note } from '../../../shared/notes/note.ts';

/** A stored meeting among the notes. */
export interface MeetingEntry {
  /** Of the entry. */
  id: string;
  meetingId: string;
  createdAt: number;
  /** Reads the meeting, and makes the entry with `meetingAsNote`. */
  read: () => Note;
}

export const meetingEntries = new Slot<() => readonly MeetingEntry[]>('meetingEntries');

export interface MeetingRef {
  id: string;
  title: string;
}

/** Which meeting a note is about when the user names none. */
export const meetingNotesHost = new Slot<{
  /** The one that is being recorded, and was at that time. */
  live(at: number): MeetingRef | null;
  /** The stored one that had begun last at that time. */
  recent(at: number): MeetingRef | null;
  /** Copies the notes onto the meeting's own record. */
  mirror(meetingId: string, text: string): void;
}>('meetingNotesHost');
