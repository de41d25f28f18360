// The user's primary Google Calendar.
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { localBound } from '../../../src/shared/connections/local-time.ts';
import { said } from '../../../src/shared/language/said.ts';
import type { ServerContext } from '../../context.ts';
import { type ApiRequest, json, refuse, Refused, type Reply, type Route } from '../../http/route.ts';
import { type ServiceRequest, setUpFirst } from '../connector.ts';
import { relayCall } from '../relay.ts';
import { fromGoogleEvent, toGoogleEvent } from './calendar-events.ts';
import { googleConnector } from './connector.ts';

const EVENTS = '/calendars/primary/events';
/** The program would take these for a lost sign-in or a missing connection. */
const MISLEADING = [401, 403, 409];
/** Everyone who is asked to an event hears of it. */
const NOTIFIED = { sendUpdates: 'all' };

type Operation = (args: UnknownRecord) => ServiceRequest;

function eventPath({ eventId }: UnknownRecord): string {
  const id = asTrimmed(eventId);
  if (!id) throw new Refused(400, '"eventId" is required.');
  return `${EVENTS}/${encodeURIComponent(id)}`;
}

function listRequest(args: UnknownRecord): ServiceRequest {
  if (asTrimmed(args.eventId)) return { path: eventPath(args) };
  const timeMax = localBound(args.timeMax);
  const isOver = Date.parse(asString(timeMax)) < Date.now();
  return {
    path: EVENTS,
    query: {
      // Each occurrence of a recurring event by itself; only then can they be in order.
      singleEvents: true,
      orderBy: 'startTime',
      // Otherwise the list would begin with the oldest event of all.
      timeMin: localBound(args.timeMin) ?? (isOver ? undefined : new Date().toISOString()),
      timeMax,
      q: args.query,
      maxResults: args.maxResults,
    },
  };
}

const OPERATIONS: Readonly<Record<string, Operation>> = {
  list: listRequest,
  create: (args) => ({ method: 'POST', path: EVENTS, query: NOTIFIED, body: toGoogleEvent(args, true) }),
  update: (args) => ({
    method: 'PATCH',
    path: eventPath(args),
    query: NOTIFIED,
    body: toGoogleEvent(args, false),
  }),
  delete: (args) => ({ method: 'DELETE', path: eventPath(args), query: NOTIFIED }),
};

async function callCalendar(request: ApiRequest, context: ServerContext): Promise<Reply> {
  const name = request.url.pathname.split('/').at(-1) ?? '';
  const operation = Object.hasOwn(OPERATIONS, name) && OPERATIONS[name];
  if (!operation) throw new Refused(404, 'The calendar has no such operation.');
  if (!context.google.client()) throw new Refused(409, setUpFirst('Google'), 'not_configured');

  const args = await request.json();
  const asked = { api: 'calendar', account: args.account, ...operation(args) };
  const call = { request: asked, context, read: context.variables(), signal: request.signal };
  const { ok, status, body } = await relayCall(googleConnector, call);
  const answer = asRecord(body);
  if (!ok) {
    const message =
      asString(asRecord(answer.error).message) || said('Google Calendar answered {status}.', { status });
    return refuse(MISLEADING.includes(status) || status < 400 ? 502 : status, message);
  }
  if (Array.isArray(answer.items))
    return json({ events: asList(answer.items).map(fromGoogleEvent), timeZone: answer.timeZone });
  return json(answer.id ? { event: fromGoogleEvent(answer) } : {});
}

export const CALENDAR_ROUTES: readonly Route[] = [
  { method: 'POST', path: '/api/google/calendar/*', access: 'signed-in', answer: callCalendar },
];
