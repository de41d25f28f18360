import { expect, it } from 'vitest';
import { HOUR_MS, MINUTE_MS } from '../../basics/time.ts';
import { etaLine } from '../../jobs/wait-estimate.ts';
import { fillPlaceholders } from '../../language/said.ts';
import { dockedRect } from '../../panels/dock.ts';
import type { RunRow } from '../run-row.ts';
import { emptyAgentView, type HandoffWait } from '../run.ts';
import { indicatorState } from './indicator.ts';
import { readOutcome, sparkPath } from './outcome.ts';
import { agoLabel, durationLabel } from './session-labels.ts';
import { filterSessions, summariseRuns, threadRows, totalsOf } from './sessions.ts';

const MONTHS = 'Jan: 100\nFeb: 1,200\nMar: -9';

it.each([
  ['Revenue: $1.2M', { kind: 'metric', label: 'Revenue', value: '$1.2M', series: [] }],
  [`Revenue: $1.2M\n${MONTHS}`, { kind: 'metric', series: [100, 1200, -9], caption: '' }],
  ['Cairo\n31 °C\nSunny all day.', { kind: 'metric', label: 'Cairo', caption: 'Sunny all day.' }],
  [`Sales\n${MONTHS}`, { kind: 'prose' }],
  [`$1.2M\n${MONTHS}`, { kind: 'prose' }],
  ['Name: Sara\nCity: Cairo', { kind: 'fields', title: '' }],
  [
    'Top\n1) Alpha — first\n- Beta',
    { title: 'Top', items: [{ rank: 1, lead: 'Alpha', meta: 'first' }, { lead: 'Beta' }] },
  ],
  [`Many\n${'- item\n'.repeat(13)}`, { kind: 'prose' }],
  ['3 cats', { kind: 'prose' }],
])('reads the answer %j', (text, card) => {
  expect(readOutcome(text)).toMatchObject(card);
});

it('draws a trend, a flat one at half height, and none through one value', () => {
  expect([[1, 3, 2], [5, 5], [5]].map((values) => sparkPath(values, 10, 4))).toEqual([
    'M0 4 L5 0 L10 2',
    'M0 2 L10 2',
    '',
  ]);
});

it('words times and sums at their edges', () => {
  expect([999, 9960, 61_000, 119_600, 3_600_000].map((ms) => fillPlaceholders(durationLabel(ms)))).toEqual([
    '999ms',
    '10.0s',
    '1m 1s',
    '2m',
    '1h 0m',
  ]);
  expect([44, 45, 3570, 8 * 86_400].map((seconds) => fillPlaceholders(agoLabel(0, seconds * 1000)))).toEqual([
    'just now',
    '1m ago',
    '1h ago',
    '1w ago',
  ]);
});

it('folds a conversation into its latest run, finds it by any of its words, and counts what is shown', () => {
  const { usage } = emptyAgentView();
  const run = (id: string, minute: number, more: Partial<RunRow> = {}): RunRow => {
    const startedAt = new Date(minute * MINUTE_MS).toISOString();
    return {
      id,
      taskId: null,
      task: `task ${id}`,
      startedAt,
      ms: 1,
      ok: true,
      result: '',
      steps: [],
      usage,
      savedMs: 5,
      ...more,
    };
  };
  const rows = summariseRuns([
    run('x', 1),
    run('z', 3, { conversation: 'x' }),
    run('y', 2, { ok: false, result: 'كتبت إلى احمد' }),
  ]);
  const threads = threadRows(rows);
  expect(threads).toMatchObject([
    { id: 'z', earlier: [{ id: 'x' }] },
    { id: 'y', label: { text: 'Unfinished' } },
  ]);
  const found = (query: string) => filterSessions(threads, query).map(({ id }) => id);
  expect([found('X'), found(' Z  task'), found('أحمد'), found('w')]).toEqual([['z'], ['z'], ['y'], []]);
  expect(totalsOf(threads)).toMatchObject({ runs: 2, done: 1, savedMs: 10 });
});

it('says first that a run needs the person', () => {
  const onScreen = { phase: 'acting', screenUse: 'screen' } as const;
  expect(indicatorState([onScreen, { phase: 'ask' }])).toEqual({ label: 'needs-you', background: 1 });
  expect(indicatorState([onScreen, { phase: 'done' }])).toEqual({ label: 'using-screen', background: 0 });
  expect(indicatorState([{ phase: 'done' }]).label).toBe('none');
});

it('docks a panel on the side that has room, and inside the work area', () => {
  const area = { x: 0, y: 0, width: 1000, height: 600 };
  const anchor = { x: 10, y: 280, width: 38, height: 38 };
  expect(dockedRect(anchor, area, 400)).toEqual({ x: 58, y: 196, width: 330, height: 400 });
  expect(dockedRect({ ...anchor, x: 950 }, area, 100).x).toBe(610);
  expect(dockedRect(anchor, { ...area, width: 300 }, 100).x).toBe(4);
});

it('estimates a wait from the earlier ones', () => {
  const line = (minutes: number, eta?: HandoffWait['eta']) =>
    fillPlaceholders(etaLine({ since: 0, eta }, minutes * MINUTE_MS));
  const eta = { lowMs: 10 * MINUTE_MS, highMs: 20 * MINUTE_MS, samples: 3 };
  expect(line(45)).toBe('No estimate yet: the first wait of this kind. 45 min so far.');
  expect(line(150)).toBe('No estimate yet: the first wait of this kind. 2.5 hours so far.');
  expect(line(25, eta)).toBe('Taking longer than usual (10 to 20 min). 25 min so far.');
  expect(line(6, { ...eta, lowMs: 2 * HOUR_MS, highMs: 5 * HOUR_MS })).toBe(
    'Usually 2 to 5 hours. 6 min so far.',
  );
  expect(line(6, { ...eta, samples: 1 })).toBe('Last time this took about 20 min. 6 min so far.');
});
