// When a schedule is next due. Every time is local, and dates move by calendar days, so a routine keeps its
// wall-clock time across a daylight-saving change.
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { localDayKey, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { FLAGS } from '../../../core/machine/flags.ts';

const EVERY_DAY = [0, 1, 2, 3, 4, 5, 6];
const DEFAULT_TIME: TimeOfDay = { hour: 9, minute: 0 };
const DEFAULT_INTERVAL_MINUTES = 60;

interface TimeOfDay {
  hour: number;
  minute: number;
}

export function isDayOfWeek(day: number): boolean {
  return EVERY_DAY.includes(day);
}

function parseTime(text = ''): TimeOfDay | null {
  const match = /^(\d{1,2}):(\d{2})$/.exec(text.trim());
  if (!match) return null;
  const time = { hour: Number(match[1]), minute: Number(match[2]) };
  return time.hour <= 23 && time.minute <= 59 ? time : null;
}

export function wholeMinutes(minutes: number): number {
  return Math.max(1, Math.round(minutes));
}

function nextOfDays(days: readonly number[], { hour, minute }: TimeOfDay, from: number): number | null {
  const start = new Date(from);
  for (let ahead = 0; ahead <= EVERY_DAY.length; ahead++) {
    const candidate = new Date(start.getFullYear(), start.getMonth(), start.getDate() + ahead, hour, minute);
    if (days.includes(candidate.getDay()) && candidate.getTime() > from) return candidate.getTime();
  }
  return null;
}

function onDate(date: string, { hour, minute }: TimeOfDay, from: number): number | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(date);
  if (!match) return null;
  const moment = new Date(Number(match[1]), Number(match[2]) - 1, Number(match[3]), hour, minute);
  // A day that its month does not have rolls over into the next one.
  return localDayKey(moment) === date && moment.getTime() > from ? moment.getTime() : null;
}

/** The first due time after `from`; null when there is none. */
export function nextRun(schedule: Schedule, from = Date.now()): number | null {
  const time = parseTime(schedule.time) ?? DEFAULT_TIME;
  const days = schedule.days?.filter(isDayOfWeek) ?? [];
  switch (schedule.kind) {
    case 'interval':
      return from + wholeMinutes(asNumber(schedule.everyMinutes, DEFAULT_INTERVAL_MINUTES)) * MINUTE_MS;
    case 'daily':
      return nextOfDays(FLAGS.routines && days.length > 0 ? days : EVERY_DAY, time, from);
    case 'weekly':
      return nextOfDays(days, time, from);
    case 'once':
      return onDate(schedule.date?.trim() ?? '', time, from);
    default:
      return null;
  }
}

/**
 * A due time by the clock on the wall. That clock shows something else when the user has travelled, or has put the date
 * right, and the routine moves with it.
 */
export function dueByThisClock(schedule: Schedule, dueAt: number, now: number): number {
  const occurrence = schedule.kind === 'interval' ? dueAt : (nextRun(schedule, dueAt - 1) ?? dueAt);
  return Math.min(occurrence, nextRun(schedule, now) ?? occurrence);
}

/** However long ago it was. */
export function isDue(nextRunAt: number | undefined, now = Date.now()): nextRunAt is number {
  return Boolean(nextRunAt && nextRunAt <= now);
}
