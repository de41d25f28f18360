// Which reminders are due, and which came too late to be shown. Decisions only: tick.ts acts on them.
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import type { AlarmView, Reminder } from '../../../../shared/notes/reminder.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { listReminders, movedOn, scheduledOccurrence } from '../store/reminders.ts';

/** Somebody who wanted to be woken still wants to know; after this long it is another day. */
export const ALARM_LATE_RING_MS = 12 * HOUR_MS;
const STALE_ONE_OFF_MS = 12 * HOUR_MS;
const DEFAULT_CATCH_UP_MINUTES = 120;

export interface DueEntry {
  reminder: Reminder;
  /** The time that is looked at. */
  occurrence: number;
  verdict: 'waiting' | 'due' | 'missed';
  lateMs: number;
}

/** A snooze that has passed gives way to a later time of the series that has passed as well. */
function occurrenceOf(reminder: Reminder, now: number): number {
  const { snoozedUntil, repeat } = reminder;
  const scheduled = scheduledOccurrence(reminder, now);
  if (snoozedUntil === undefined) return scheduled;
  const isOvertaken = repeat !== 'none' && snoozedUntil <= now && scheduled <= now;
  return isOvertaken ? Math.max(snoozedUntil, scheduled) : snoozedUntil;
}

function wasHandled({ history }: Reminder, occurrence: number): boolean {
  return history.some(({ at, action }) => at >= occurrence && (action === 'fired' || action === 'missed'));
}

function catchUpMs(): number {
  const { catchUpWindowMinutes: minutes } = getSettings();
  return (Number.isFinite(minutes) && minutes >= 0 ? minutes : DEFAULT_CATCH_UP_MINUTES) * MINUTE_MS;
}

const isPending = ({ status }: Reminder) => status === 'pending';

export function dueReminders(now: number): DueEntry[] {
  return listReminders()
    .filter(isPending)
    .map((reminder) => {
      const occurrence = occurrenceOf(reminder, now);
      if (occurrence > now || wasHandled(reminder, occurrence))
        return { reminder, occurrence, verdict: 'waiting', lateMs: 0 };
      const lateMs = now - occurrence;
      const limit = reminder.alarm ? ALARM_LATE_RING_MS : catchUpMs();
      return { reminder, occurrence, verdict: lateMs <= limit ? 'due' : 'missed', lateMs };
    });
}

/** A one-off that was shown and that nobody reacted to, long after its time. */
export function isStaleOneOff(reminder: Reminder, now: number): boolean {
  const { repeat, snoozedUntil, dueAt } = reminder;
  const at = snoozedUntil ?? dueAt;
  return isPending(reminder) && repeat === 'none' && now - at > STALE_ONE_OFF_MS && wasHandled(reminder, at);
}

/** The occurrence that is next to be shown, which may have passed; null when nothing more comes. */
function nextOccurrence(reminder: Reminder, now: number): number | null {
  const occurrence = occurrenceOf(reminder, now);
  if (occurrence > now || !wasHandled(reminder, occurrence)) return occurrence;
  return reminder.repeat === 'none' ? null : movedOn(reminder, now).dueAt;
}

type MadeInto = Pick<Note, 'id' | 'promotedTo'>;

export function isFromNote(reminder: Reminder, { id, promotedTo }: MadeInto): boolean {
  return reminder.noteId === id || reminder.id === promotedTo?.id;
}

/** The reminders and alarms that were made from a note and are still to come, each with its next time. Soonest first. */
export function comingFromNote(note: MadeInto, now = Date.now()): { reminder: Reminder; at: number }[] {
  return listReminders()
    .filter((reminder) => isPending(reminder) && isFromNote(reminder, note))
    .flatMap((reminder) => {
      const at = nextOccurrence(reminder, now);
      return at === null ? [] : [{ reminder, at }];
    })
    .toSorted((first, second) => first.at - second.at);
}

/** When the next tick has something to do: now, while something waits to be shown. */
export function nextReminderAt(now = Date.now()): number | null {
  const times = listReminders()
    .filter(isPending)
    .map((reminder) => nextOccurrence(reminder, now))
    .filter((time) => time !== null);
  return times.length > 0 ? Math.max(now, Math.min(...times)) : null;
}

/** Soonest first. A one-off that has rung is left out, unless it was snoozed. */
export function listAlarms(now = Date.now()): AlarmView[] {
  return listReminders()
    .filter((reminder) => reminder.alarm && isPending(reminder))
    .flatMap((reminder) => {
      const { id, text: label, repeat, snoozedUntil } = reminder;
      const nextAt = nextOccurrence(reminder, now);
      return nextAt === null ? [] : [{ id, label, nextAt, repeat, snoozed: snoozedUntil !== undefined }];
    })
    .toSorted((first, second) => first.nextAt - second.nextAt);
}
