// Nothing calls it yet: a calendar event as nodes. It is a meeting that was not recorded, or more about one that was.
import { asNumber, asString } from '../../../../shared/basics/records.ts';
import { meetingNodeId, NODE_FLAGS, type GraphBatch, type GraphNodeEntry } from '../graph/vocabulary.ts';
import { entityKeysFor, nameKey } from '../links/names.ts';
import { blindRef, text, texts } from './common.ts';

const MAX_NAME = 120;

interface Attendee {
  name?: string;
  email?: string;
  /** The user. */
  self?: boolean;
  /** "declined" and others. */
  response?: string;
}

export interface CalendarMeetingInput {
  eventId: string;
  /** The recorded meeting that belongs to it. */
  wrapMeetingId?: string;
  startMs: number;
  endMs?: number;
  title?: string;
  meetCode?: string;
  conferenceRecord?: string;
  iCalUid?: string;
  organizer?: string;
  attendees: readonly Attendee[];
}

function calendarMeetingId(eventId: string): string {
  return `mtg_cal_${eventId.replaceAll(/[^\w-]/g, '_').slice(0, 80)}`;
}

function eventNode(
  event: CalendarMeetingInput,
  id: string,
  ts: number,
  attendees: readonly Attendee[],
): GraphNodeEntry {
  return {
    id,
    kind: 'meeting',
    ts,
    src: 'calendar',
    srcRev: event.eventId,
    flags: NODE_FLAGS.unrecorded,
    body: {
      ts,
      endMs: Math.max(ts, asNumber(event.endMs, ts)),
      title: text(event.title, 300),
      platform: event.meetCode ? 'meet' : 'calendar',
      wrapId: null,
      recorded: false,
      fusionLevel: event.conferenceRecord ? 2 : 1,
      calendarEventId: event.eventId,
      iCalUid: event.iCalUid ?? null,
      meetCode: event.meetCode ?? null,
      conferenceRecord: event.conferenceRecord ?? null,
      organizer: event.organizer ?? null,
      participants: texts(
        attendees.map(({ name, email }) => name || email),
        MAX_NAME,
      ),
    },
  };
}

/** @public Nothing calls it yet */
export function calendarMeetingBatch(event: CalendarMeetingInput): GraphBatch {
  const meetingId = event.wrapMeetingId || calendarMeetingId(event.eventId);
  const meeting = meetingNodeId(meetingId);
  const ts = asNumber(event.startMs);
  const attendees = event.attendees.filter(({ name, email }) => name || email);

  const invited = attendees
    .filter(({ self }) => !self)
    .map(({ name, email, response }) => {
      const address = asString(email).trim().toLowerCase();
      const shownName = asString(name).trim() || (address.split('@', 1)[0] ?? '');
      return {
        name: shownName,
        address,
        response: response ?? null,
        person: blindRef('person', address || `name:${nameKey(shownName)}`),
        invitation: blindRef('att', `${meetingId}|${address || nameKey(shownName)}`),
      };
    });

  return {
    nodes: [
      ...(event.wrapMeetingId ? [] : [eventNode(event, meeting, ts, attendees)]),
      ...invited.flatMap(({ name, address, response, person, invitation }): GraphNodeEntry[] => [
        {
          id: person,
          kind: 'person',
          ts,
          src: 'calendar',
          body: { ts, names: texts([name]), emails: texts([address]), handles: {}, confirmed: false },
        },
        {
          id: invitation,
          kind: 'attendance',
          ts,
          parent: meeting,
          src: 'calendar',
          body: {
            ts,
            meetingId,
            personId: null,
            name: text(name, MAX_NAME),
            email: address || null,
            invited: true,
            response,
            talkMs: 0,
            turns: 0,
            words: 0,
          },
        },
      ]),
    ],
    edges: invited.map(({ person, invitation, response }) => ({
      a: person,
      rel: 'attended',
      b: meeting,
      // Too little to be followed when they declined.
      conf: response === 'declined' ? 0.3 : 0.9,
      via: 'calendar',
      own: invitation,
    })),
    entityKeys: invited.flatMap(({ name, address, person }) => entityKeysFor(person, [name], [address])),
  };
}
