import { expect, test } from 'vitest';
import type { CalendarEvent } from '../../../../shared/connections/calendar.ts';
import { eventWhen } from '../../../../shared/meetings/display.ts';
import { eventLines } from './event-line.ts';
import { matchCalendarEvent, matchPlannedMeeting, titleWithEvent, toGoogleRef } from './match.ts';

const at = (time: string) => Date.parse(`2025-03-04T${time}:00Z`);
const event = (id: string, from: string, to: string, fields: Partial<CalendarEvent> = {}): CalendarEvent => ({
  id,
  summary: id,
  start: `2025-03-04T${from}:00Z`,
  end: `2025-03-04T${to}:00Z`,
  allDay: false,
  ...fields,
});
const meetLink = 'https://meet.google.com/abc-defg-hij';
const call = { platform: 'google_meet', code: null, title: '' } as const;

test('a code names the event, whatever the time', () => {
  const events = [
    event('now', '10:00', '10:30', { meetLink: 'https://meet.google.com/xxx-xxxx-xxx' }),
    event('late', '20:00', '21:00', { meetLink }),
  ];
  expect(matchCalendarEvent(events, { ...call, code: 'abc-defg-hij' }, at('10:00'))).toMatchObject({
    event: { id: 'late' },
    matchedBy: 'code',
  });
  expect(matchPlannedMeeting(events, at('10:00'), 'Call ABC-defg-hij')?.id).toBe('late');
});

test('without one, only the one event that is on', () => {
  const one = [event('sync', '10:00', '10:30', { meetLink })];
  const idAt = (time: string, events = one) => matchCalendarEvent(events, call, at(time))?.event.id;
  expect([idAt('09:44'), idAt('09:50'), idAt('11:00'), idAt('11:01')]).toEqual([
    undefined,
    'sync',
    'sync',
    undefined,
  ]);
  expect(idAt('10:10', [...one, event('other', '10:00', '11:00', { meetLink })])).toBeUndefined();
  const zoom = [event('zoom', '10:00', '10:30', { location: 'https://acme.zoom.us/j/1' })];
  expect(idAt('10:10', zoom)).toBeUndefined();
  expect(matchCalendarEvent(zoom, { ...call, platform: 'zoom' }, at('10:10'))?.matchedBy).toBe('time');
});

test('what is kept of an event', () => {
  const attendees = Array.from({ length: 70 }, (_, index) => ({
    email: index === 3 ? 'room' : ` P${index}@X.com `,
  }));
  const ref = toGoogleRef({
    event: event('e', '10:00', '10:30', { summary: 's'.repeat(400), attendees, link: 'http://evil.test/' }),
    matchedBy: 'time',
  });
  expect([ref.title.length, ref.link, ref.invitees.length, ref.invitees[3]?.email]).toEqual([
    300,
    null,
    60,
    'p4@x.com',
  ]);
  expect(titleWithEvent('Mine', { ...ref, title: '(no title)' })).toBe('Mine');
  const google = { ...ref, title: 'Sync', start: 'never' };
  expect([eventLines({ google }), eventLines({})]).toEqual([['Calendar event: Sync'], []]);
  expect(eventWhen({ start: '2025-03-04T10:00:00', end: '2025-03-04T10:30:00' })).toMatch(
    /^Tue,? 4 Mar, 10:00–10:30$/,
  );
});
