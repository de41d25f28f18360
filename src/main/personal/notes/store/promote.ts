// Turning a note into a reminder or an alarm.
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import { alarmLabel, saysAlarm } from '../../../../shared/notes/spoken/thought.ts';
import { parseWhen } from '../../../../shared/notes/spoken/when.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getNote, updateNote } from './notes.ts';
import { createReminder } from './reminders.ts';

/** A reminder without a time comes after this long. */
const WITHOUT_TIME_MS = HOUR_MS;

export interface Promotion {
  note: Note;
  createdId: string;
  kind: string;
}

/** Throws when nothing was made, with a reason; the note is then as it was. */
export function promoteNote(id: string, kind: 'reminder' | 'routine', at = Date.now()): Promotion {
  if (isIncognito()) throw new Error('Notes are read-only in Incognito.');
  const note = getNote(id);
  if (!note) throw new Error(`[notes] there is no note ${id} to promote`);
  const { text, promotedTo } = note;
  if (promotedTo) return { note, createdId: promotedTo.id, kind: promotedTo.kind };
  // A routine is a task for the agent, which the user sets up on its own page.
  if (kind !== 'reminder') throw new Error(`promoting a note to a ${kind} is not wired yet`);

  const alarm = saysAlarm(text);
  const time = parseWhen(text, at, { soonest: alarm });
  if (alarm && !time) throw new Error('an alarm needs a time');
  const reminder = createReminder({
    text: alarm ? alarmLabel(text, at) : text,
    dueAt: time?.at ?? at + WITHOUT_TIME_MS,
    repeat: time?.repeat ?? 'none',
    noteId: id,
    alarm,
  });
  const promoted = { kind, id: reminder.id, at };
  updateNote(id, { promotedTo: promoted }, at);
  return { note: { ...note, promotedTo: promoted, updatedAt: at }, createdId: reminder.id, kind };
}
