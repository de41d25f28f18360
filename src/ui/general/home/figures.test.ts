import { expect, it } from 'vitest';
import { transcript } from '../../../../test/support/dictation/transcripts.ts';
import { TIPS } from '../../../shared/grow/tips/catalogue.ts';
import { journeyStops, smoothPathThrough } from '../grow/celebration/journey.ts';
import { achievementValueText } from '../grow/texts.ts';
import { VIEWS } from '../../app/views.ts';
import { viewTables, leadsSomewhere } from '../../shell/views.ts';
import { shortDuration } from '../../kit/language/time-texts.ts';
import { entriesOfDay, weeklySavings } from './figures.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { fitGap } from './use-fit-gap.ts';

const at = (time: string) => new Date(`2026-10-${time}`);
const said = (time: string, fields = {}) =>
  transcript(time, { timestamp: at(time).toISOString(), ...fields });

it('writes durations', () => {
  expect([400, 45_000, 59_900, 3_570_000].map((ms) => shortDuration(ms, fillPlaceholders))).toEqual([
    '0m',
    '45s',
    '1m',
    '1h 0m',
  ]);
  expect([-5, 3_576_000, 5_400_000].map((ms) => achievementValueText('saved', ms, fillPlaceholders))).toEqual(
    ['0m', '1h', '1h 30m'],
  );
});

it('lists the newest forty of a day', () => {
  const many = Array.from({ length: 60 }, (_, minute) => said(`07T10:${String(minute).padStart(2, '0')}`));
  const entries = entriesOfDay(
    '2026-10-07',
    [...many, said('08T00:00'), transcript('x', { timestamp: 'never' })],
    [],
  );
  expect([entries.length, entries[0]?.at]).toEqual([40, at('07T10:59').getTime()]);
});

it('counts a short dictation without any time, and an implausible speed as the usual one', () => {
  const history = [
    said('07T11:00', { wordCount: 0 }),
    said('04T23:59', { wordCount: 100 }),
    said('05T00:00'),
    said('06T10:00', { wordCount: 100, wpm: 300 }),
  ];
  expect(weeklySavings(history, [], 40, at('07T12:00').getTime())).toMatchObject({
    ms: 110_000,
    dictations: 2,
  });
});

it('lays out the side column and the journey', () => {
  expect([fitGap(800, 900), fitGap(800, 300), fitGap(0, 900)]).toEqual([-124, 24, 24]);
  expect([journeyStops(1)[0], journeyStops(10)[0]]).toEqual([1, 8]);
  expect(
    smoothPathThrough([
      { x: 0, y: 5 },
      { x: 10, y: 14 },
    ]),
  ).toBe('M0 5 C5 5, 5 14, 10 14');
});

it('has no tip that leads to a page that is not built', () => {
  viewTables.fill(VIEWS);
  expect(TIPS.filter(({ route }) => !leadsSomewhere(route))).toEqual([]);
});
