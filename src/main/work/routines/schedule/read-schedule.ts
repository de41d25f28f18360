// Schedules as a model or a page writes them, and the clock line that a model works its dates out from.
import type { Schedule } from '../../../../shared/agent/routines/routine.ts';
import { asRecord, isOneOf, isRecord, oneOf, toText } from '../../../../shared/basics/records.ts';
import {
  DAY_MS,
  DAY_NAMES,
  HOUR_MS,
  hourMinute,
  localDayKey,
  MINUTE_MS,
} from '../../../../shared/basics/time.ts';
import { workingDays } from '../../../../shared/times/home.ts';
import { isDayOfWeek, wholeMinutes } from './next-run.ts';

const KINDS = ['daily', 'weekly', 'interval', 'once', 'manual'] as const;
const MAX_FOLLOW_UP_MS = 366 * DAY_MS;

/** Models often write a number as text. NaN for anything else. */
function numberIn(value: unknown): number {
  return typeof value === 'boolean' ? NaN : Number(toText(value).trim() || NaN);
}

/** Tells a schedule from what `readSchedule` could only take for "manual". */
export function hasScheduleKind(value: unknown): boolean {
  return isOneOf(asRecord(value).kind, KINDS);
}

export function readSchedule(value: unknown): Schedule {
  const { kind, time, date, days, everyMinutes } = asRecord(value);
  const minutes = numberIn(everyMinutes);
  return {
    kind: oneOf(kind, KINDS, 'manual'),
    ...(typeof time === 'string' && { time }),
    ...(typeof date === 'string' && { date }),
    ...(Array.isArray(days) && { days: days.map(numberIn).filter(isDayOfWeek) }),
    ...(Number.isFinite(minutes) && { everyMinutes: wholeMinutes(minutes) }),
  };
}

export function nowLine(date = new Date()): string {
  return `Now (local time): ${DAY_NAMES[date.getDay()]} ${localDayKey(date)} ${hourMinute(date)}.`;
}

/** They differ between countries. */
export function workingDaysLine(): string {
  return `Working days here: ${workingDays().join(', ')}.`;
}

/** A one-off after a delay of `minutes`, `hours` and `days`. It is never early. */
export function followUpSchedule(after: unknown, now = Date.now()): Schedule | null {
  if (!isRecord(after)) return null;
  const amount = (value: unknown) => (Number.isFinite(numberIn(value)) ? Math.max(0, numberIn(value)) : 0);
  const delayMs =
    amount(after.minutes) * MINUTE_MS + amount(after.hours) * HOUR_MS + amount(after.days) * DAY_MS;
  if (delayMs < MINUTE_MS || delayMs > MAX_FOLLOW_UP_MS) return null;
  const due = new Date((Math.ceil(now / MINUTE_MS) + Math.round(delayMs / MINUTE_MS)) * MINUTE_MS);
  return { kind: 'once', date: localDayKey(due), time: hourMinute(due) };
}
