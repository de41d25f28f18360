// What meetings give to the notes.
import { Slot } from '../../../shared/basics/slot.ts';
import type { Note } from '../../../shared/notes/note.ts';

/** The stored meetings as entries of the notebook, made with `meetingAsNote`. */
export const meetingEntries = new Slot<() => Promise<readonly Note[]>>('meetingEntries');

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
