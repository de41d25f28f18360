// The user's Google Calendar: which Google Meet calls are planned today, and which event a meeting is.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { CalendarState, GoogleEventRef } from '../../../../shared/meetings/wrap.ts';
import { calendarCall } from '../../../abilities/connections/calls/calendar-call.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  type CallToLink,
  isTimed,
  matchCalendarEvent,
  matchPlannedMeeting,
  type PlannedMeeting,
  toGoogleRef,
} from './match.ts';

const log = logger('meet');

const REFRESH_MS = 15 * MINUTE_MS;
const MAX_EVENTS = 50;

export interface CalendarLink {
  event: GoogleEventRef | null;
  state: CalendarState;
}

let planned: PlannedMeeting[] = [];
let refreshing: NodeJS.Timeout | undefined;

function listEvents(from: number, to: number) {
  const [timeMin, timeMax] = [from, to].map((time) => new Date(time).toISOString());
  return calendarCall('list', { timeMin, timeMax, maxResults: MAX_EVENTS });
}

async function refresh(): Promise<void> {
  if (!isConnected('calendar')) {
    planned = [];
    return;
  }
  try {
    const { ok, events = [] } = await listEvents(Date.now() - 2 * HOUR_MS, Date.now() + 12 * HOUR_MS);
    if (ok && refreshing) planned = events.filter((event) => isTimed(event) && event.meetLink);
  } catch (error) {
    log.warn(`could not read today's calendar: ${errorMessage(error)}`);
  }
}

export function followCalendarMeetings(on: boolean): void {
  if (on === (refreshing !== undefined)) return;
  clearInterval(refreshing);
  refreshing = undefined;
  planned = [];
  if (!on) return;
  refreshing = setInterval(() => void refresh(), REFRESH_MS).unref();
  log.info("following the calendar's Google Meet meetings");
  void refresh();
}

/** `text` is the call's code, or its title. */
export function plannedMeetingFor(text: string): PlannedMeeting | null {
  return matchPlannedMeeting(planned, Date.now(), text);
}

/** `at` is when the meeting began. */
export async function calendarEventFor(call: CallToLink, at = Date.now()): Promise<CalendarLink> {
  if (!isConnected('calendar')) return { event: null, state: 'not-connected' };
  try {
    const { ok, status, notConnected, events = [] } = await listEvents(at - 3 * HOUR_MS, at + 3 * HOUR_MS);
    if (notConnected) return { event: null, state: 'not-connected' };
    if (!ok) {
      log.warn(`the calendar could not be read to link this meeting (${status})`);
      return { event: null, state: 'unreadable' };
    }
    const match = matchCalendarEvent(events, call, at);
    if (!match) return { event: null, state: 'no-event' };
    log.info(`linked to its calendar event (matched by ${match.matchedBy})`);
    return { event: toGoogleRef(match), state: 'linked' };
  } catch (error) {
    log.warn(`the calendar could not be read to link this meeting: ${errorMessage(error)}`);
    return { event: null, state: 'unreadable' };
  }
}
