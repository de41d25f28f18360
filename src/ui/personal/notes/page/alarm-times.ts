// The times of alarms as a time field shows and takes them.
import type { AlarmView } from '../../../../shared/notes/reminder.ts';
import { nextDue } from '../../../../shared/notes/repeat.ts';

const TIME = /^(\d{1,2}):(\d{2})$/;

/** Null for a text that is no time. */
function timeOn(day: number, text: string): Date | null {
  const [, hour, minute] = TIME.exec(text) ?? [];
  if (hour === undefined || minute === undefined) return null;
  const date = new Date(day);
  date.setHours(Number(hour), Number(minute), 0, 0);
  return date;
}

/** Today at that time, or tomorrow once it has passed. */
export function nextTimeAt(text: string, now = Date.now()): number | null {
  const date = timeOn(now, text);
  if (date && date.getTime() <= now) date.setDate(date.getDate() + 1);
  return date && date.getTime();
}

/** An alarm that does not come back every day keeps its day. */
export function movedTo({ nextAt, repeat }: AlarmView, text: string): number | null {
  if (repeat === 'none' || repeat === 'daily' || repeat === 'weekdays') return nextTimeAt(text);
  const date = timeOn(nextAt, text);
  return date && nextDue(date.getTime(), repeat, Date.now());
}
