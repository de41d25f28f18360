import { expect, test } from 'vitest';
import { fillPlaceholders } from '../language/said.ts';
import { budgetSentence, budgetUsedLine } from './budget.ts';
import { describeTrigger, readTrigger } from './trigger.ts';

test.each([
  [
    { kind: 'time', at: '2031-05-14T09:00:00Z' },
    { kind: 'time', at: Date.UTC(2031, 4, 14, 9) },
  ],
  [
    { kind: 'time', at: -5 },
    { kind: 'time', at: 77 },
  ],
  [{ kind: 'time', at: 'soon' }, null],
  [
    { kind: 'file', path: ' a.txt ', change: 'yes', baseline: '1:2' },
    { kind: 'file', path: 'a.txt' },
  ],
  [{ kind: 'page', url: 'ftp://a.test' }, null],
  [
    { kind: 'page', url: 'HTTP://a.test', match: 'x'.repeat(300) },
    { kind: 'page', url: 'HTTP://a.test', match: 'x'.repeat(200) },
  ],
  [{ kind: 'notification', app: ' ', match: 7 }, null],
  [
    { kind: 'email-reply', thread: 'Rent', from: '' },
    { kind: 'email-reply', thread: 'Rent' },
  ],
  ['file', null],
])('reads the trigger %j', (given, expected) => {
  expect(readTrigger(given, 77)).toStrictEqual(expected);
});

test('words a trigger', () => {
  expect(describeTrigger({ kind: 'time', at: new Date(2031, 4, 14, 9, 5).getTime() })).toMatch(
    /^the time — Wed,? 14 May, 09:05$/,
  );
  expect(describeTrigger({ kind: 'notification', app: 'Slack', match: 'Sam' })).toBe(
    'a Slack notification mentioning "Sam"',
  );
});

test('words a budget', () => {
  const budget = { workingHours: 2, costUsd: 1.5, externalActions: 10 };
  const paused = (workingHours: number) =>
    fillPlaceholders(budgetSentence('hours', { ...budget, workingHours }, budget));
  expect([0.5, 0.999, 1, 1.25].map(paused)).toEqual(
    ['30 minutes', '60 minutes', '1 hour', '1.25 hours'].map(
      (used) =>
        `Paused: this job has used its ${used} of working time. Say "keep going" to give it 2 hours more.`,
    ),
  );
  expect(fillPlaceholders(budgetSentence('cost', budget, { ...budget, costUsd: 0.75 }))).toBe(
    'Paused: this job has spent its $1.50. Say "keep going" to allow another $0.75.',
  );
  expect(
    fillPlaceholders(
      budgetUsedLine({ budget, spent: { workingMs: 1_800_000, costUsd: 0.4, externalActions: 1 } }),
    ),
  ).toBe('30 minutes of 2 hours · $0.40 of $1.50 · 1 of 10 sends, posts and deletes');
});
