// Taking reminders and alarms away, also while one rings: an alarm on its own, or all that were made from a note.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { forgetWaitingAlarm, ringingAlarm, stopAlarm } from '../alarm/ringer.ts';
import { deleteNote, getNote, listNotes, restoreNote } from '../store/notes.ts';
import {
  deleteReminder,
  dropReminders,
  findReminder,
  keepReminders,
  listReminders,
} from '../store/reminders.ts';
import { isFromNote } from './due.ts';
import { forgetPresented } from './tick.ts';

function silence(id: string): void {
  if (ringingAlarm()?.id === id) stopAlarm(0, { report: false });
  forgetWaitingAlarm(id);
  forgetPresented(id);
}

/** False when there is no such alarm. Throws when it cannot be taken out of the file. */
export function cancelAlarm(id: string): boolean {
  if (!findReminder(id)?.alarm) return false;
  silence(id);
  deleteReminder(id);
  return true;
}

/**
 * The reminders and alarms that were made from the note go with it, and come back with it. Gives the way back, or
 * nothing where no note was deleted: in incognito it stays. Throws when it cannot be taken out of the file.
 */
export function deleteNoteWhole(id: string): Unsubscribe | undefined {
  const note = getNote(id);
  if (!note) return undefined;
  deleteNote(id);
  if (getNote(id)) return undefined;
  const made = listReminders().filter((reminder) => isFromNote(reminder, note));
  // What was asked for twice was set once, and still stands for the other note.
  const other = listNotes().find(({ promotedTo }) => made.some((reminder) => reminder.id === promotedTo?.id));
  if (other) {
    const passedOn = (reminder: Reminder) => ({ ...reminder, noteId: other.id });
    keepReminders(listReminders().map((each) => (made.includes(each) ? passedOn(each) : each)));
    return () => restoreNote(note);
  }
  for (const reminder of made) silence(reminder.id);
  const putBack = dropReminders(made);
  return () => {
    restoreNote(note);
    putBack();
  };
}
