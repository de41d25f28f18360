// Reminders and alarms. An alarm is a reminder that rings until the user stops it.
import type { DescribedSchedule } from '../agent/routines/schedule.ts';
import type { Repeat } from './repeat.ts';

export interface ReminderEvent {
  at: number;
  action: 'fired' | 'done' | 'snoozed' | 'missed';
}

/** Times are milliseconds since the epoch. */
export interface Reminder {
  id: string;
  /** What to remind of. For an alarm its label, which may be empty. */
  text: string;
  /** The next occurrence. A series moves it on. */
  dueAt: number;
  repeat: Repeat;
  /** The note that it was made from. */
  noteId?: string;
  createdAt: number;
  /** A one-off that fired stays pending until it is done, snoozed or long past. */
  status: 'pending' | 'done' | 'cancelled';
  firedAt?: number;
  /** Replaces the occurrence that it puts off. The series goes on at its own time. */
  snoozedUntil?: number;
  doneAt?: number;
  history: ReminderEvent[];
  alarm?: true;
  /** The occurrence that an alarm rings for, until somebody stops it. */
  ringsFor?: number;
  /** It was asked for after so many minutes or hours, and not at a time of the clock. */
  fromNow?: true;
  /** The series' minute of the day, while its next occurrence has to leave it for a skipped hour. */
  clockMinute?: number;
  /** The day of the month of a monthly series, while its next occurrence lies in a month without it. */
  monthDay?: number;
}

export interface ReminderInput {
  text?: string;
  dueAt?: number;
  repeat?: Repeat;
  noteId?: string;
  alarm?: boolean;
  /** For a monthly series that begins in a month without that day. */
  monthDay?: number;
  fromNow?: boolean;
}

export type ReminderPatch = Partial<
  Pick<Reminder, 'text' | 'dueAt' | 'repeat' | 'status' | 'noteId' | 'snoozedUntil'>
> & { alarm?: boolean; fromNow?: boolean };

export interface AlarmView {
  id: string;
  label: string;
  nextAt: number;
  repeat: Repeat;
  snoozed: boolean;
}

export interface AlarmInput {
  label?: string;
  dueAt?: number;
  repeat?: Repeat;
}

export interface UpcomingItem {
  kind: 'reminder' | 'routine';
  id: string;
  label: string;
  dueAt: number;
  /** In words, such as "every day". */
  repeat: string;
  /** Of a routine. */
  schedule?: DescribedSchedule;
  /** Of a routine that has a run going on. */
  running?: true;
  detail: string;
  status: string;
  alarm?: true;
}

export interface RingingAlarm {
  id: string;
  text: string;
  /** The occurrence that rings. */
  dueAt: number;
  /** How late it rings, when the computer was asleep. */
  lateMs: number;
}
