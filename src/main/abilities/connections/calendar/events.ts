// What the calendar tools say of events, and how they prove that a change really is in the calendar.
import { asList, asString, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import {
  CALENDAR_ARGS,
  type CalendarEvent,
  type CalendarOperation,
} from '../../../../shared/connections/calendar.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import { counted } from '../../../../shared/text/strings.ts';

export const CALENDAR_NOT_CONNECTED = `NOT CONNECTED: Google Calendar has no connection in Dorvane, and none is needed. Do not ask the user to connect or set up anything. Do it in their Chrome instead, where they are already signed in: https://${SITES.calendar}, with the calendar links from your instructions.`;

/** Splits the arguments into those that the operation takes and the names of the others. */
export function proxyBody(
  operation: CalendarOperation,
  args: UnknownRecord,
): { body: UnknownRecord; ignored: string[] } {
  const allowed: readonly string[] = CALENDAR_ARGS[operation];
  const given = Object.entries(args).filter(([, value]) => (value ?? '') !== '');
  return {
    body: Object.fromEntries(given.filter(([key]) => allowed.includes(key))),
    ignored: given.map(([key]) => key).filter((key) => !allowed.includes(key)),
  };
}

function timeOf({ start, end, allDay }: CalendarEvent): string {
  if (!allDay) return `${start} to ${end}`;
  return end && end !== start ? `${start} to ${end} (all day)` : `${start} (all day)`;
}

export function describeEvent(event: CalendarEvent): string {
  const { id, summary, location, meetLink, attendees = [], status } = event;
  const people = attendees.map(({ email, response }) => (response ? `${email} (${response})` : email));
  const parts = [
    `"${summary}"`,
    timeOf(event),
    location && `at ${location}`,
    meetLink && `on ${meetLink}`,
    people.length > 0 && `with ${people.join(', ')}`,
    status && status !== 'confirmed' && `[${status}]`,
  ];
  return `${parts.filter(Boolean).join(' ')} — id ${id}`;
}

export function describeEvents(events: readonly CalendarEvent[], timeZone?: string): string {
  if (events.length === 0) return 'No events in that range.';
  const zone = timeZone ? ` (calendar time zone ${timeZone})` : '';
  const lines = events.map((event) => `- ${describeEvent(event)}`);
  return [`${counted(events.length, 'event')}${zone}:`, ...lines].join('\n');
}

export interface ReadBackProof {
  proved: boolean;
  /** Everyone who was to be asked is on the event. */
  invited: boolean;
  detail: string;
  claim: string;
}

function sameInstant(first: string, second: string): boolean {
  return first === second || Date.parse(first) === Date.parse(second);
}

/** In small letters. */
export function askedAttendees(value: unknown): string[] {
  const items = typeof value === 'string' ? value.split(/[,;\s]+/) : asList(value);
  return items.map((item) => asTrimmed(item).toLowerCase()).filter(Boolean);
}

function whyUnproved(
  asked: UnknownRecord,
  written: CalendarEvent,
  readBack: CalendarEvent | null,
): string | null {
  if (!readBack) return `the event ${written.id} could not be read back from Google Calendar`;
  if (readBack.id !== written.id)
    return `reading ${written.id} back returned a different event (${readBack.id})`;
  if (readBack.status === 'cancelled') return `the event ${written.id} reads back as cancelled`;
  const summary = asTrimmed(asked.summary);
  if (summary && summary !== readBack.summary)
    return `the event reads back titled "${readBack.summary}", not "${summary}"`;
  if (written.start && readBack.start && !sameInstant(written.start, readBack.start))
    return `the event reads back starting ${readBack.start}, not ${written.start}`;
  return null;
}

/** Judges a written event by what reading it again shows. */
export function checkReadBack(
  asked: UnknownRecord,
  written: CalendarEvent,
  readBack: CalendarEvent | null,
): ReadBackProof {
  const detail = `event ${written.id}${written.link ? ` — ${written.link}` : ''}`;
  const doubt = whyUnproved(asked, written, readBack);
  if (doubt !== null || !readBack) return { proved: false, invited: false, detail, claim: asString(doubt) };

  const wanted = askedAttendees(asked.attendees);
  const present = new Set(readBack.attendees?.map(({ email }) => email.toLowerCase()));
  const invited = wanted.length > 0 && wanted.every((email) => present.has(email));
  const guests = invited ? `, with ${wanted.join(', ')} invited` : '';
  const claim = `"${readBack.summary}" is in Google Calendar at ${readBack.start}, read back by id${guests}`;
  return { proved: true, invited, detail, claim };
}

/** Judges a deletion. `status` is that of reading the event again. */
export function checkDeleted(status: number, readBack: CalendarEvent | null): { gone: boolean; why: string } {
  if (status === 404 || status === 410) return { gone: true, why: 'reading it back by id finds nothing' };
  if (readBack?.status === 'cancelled')
    return { gone: true, why: 'reading it back by id shows it cancelled' };
  if (readBack) return { gone: false, why: `reading it back by id still finds "${readBack.summary}"` };
  return { gone: false, why: 'it could not be read back to check' };
}
