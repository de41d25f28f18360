// Shows what is due, each occurrence once. What was missed while the computer slept is recorded.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { Reminder } from '../../../../shared/notes/reminder.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { dateIsSure } from '../../../core/store/sure-date.ts';
import { oneLine } from '../../../agent/memory/text/measures.ts';
import { ringAlarm } from '../alarm/ringer.ts';
import {
  findReminder,
  followTimeZone,
  keepReminders,
  listReminders,
  movedOn,
  settleAlarm,
  withEvent,
} from '../store/reminders.ts';
import { ALARM_LATE_RING_MS, type DueEntry, dueReminders, isStaleOneOff } from './due.ts';
import { type ShownReminder, showReminders } from './toast.ts';

const log = logger('reminders');

const LOGGED_CHARS = 60;
/** What comes later than this says so. */
const NOTABLY_LATE_MS = 5 * MINUTE_MS;

/** The occurrence of each reminder that was shown last, for when the file could not take it. */
const presented = new Map<string, number>();

/** Its next occurrence is a new one, also at the same time. */
export function forgetPresented(id: string): void {
  presented.delete(id);
}

export function retireStaleReminders(now = Date.now()): number {
  const stale = listReminders().filter((reminder) => isStaleOneOff(reminder, now));
  if (stale.length === 0) return 0;
  const retired = (reminder: Reminder): Reminder => {
    const { snoozedUntil: _, ...rest } = withEvent(reminder, 'missed', now);
    return { ...rest, status: 'done' };
  };
  keepReminders(listReminders().map((reminder) => (stale.includes(reminder) ? retired(reminder) : reminder)));
  log.info(
    `closed ${stale.length} one-off reminder(s) whose time passed more than 12 hours ago — marked missed`,
  );
  return stale.length;
}

/** The series goes on at its own time, whenever it was snoozed to. */
function handled({ reminder, occurrence, verdict, lateMs }: DueEntry, now: number): Reminder {
  if (verdict === 'missed') {
    const minutes = Math.round(lateMs / MINUTE_MS);
    // The log masks what is quoted, so the words must not end the quotation themselves.
    const text = oneLine(reminder.text, LOGGED_CHARS).replaceAll('"', '');
    log.info(`"${text}" was ${minutes} minutes late — recorded as missed`);
  }
  const { snoozedUntil: _, ...rest } = withEvent(reminder, verdict === 'due' ? 'fired' : 'missed', now);
  const rings = reminder.alarm && { ringsFor: occurrence };
  return { ...movedOn(rest, now), ...(verdict === 'due' && { firedAt: now, ...rings }) };
}

/** Rings what rings, and answers the others. */
function toShow({ reminder, occurrence, lateMs }: DueEntry): ShownReminder | [] {
  const { id, text, noteId, alarm } = reminder;
  if (presented.get(id) === occurrence) {
    log.info(`${id} was already shown for this time — not showing it twice`);
    return [];
  }
  presented.set(id, occurrence);
  const isLate = lateMs > NOTABLY_LATE_MS;
  // Without a display nobody would see its window, or could stop it.
  const rings = alarm && capabilityOn('shortcuts');
  if (rings) {
    ringAlarm({ id, text, dueAt: occurrence, lateMs: isLate ? lateMs : 0 });
    return [];
  }
  if (alarm) settleAlarm(id, 0);
  const sound = alarm || getSettings().reminderSound;
  return { id, text, noteId, sound, ...(isLate && { wasDueAt: occurrence }) };
}

const present = (due: readonly DueEntry[]) => showReminders(due.flatMap(toShow));

/**
 * While the date is in doubt: what came due since the program started is shown, and nothing is noted. By a clock that is
 * a year ahead, a daily reminder would move on by a year, and all others would be closed as missed.
 */
function showWithoutNoting(now: number): Reminder[] {
  const due = dueReminders(now).filter(
    ({ reminder, occurrence, verdict }) =>
      verdict === 'due' && occurrence >= performance.timeOrigin && presented.get(reminder.id) !== occurrence,
  );
  present(due);
  return due.map(({ reminder }) => reminder);
}

/** The program has ended, or the power has gone, while these rang. Nobody may have heard them. */
function ringOn(now: number): void {
  for (const { id, text, ringsFor } of listReminders()) {
    if (ringsFor === undefined || presented.get(id) === ringsFor) continue;
    presented.set(id, ringsFor);
    const lateMs = now - ringsFor;
    if (lateMs > ALARM_LATE_RING_MS) settleAlarm(id, 0);
    else ringAlarm({ id, text, dueAt: ringsFor, lateMs: lateMs > NOTABLY_LATE_MS ? lateMs : 0 });
  }
}

/** Answers those that were shown. */
export function tickReminders(now = Date.now()): Reminder[] {
  followTimeZone();
  if (!dateIsSure()) return showWithoutNoting(now);
  ringOn(now);
  retireStaleReminders(now);
  const entries = dueReminders(now).filter(({ verdict }) => verdict !== 'waiting');
  if (entries.length === 0) return [];
  const entryOf = new Map(entries.map((entry) => [entry.reminder.id, entry]));
  keepReminders(
    listReminders().map((reminder) => {
      const entry = entryOf.get(reminder.id);
      return entry ? handled(entry, now) : reminder;
    }),
  );
  // What comes every day comes again soon, and nobody is woken half a day late. Of all else the user is told.
  const isOver = ({ repeat, alarm }: Reminder) => alarm || repeat === 'daily' || repeat === 'weekdays';
  present(entries.filter(({ reminder, verdict }) => verdict === 'due' || !isOver(reminder)));
  const due = entries.filter(({ verdict }) => verdict === 'due');
  return due.map(({ reminder }) => findReminder(reminder.id) ?? reminder);
}
