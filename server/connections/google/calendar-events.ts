// Events between the program's plain form and Google's.
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { DAY_MS, DAY_SHAPE, HOUR_MS, utcDayKey } from '../../../src/shared/basics/time.ts';
import { type CalendarEvent, readEvent } from '../../../src/shared/connections/calendar.ts';
import { LOCAL_TIME } from '../../../src/shared/connections/local-time.ts';
import { Refused } from '../../http/route.ts';

/** One of the first two is set. In a patch the other is null, or the event's old one would stay beside it. */
interface GoogleTime {
  date?: string | null;
  dateTime?: string | null;
  timeZone?: string | null;
}

function dayAfter(day: string, days: number): string {
  return utcDayKey(Date.parse(day) + days * DAY_MS);
}

function googleTime(text: string, key: string, zone: string): GoogleTime {
  if (DAY_SHAPE.test(text)) return { date: text };
  const [, day, time, seconds = ':00'] = LOCAL_TIME.exec(text) ?? [];
  if (day) return { dateTime: `${day}T${time}${seconds}`, timeZone: zone };
  if (Number.isNaN(Date.parse(text)) || !/^\d{4}-\d{2}-\d{2}T/.test(text))
    throw new Refused(400, `"${key}" must be a date or a time, such as 2026-05-01 or 2026-05-01T09:00.`);
  return { dateTime: text, timeZone: zone };
}

/** An hour for a timed event, and the one day for an all-day event. */
function usualEnd({ date, dateTime, timeZone }: GoogleTime): GoogleTime {
  if (!dateTime) return { date };
  const isLocal = LOCAL_TIME.test(dateTime);
  const later = new Date(Date.parse(isLocal ? `${dateTime}Z` : dateTime) + HOUR_MS).toISOString();
  return { dateTime: isLocal ? later.slice(0, 'YYYY-MM-DDTHH:MM:SS'.length) : later, timeZone };
}

/** People name the last day; Google wants the one after it. */
function exclusive(end: GoogleTime): GoogleTime {
  return end.date ? { date: dayAfter(end.date, 1) } : end;
}

function patchOf(time: GoogleTime): GoogleTime {
  return time.date ? { ...time, dateTime: null, timeZone: null } : { ...time, date: null };
}

function timesOf(args: UnknownRecord, isNew: boolean): { start?: GoogleTime; end?: GoogleTime } {
  const zone = asTrimmed(args.timeZone) || Intl.DateTimeFormat().resolvedOptions().timeZone;
  const read = (key: string) => {
    const text = asTrimmed(args[key]);
    return text ? googleTime(text, key, zone) : undefined;
  };
  const start = read('start');
  const end = read('end');
  if (!isNew) return { start: start && patchOf(start), end: end && patchOf(exclusive(end)) };
  if (!start) throw new Refused(400, '"start" is required.');
  return { start, end: exclusive(end ?? usualEnd(start)) };
}

function attendeesOf(value: unknown): { email: string }[] | undefined {
  if (value === undefined) return undefined;
  const items = typeof value === 'string' ? value.split(/[,;\s]+/) : asList(value);
  return items
    .map(asTrimmed)
    .filter(Boolean)
    .map((email) => ({ email }));
}

/** Holds only what was given, so that a patch changes nothing else. */
export function toGoogleEvent(args: UnknownRecord, isNew: boolean): UnknownRecord {
  const text = (key: string) => (typeof args[key] === 'string' ? args[key] : undefined);
  return {
    summary: text('summary'),
    description: text('description'),
    location: text('location'),
    ...timesOf(args, isNew),
    attendees: attendeesOf(args.attendees),
  };
}

export function fromGoogleEvent(value: unknown): CalendarEvent {
  const event = asRecord(value);
  const start = asRecord(event.start);
  const end = asRecord(event.end);
  const allDay = typeof start.date === 'string';
  const lastDay = asString(end.date);
  return readEvent({
    ...event,
    allDay,
    start: allDay ? start.date : start.dateTime,
    end: allDay ? lastDay && dayAfter(lastDay, -1) : end.dateTime,
    meetLink: event.hangoutLink,
    link: event.htmlLink,
    attendees: asList(event.attendees)
      .map(asRecord)
      .map(({ email, responseStatus }) => ({ email, response: responseStatus })),
  });
}
