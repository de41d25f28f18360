// Each calendar operation, held against the request that Google's own client makes for it.
import { calendar as googleClient } from '@googleapis/calendar';
import { expect, test, vi } from 'vitest';
import {
  type RecordedRequest,
  startRecorder,
} from '../../../../../test/support/connections/service-recorder.ts';
import { agreeAtGoogle, installGoogle } from '../../../../../test/support/connections/use-google.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import type { CalendarOperation } from '../../../../shared/connections/calendar.ts';
import { calendarCall } from '../calls/calendar-call.ts';
import { isConnected } from '../connected-set.ts';

const api = useLocalApi();
const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;

async function connectedCalendar(answer?: Parameters<typeof startRecorder>[1]) {
  await installGoogle(api());
  await agreeAtGoogle('scope=calendar');
  const recorder = await startRecorder([], answer);
  vi.stubEnv('DORVANE_ADDRESS_GOOGLE_CALENDAR', `${recorder.origin}/calendar/v3`);
  const client = googleClient({ version: 'v3', rootUrl: `${recorder.origin}/` });
  return { recorder, events: client.events };
}

function essence({ method, url, body }: RecordedRequest) {
  const { pathname, searchParams } = new URL(url, 'http://calendar.test');
  return { method, pathname, query: Object.fromEntries(searchParams), body };
}

test('every operation asks Google what its own client would ask', async () => {
  const { recorder, events } = await connectedCalendar();
  const calendarId = 'primary';
  const sendUpdates = 'all';
  const [timeMin, timeMax] = ['2026-05-04T07:00:00Z', '2026-05-05T07:00:00+02:00'];
  const cases: [CalendarOperation, Record<string, unknown>, () => Promise<unknown>][] = [
    [
      'list',
      { timeMin, timeMax, query: 'stand-up & café', maxResults: 50 },
      () =>
        events.list({
          calendarId,
          timeMin,
          timeMax,
          q: 'stand-up & café',
          maxResults: 50,
          singleEvents: true,
          orderBy: 'startTime',
        }),
    ],
    ['list', { eventId: 'e 1/2' }, () => events.get({ calendarId, eventId: 'e 1/2' })],
    [
      'create',
      { summary: 'اجتماع', start: '2026-05-04 09:00', attendees: 'a@x.test, b@x.test', location: 'Room 1' },
      () =>
        events.insert({
          calendarId,
          sendUpdates,
          requestBody: {
            summary: 'اجتماع',
            location: 'Room 1',
            start: { dateTime: '2026-05-04T09:00:00', timeZone: zone },
            end: { dateTime: '2026-05-04T10:00:00', timeZone: zone },
            attendees: [{ email: 'a@x.test' }, { email: 'b@x.test' }],
          },
        }),
    ],
    [
      'create',
      { summary: 'Trip', start: '2026-05-30', end: '2026-05-31' },
      () =>
        events.insert({
          calendarId,
          sendUpdates,
          requestBody: { summary: 'Trip', start: { date: '2026-05-30' }, end: { date: '2026-06-01' } },
        }),
    ],
    [
      'update',
      { eventId: 'e1', start: '2026-05-04T09:00:00+03:00', timeZone: 'Africa/Cairo' },
      () =>
        events.patch({
          calendarId,
          eventId: 'e1',
          sendUpdates,
          requestBody: {
            start: { dateTime: '2026-05-04T09:00:00+03:00', timeZone: 'Africa/Cairo', date: null },
          },
        }),
    ],
    ['delete', { eventId: 'e1' }, () => events.delete({ calendarId, eventId: 'e1', sendUpdates })],
  ];
  for (const [operation, args, ask] of cases) {
    await calendarCall(operation, args);
    await ask();
    const [ours, theirs] = recorder.requests.splice(0);
    expect(essence(ours!), operation).toEqual(essence(theirs!));
  }
});

test('events come back in plain form, and refusals in words that cannot mislead', async () => {
  let status = 200;
  await connectedCalendar(() => ({
    status,
    body: {
      error: { message: 'Not allowed here.' },
      timeZone: 'Africa/Cairo',
      items: [
        { id: 'e1', summary: 'Trip', start: { date: '2026-05-30' }, end: { date: '2026-06-01' } },
        {
          id: 'e2',
          start: { dateTime: '2026-05-04T09:00:00+03:00' },
          end: { dateTime: '2026-05-04T10:00:00+03:00' },
          hangoutLink: 'https://meet.test/a',
          attendees: [{ email: 'a@x.test', responseStatus: 'accepted' }],
        },
      ],
    },
  }));
  expect(await calendarCall('list', {})).toMatchObject({
    ok: true,
    timeZone: 'Africa/Cairo',
    events: [
      { id: 'e1', allDay: true, start: '2026-05-30', end: '2026-05-31' },
      { id: 'e2', allDay: false, meetLink: 'https://meet.test/a', attendees: [{ response: 'accepted' }] },
    ],
  });
  for (const [given, seen] of [
    [404, 404],
    [410, 410],
    [403, 502],
    [409, 502],
    [429, 429],
  ] as const) {
    status = given;
    const answer = await calendarCall('delete', { eventId: 'e1' });
    expect(answer).toMatchObject({ status: seen, notConnected: false, message: 'Not allowed here.' });
  }
  expect(await calendarCall('create', { start: 'soon' })).toMatchObject({ status: 400 });
  expect(isConnected('calendar')).toBe(true);
});

test('without a client or a grant the calendar is not connected', async () => {
  expect(await calendarCall('list', {})).toMatchObject({ status: 409, notConnected: true });
  await installGoogle(api());
  expect(await calendarCall('list', {})).toMatchObject({ status: 409, notConnected: true });
  expect(isConnected('calendar')).toBe(false);
});
