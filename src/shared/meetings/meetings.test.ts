import { expect, it, test } from 'vitest';
import { consoleLines } from '../../../test/support/console-lines.ts';
import { clock, initials } from './display.ts';
import { normaliseList, normaliseMeeting, normalisePerson, normaliseRule } from './records.ts';
import { emptyMeetView, normaliseMeetView } from './view.ts';

it('reads a view field by field, and refuses one without a phase', () => {
  const roster = [
    { name: ' ' },
    { name: ' Dana ', source: 'bot', confidence: 1.7, personId: 4, aliases: ['D', 5] },
  ];
  expect(
    normaliseMeetView({
      phase: 'paused',
      elapsed: -5,
      words: '9',
      platform: 'webex',
      startedBy: 'timer',
      roster,
    }),
  ).toEqual({
    ...emptyMeetView(),
    phase: 'paused',
    roster: [
      { personId: null, name: 'Dana', role: null, source: 'new', note: '', confidence: 1, aliases: ['D'] },
    ],
  });
  expect(normaliseMeetView({ ...emptyMeetView(), phase: 'ready', startedBy: 'join' })?.startedBy).toBe(
    'join',
  );
  for (const unreadable of [null, [], {}, { phase: 'Idle' }])
    expect(normaliseMeetView(unreadable)).toBeNull();
});

it('drops only the rows that cannot be read, and says so', () => {
  const lines = consoleLines();
  const meetings = normaliseList(
    [{ id: 'a' }, { title: 'b' }, { id: 'c', title: '' }],
    normaliseMeeting,
    'meeting',
  );
  expect(meetings.map(({ title }) => title)).toEqual(['Untitled meeting', '']);
  expect(normaliseList(null, normaliseMeeting, 'meeting')).toEqual([]);
  expect(lines).toHaveLength(1);
  expect(normaliseList({ id: 'a' }, normaliseRule, 'rule')).toEqual([]);
  expect(lines).toHaveLength(2);
  expect(normalisePerson({ id: 'p', names: ['', ' '] })).toBeNull();
  expect(
    normalisePerson({ id: 'p', names: [' ', 'Al '], handles: { email: 3, slack: 's', other: 'o' } }),
  ).toMatchObject({ names: ['Al '], handles: { slack: 's' } });
  const parsed = { destination: 'jira', timestampEveryMin: 0 };
  expect(normaliseRule({ id: 'r', text: ' t ', parsed })).toMatchObject({
    enabled: true,
    text: 't',
    parsed: { requireReview: false },
  });
});

test('times and people as they are written', () => {
  expect([0, 59_499, 59_500, 4_500_000, -1].map(clock)).toEqual([
    '00:00',
    '00:59',
    '01:00',
    '75:00',
    '00:00',
  ]);
  const names = ['', 'maya', 'dana.lee', 'Jean-Luc Picard', '1234', 'أحمد علي', 'B'];
  expect(names.map(initials)).toEqual(['?', 'MA', 'DL', 'JL', '?', 'أع', 'B']);
});
