// Which of the calendar's events a call is. Where two would do, neither is taken.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { CalendarEvent } from '../../../../shared/connections/calendar.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import type { GoogleEventRef } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { meetCodeOf } from '../../../../shared/meetings/meet-code.ts';
import { hasVideoLink } from '../calls/sites.ts';

/** A meeting may begin this long before its event. */
const EARLY_MS = 15 * MINUTE_MS;
/** And this long after its end. */
const LATE_MS = 30 * MINUTE_MS;
const MAX_INVITEES = 60;
const MAX_TITLE_CHARS = 300;

const CALENDAR_PAGE = /^https:\/\/(?:calendar\.google\.com\/|(?:www\.)?google\.com\/calendar\/)/;

export type PlannedMeeting = Pick<CalendarEvent, 'id' | 'summary' | 'start' | 'end' | 'meetLink'>;

export interface CallToLink {
  platform: MeetPlatform;
  code: string | null;
  title: string;
}

type Match = { event: CalendarEvent; matchedBy: GoogleEventRef['matchedBy'] };

function isOn({ start, end }: { start: string; end: string }, now: number): boolean {
  return Date.parse(start) - EARLY_MS <= now && now <= Date.parse(end) + LATE_MS;
}

function onlyOne<Event>(events: readonly Event[]): Event | null {
  return events.length === 1 ? (events[0] ?? null) : null;
}

export function isTimed({ id, allDay, status }: CalendarEvent): boolean {
  return id !== '' && !allDay && status !== 'cancelled';
}

/** `text` is the call's code, or its title. */
export function matchPlannedMeeting(
  planned: readonly PlannedMeeting[],
  now: number,
  text: string,
): PlannedMeeting | null {
  const code = meetCodeOf(text);
  const named = code && planned.find(({ meetLink }) => meetCodeOf(meetLink) === code);
  return named || onlyOne(planned.filter((meeting) => isOn(meeting, now)));
}

export function matchCalendarEvent(
  events: readonly CalendarEvent[],
  { platform, code, title }: CallToLink,
  now: number,
): Match | null {
  const usable = events.filter(isTimed);
  const wanted = code ?? meetCodeOf(title);
  const named = wanted && usable.find(({ meetLink }) => meetCodeOf(meetLink) === wanted);
  if (named) return { event: named, matchedBy: 'code' };

  const fits = ({ meetLink, location = '', description = '' }: CalendarEvent) =>
    Boolean(meetLink) || (platform !== 'google_meet' && hasVideoLink(`${location} ${description}`));
  const event = onlyOne(usable.filter((candidate) => isOn(candidate, now) && fits(candidate)));
  return event && { event, matchedBy: 'time' };
}

export function toGoogleRef({ event, matchedBy }: Match): GoogleEventRef {
  const { id, summary, start, end, link = '', meetLink, attendees = [] } = event;
  return {
    eventId: id,
    title: cutText(summary.trim(), MAX_TITLE_CHARS),
    start,
    end,
    link: CALENDAR_PAGE.test(link) ? link : null,
    meetCode: meetCodeOf(meetLink),
    invitees: attendees
      .filter(({ email }) => email.includes('@'))
      .slice(0, MAX_INVITEES)
      .map(({ email, response }) => ({ email: email.trim().toLowerCase(), response: response ?? null })),
    matchedBy,
  };
}

/** The title that the meeting should carry. */
export function titleWithEvent(title: string, event: GoogleEventRef): string {
  return event.title && event.title !== '(no title)' ? event.title : title;
}
