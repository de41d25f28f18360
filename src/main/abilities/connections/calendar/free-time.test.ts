import { expect, test } from 'vitest';
import { type CalendarEvent, readEvent } from '../../../../shared/connections/calendar.ts';
import { localBound } from '../../../../shared/connections/local-time.ts';
import { checkDeleted, checkReadBack, describeEvents, proxyBody } from './events.ts';
import { boundDate, describeFree, freeSlots } from './free-time.ts';

const DAY = '2026-05-04';
const at = (time: string, day = DAY) => new Date(`${day}T${time}:00`);

function busy(start: string, end: string, traits: Partial<CalendarEvent> = {}): CalendarEvent {
  const times = { start: at(start).toISOString(), end: at(end).toISOString() };
  return { ...readEvent({ id: 'e1', summary: 'Review', ...times }), ...traits };
}

function free(events: CalendarEvent[], options = {}): string {
  const range = { from: at('00:00'), to: at('00:00', '2026-05-05') };
  return describeFree(freeSlots(events, { ...range, ...options }), options);
}

test('free time lies between the events of a working day', () => {
  const morning = [busy('10:30', '12:00'), busy('10:00', '11:00')];
  expect(free(morning)).toBe(
    [
      "Free (working hours 09:00–18:00, this computer's time):",
      '- Mon 2026-05-04 09:00–10:00 (1h)',
      '- Mon 2026-05-04 12:00–18:00 (6h)',
    ].join('\n'),
  );
  expect(free([busy('9:30'.padStart(5, '0'), '18:00')], { minutes: '30' })).toContain('09:00–09:30 (30m)');
  expect(free([busy('09:29', '18:00')])).toBe(
    'No free time of 30 minutes or more between 09:00–18:00 in that range.',
  );
  expect(free([busy('09:04', '18:00')], { minutes: 2, dayStart: '25:00' })).toBe(
    'No free time of 5 minutes or more between 09:00–18:00 in that range.',
  );
  const open = [busy('09:00', '18:00', { allDay: true }), busy('09:00', '18:00', { status: 'cancelled' })];
  expect(free([...open, busy('12:00', '11:00')], { dayStart: '8:00', dayEnd: '9:30' })).toContain(
    '08:00–09:30 (1h 30m)',
  );
  expect(freeSlots([], { from: at('00:00'), to: at('00:00', '2026-08-01') })).toHaveLength(31);
});

test('times without an offset are meant here', () => {
  const offset = /[+-]\d\d:\d\d$/;
  expect(localBound(DAY)).toMatch(new RegExp(`^${DAY}T00:00:00${offset.source}`));
  expect(localBound(`${DAY} 09:30`)).toMatch(new RegExp(`^${DAY}T09:30:00${offset.source}`));
  expect([localBound(`${DAY}T09:30:00Z`), localBound('soon'), localBound(3)]).toEqual([
    `${DAY}T09:30:00Z`,
    'soon',
    3,
  ]);
  expect(boundDate(`${DAY} 09:30`, new Date(0))).toEqual(at('09:30'));
  expect(boundDate('soon', new Date(0))).toEqual(new Date(0));
});

test('an event counts as written only when reading it back shows it', () => {
  const written = readEvent({
    id: 'e1',
    summary: 'Review',
    start: '2026-05-04T07:00:00Z',
    end: '2026-05-04T08:00:00Z',
    link: 'https://calendar.test/e1',
  });
  const asked = { summary: ' Review ', attendees: 'Sara@x.test; Omar@x.test' };
  const attendees = [{ email: 'sara@x.test' }, { email: 'omar@x.test', response: 'accepted' }];
  const readBack = { ...written, start: '2026-05-04T07:00:00+00:00', attendees };
  expect(checkReadBack(asked, written, readBack)).toEqual({
    proved: true,
    invited: true,
    detail: 'event e1 — https://calendar.test/e1',
    claim:
      '"Review" is in Google Calendar at 2026-05-04T07:00:00+00:00, read back by id, with sara@x.test, omar@x.test invited',
  });
  const doubts: [CalendarEvent | null, string][] = [
    [null, 'the event e1 could not be read back from Google Calendar'],
    [{ ...readBack, id: 'e2' }, 'reading e1 back returned a different event (e2)'],
    [{ ...readBack, status: 'cancelled' }, 'the event e1 reads back as cancelled'],
    [{ ...readBack, summary: 'Lunch' }, 'the event reads back titled "Lunch", not "Review"'],
    [
      { ...readBack, start: '2026-05-04T09:00:00Z' },
      'the event reads back starting 2026-05-04T09:00:00Z, not 2026-05-04T07:00:00Z',
    ],
  ];
  for (const [seen, claim] of doubts)
    expect(checkReadBack(asked, written, seen)).toMatchObject({ proved: false, claim });
  expect(checkReadBack({ ...asked, attendees: ['lina@x.test'] }, written, readBack).invited).toBe(false);

  expect(describeEvents([readBack], 'Africa/Cairo')).toBe(
    '1 event (calendar time zone Africa/Cairo):\n- "Review" 2026-05-04T07:00:00+00:00 to 2026-05-04T08:00:00Z with sara@x.test, omar@x.test (accepted) — id e1',
  );
  expect(checkDeleted(404, null).gone).toBe(true);
  expect(checkDeleted(200, { ...readBack, status: 'cancelled' }).gone).toBe(true);
  expect(checkDeleted(200, readBack)).toEqual({
    gone: false,
    why: 'reading it back by id still finds "Review"',
  });
  expect(checkDeleted(500, null).gone).toBe(false);
  expect(proxyBody('list', { query: '', eventId: 'e1', summary: 'x' })).toEqual({
    body: { eventId: 'e1' },
    ignored: ['summary'],
  });
});
