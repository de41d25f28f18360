// The records that calendar calls carry.
import { asList, asRecord, asString, type UnknownRecord } from '../basics/records.ts';

/** The arguments that each operation passes on. */
export const CALENDAR_ARGS = {
  list: ['timeMin', 'timeMax', 'query', 'maxResults', 'eventId'],
  create: ['summary', 'start', 'end', 'description', 'location', 'attendees', 'timeZone'],
  update: ['eventId', 'summary', 'start', 'end', 'description', 'location', 'attendees', 'timeZone'],
  delete: ['eventId'],
} as const;

export type CalendarOperation = keyof typeof CALENDAR_ARGS;

export interface CalendarEvent {
  id: string;
  summary: string;
  /** With a UTC offset; for an all-day event the first and the last day. */
  start: string;
  end: string;
  allDay: boolean;
  location?: string;
  description?: string;
  meetLink?: string;
  attendees?: { email: string; response?: string }[];
  /** "confirmed", "cancelled" or another. */
  status?: string;
  /** Its page in the calendar's web app. */
  link?: string;
}

export function readEvent(value: UnknownRecord): CalendarEvent {
  const text = (key: string) => asString(value[key]) || undefined;
  const attendees = asList(value.attendees)
    .map(asRecord)
    .map(({ email, response }) => ({ email: asString(email), response: asString(response) || undefined }));
  return {
    id: asString(value.id),
    summary: asString(value.summary),
    start: asString(value.start),
    end: asString(value.end),
    allDay: value.allDay === true,
    location: text('location'),
    description: text('description'),
    meetLink: text('meetLink'),
    attendees: attendees.length > 0 ? attendees : undefined,
    status: text('status'),
    link: text('link'),
  };
}
