// The user's Google Calendar: events, free time, and changes that are read back by id.
import type { StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { naming, phraseOf, quoting, type StepWords } from '../../../../shared/agent/step-words.ts';
import { asString, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { DAY_SHAPE, midnightAfter } from '../../../../shared/basics/time.ts';
import type { CalendarEvent, CalendarOperation } from '../../../../shared/connections/calendar.ts';
import { LOCAL_TIME, localBound } from '../../../../shared/connections/local-time.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { confirmed, showingWhatItFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { FailedResult, Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { calendarCall, type CalendarCallResult } from '../../connections/calls/calendar-call.ts';
import {
  askedAttendees,
  CALENDAR_NOT_CONNECTED,
  checkDeleted,
  checkReadBack,
  describeEvent,
  describeEvents,
  proxyBody,
} from '../../connections/calendar/events.ts';
import { boundDate, describeFree, freeSlots } from '../../connections/calendar/free-time.ts';
import { localMinute } from '../formats/times.ts';
import { proved, unconfirmed } from '../frame/outcomes.ts';

const FREE_EVENTS = 50;

/** The events that were read, by their ids. */
const eventsSeen = new Map<string, CalendarEvent>();

const invites = ({ attendees }: UnknownRecord) => [attendees ?? []].flat().length > 0;

/** Whoever is invited hears of a change. An entry of one's own can be taken out, or changed back. */
const ASKS: Record<CalendarOperation, (args: UnknownRecord) => boolean> = {
  list: () => false,
  create: invites,
  update: (args) => {
    const event = eventsSeen.get(asString(args.eventId));
    return !event || Boolean(event.attendees) || invites(args);
  },
  delete: () => true,
};

function nameOfEvent(id: string): string | undefined {
  const event = eventsSeen.get(id);
  return event && `${event.summary}, ${event.start}`;
}

/** As `calendarCall`, and remembers the events that it was told of. */
async function callCalendar(...call: Parameters<typeof calendarCall>): Promise<CalendarCallResult> {
  const answer = await calendarCall(...call);
  for (const event of [answer.event ?? [], answer.events ?? []].flat()) eventsSeen.set(event.id, event);
  return answer;
}

function ignoredNote(ignored: readonly string[]): string {
  const names = quotedList(ignored);
  return names && `\n(ignored ${names} — not an argument of this tool)`;
}

/** The result of a call that did not do what was asked; null for one that did. */
function failureOf(
  { ok, notConnected, message }: CalendarCallResult,
  otherwise: string,
): FailedResult | null {
  if (notConnected) return { ok: false, text: CALENDAR_NOT_CONNECTED };
  return ok ? null : failed(message || otherwise);
}

/** Free time between the events. Beyond the last event of a list that came back full, nothing is known. */
function freeTime(
  events: readonly CalendarEvent[],
  isFull: boolean,
  range: { from: Date; to: Date },
  hours: UnknownRecord,
): string {
  const starts = events.map(({ start }) => new Date(asString(localBound(start))));
  const last = starts.reduce((latest, start) => (start > latest ? start : latest), range.from);
  const to = isFull && last < range.to ? last : range.to;
  const text = describeFree(freeSlots(events, { ...hours, from: range.from, to }), hours);
  if (!isFull) return text;
  return `${text}\n(the calendar holds more events than were read, so this covers the time until ${localMinute(to)} only — ask again from there)`;
}

const ALL_LOOKED_THROUGH = 250;

/** Google finds words only as they are spelt, so where it finds nothing all events of the time are looked through. */
async function findEvents(body: UnknownRecord, signal: AbortSignal): Promise<CalendarCallResult> {
  const found = await callCalendar('list', body, signal);
  const { query, maxResults, ...period } = body;
  const wanted = searchFor(asString(query));
  if (!found.ok || found.event || found.events?.length || wanted.words.length === 0) return found;
  const all = await callCalendar('list', { ...period, maxResults: ALL_LOOKED_THROUGH }, signal);
  const events = all.events?.filter(({ summary, location = '', description = '' }) =>
    wanted.isIn(searchForm(`${summary} ${location} ${description}`)),
  );
  return { ...all, events: events?.slice(0, Number(maxResults ?? ALL_LOOKED_THROUGH)) };
}

async function list(
  { free, minutes, dayStart, dayEnd, ...args }: UnknownRecord,
  signal: AbortSignal,
): Promise<ToolResult> {
  const isFree = free === true || free === 'true';
  const { body, ignored } = proxyBody('list', args);
  for (const key of ['timeMin', 'timeMax']) if (key in body) body[key] = localBound(body[key]);
  const from = boundDate(body.timeMin, new Date());
  const to = boundDate(body.timeMax, midnightAfter(from, 1));
  if (isFree) {
    body.timeMax ??= to.toISOString();
    body.maxResults ??= FREE_EVENTS;
  }
  const answer = await findEvents(body, signal);
  const failure = failureOf(answer, 'the calendar could not be read');
  if (failure) return failure;
  const note = ignoredNote(ignored);
  if (answer.event) return { ok: true, text: describeEvent(answer.event) + note };

  const events = answer.events ?? [];
  const shown = describeEvents(events, answer.timeZone) + note;
  if (!isFree) return { ok: true, text: shown };
  const isFull = events.length >= Number(body.maxResults);
  return {
    ok: true,
    text: `${freeTime(events, isFull, { from, to }, { minutes, dayStart, dayEnd })}\n${shown}`,
  };
}

/** The event as the calendar now has it. */
async function readBack(eventId: unknown, signal: AbortSignal): Promise<CalendarCallResult | null> {
  return callCalendar('list', { eventId }, signal).catch(() => null);
}

/** An event that is only given another start is moved, and stays as long as it was. */
async function keepingLength(changes: UnknownRecord, signal: AbortSignal): Promise<UnknownRecord> {
  const start = asTrimmed(changes.start);
  if (!start || changes.end) return changes;
  const event = (await readBack(changes.eventId, signal))?.event;
  if (!event || event.allDay !== DAY_SHAPE.test(start)) return changes;
  const hasOffset = !event.allDay && !LOCAL_TIME.test(start);
  const from = Date.parse(event.allDay || hasOffset ? start : `${start}Z`);
  const end = new Date(from + Date.parse(event.end) - Date.parse(event.start));
  if (Number.isNaN(end.getTime())) return changes;
  return { ...changes, end: hasOffset ? end.toISOString() : end.toISOString().slice(0, start.length) };
}

async function save(
  operation: 'create' | 'update',
  args: UnknownRecord,
  signal: AbortSignal,
): Promise<ToolResult> {
  const { body: given, ignored } = proxyBody(operation, args);
  const body = operation === 'update' ? await keepingLength(given, signal) : given;
  const answer = await callCalendar(operation, body, signal);
  const otherwise = `the calendar ${operation} did not go through`;
  const { event } = answer;
  if (!answer.ok || !event) return failureOf(answer, otherwise) ?? failed(answer.message || otherwise);

  const found = (await readBack(event.id, signal))?.event ?? null;
  const { proved: isProved, invited, claim, detail } = checkReadBack(body, event, found);
  const done = operation === 'create' ? 'Created' : 'Updated';
  const note = ignoredNote(ignored);
  if (!isProved) {
    const result = unconfirmed(`${done} ${describeEvent(event)}`, claim, 'calendar.list');
    return { ...result, text: result.text + note };
  }
  const link = event.link ? `\n${event.link}` : '';
  const text = `${done} and read back from Google Calendar: ${describeEvent(found ?? event)}${link}${note}`;
  return proved(text, { claim, detail, sent: invited });
}

async function remove({ eventId }: UnknownRecord, signal: AbortSignal): Promise<ToolResult> {
  const failure = failureOf(await callCalendar('delete', { eventId }, signal), 'the event was not deleted');
  if (failure) return failure;
  const found = await readBack(eventId, signal);
  const { gone, why } = checkDeleted(found?.status ?? 0, found?.event ?? null);
  const id = asString(eventId);
  return gone
    ? confirmed(`Deleted event ${id} — ${why}.`)
    : unconfirmed(`Asked Google to delete event ${id}`, why, 'calendar.list');
}

/** Google writes to whoever is invited at once. */
const inviting =
  (otherwise: StepWords): StepWords =>
  (args) => {
    const who = [args.attendees].flat().map(asTrimmed).filter(Boolean).join(', ');
    if (!who) return phraseOf(otherwise, args);
    const { text, values } = naming(
      'invite {who} to "{name}"',
      args.summary ?? args.title,
      'invite {who} to an event in your calendar',
    );
    return { text, values: { ...values, who } };
  };

/** Whoever is named takes the place of all who were invited. */
function takesOff({ eventId, attendees }: UnknownRecord): Record<string, StepPhrase> {
  if ((attendees ?? '') === '') return {};
  const event = eventsSeen.get(asString(eventId));
  if (!event) return { attendees: { text: 'nobody else stays invited' } };
  const named = askedAttendees(attendees);
  const gone = event.attendees?.filter(({ email }) => !named.includes(email.toLowerCase())) ?? [];
  const who = gone.map(({ email }) => email).join(', ');
  return who ? { attendees: { text: 'no longer invited: {who}', values: { who } } } : {};
}

function calendarTool(
  operation: CalendarOperation,
  version: number,
  args: string,
  step: StepWords,
  run: (args: UnknownRecord, signal: AbortSignal) => Promise<ToolResult>,
): Tool {
  const name = `calendar.${operation}`;
  const isReader = operation === 'list';
  const work: Tool['run'] = (given, { signal }) => run(given, signal);
  return {
    name,
    summary: serverPrompt(`tool.${name}`, version),
    args,
    step,
    counts: isReader ? null : 'events',
    actionClass: isReader ? 'read' : 'outward',
    lane: 'quiet',
    paths: 'none',
    lock: 'none',
    app: 'google',
    sends: 'none',
    integration: true,
    called: nameOfEvent,
    ...(operation === 'update' && { inPlainWords: takesOff }),
    asks: ASKS[operation],
    ...(isReader
      ? { verifier: ONLY_READS, run: work }
      : verifiedBy('the event is read back from the calendar by its id', showingWhatItFound(work))),
  };
}

export const calendarTools: readonly Tool[] = [
  calendarTool(
    'list',
    2,
    '{ "timeMin": "2026-10-02" | "2026-10-02T09:00", "timeMax"?: "2026-10-03", "query"?: "dentist", "maxResults"?: 20, "eventId"?: "…", "free"?: true, "minutes"?: 30, "dayStart"?: "09:00", "dayEnd"?: "18:00" }',
    'look at your calendar',
    list,
  ),
  calendarTool(
    'create',
    1,
    '{ "summary": "Dinner with Sara", "start": "2026-10-02T19:00", "end": "2026-10-02T21:00", "location"?: "…", "description"?: "…", "attendees"?: ["sara@example.com"], "timeZone"?: "Africa/Cairo" }',
    inviting(quoting('put "{name}" into your calendar', 'change an event in your calendar', 'summary')),
    (args, signal) => save('create', args, signal),
  ),
  calendarTool(
    'update',
    1,
    '{ "eventId": "…", "summary"?: "…", "start"?: "2026-10-02T19:00", "end"?: "2026-10-02T21:00", "location"?: "…", "description"?: "…", "attendees"?: ["sara@example.com"] }',
    inviting('change an event in your calendar'),
    (args, signal) => save('update', args, signal),
  ),
  calendarTool('delete', 1, '{ "eventId": "…" }', 'delete an event from your calendar', remove),
];
