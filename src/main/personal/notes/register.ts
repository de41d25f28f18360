// Notes, reminders and alarms. See docs/personal/notes.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { reminderToasts } from '../../core/lifecycle/slots.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { duckAlarm as duckAlarmSlot, lateNote, spokenBranches } from '../../dictation/slots.ts';
import { closeAlarmWindow, duckAlarm } from './alarm/ringer.ts';
import { noteBranch, saveLateNote } from './dictation/note-branch.ts';
import { registerNoteHandlers } from './handlers.ts';
import { parseActivation } from './reminders/activation.ts';
import { closeAnsweredNotices, forgetNotices } from './reminders/open-notices.ts';
import { startScheduler, stopScheduler } from './reminders/scheduler.ts';
import { forgetNotes } from './store/notes.ts';
import {
  findReminder,
  forgetReminders,
  markDone,
  onRemindersChanged,
  snoozeReminder,
} from './store/reminders.ts';
import { noteTools } from './tools.ts';

/** Windows keeps old toasts, and their buttons with them. */
function requireReminder(id: string): string {
  if (!findReminder(id)) throw new Error('a toast button named a reminder that is no longer here');
  return id;
}

/** Gives its own undo, for a process that outlives the program. */
export function registerNotes(): Unsubscribe {
  const undos = [
    ...registerNoteHandlers(),
    onRemindersChanged(closeAnsweredNotices),
    registerTools(noteTools),
    spokenBranches.fill('note', noteBranch),
    lateNote.fill(saveLateNote),
    duckAlarmSlot.fill(duckAlarm),
    reminderToasts.fill({
      parseActivation,
      markDone: (id) => void markDone(requireReminder(id)),
      snoozeReminder: (id, minutes) => void snoozeReminder(requireReminder(id), minutes),
    }),
  ];
  return combinedUndo(undos);
}

export function startReminders(): void {
  if (FLAGS.reminders) startScheduler();
}

/** Resolves when the speakers are as loud as before the alarm that was ringing. */
export function stopNotes(): Promise<void> {
  stopScheduler();
  const silent = closeAlarmWindow();
  forgetNotes();
  forgetReminders();
  forgetNotices();
  return silent;
}
