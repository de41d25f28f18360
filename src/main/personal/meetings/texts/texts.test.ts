import { describe, expect, it, test } from 'vitest';
import { lineAt } from '../../../../../test/support/meetings/wraps.ts';
import { plausible } from '../cleanup/plausible.ts';
import { parseRule } from '../rules/parse-rule.ts';
import { saysTheSame, uniqueStatements } from './compare.ts';
import { findSpan } from './find-span.ts';
import { meetingTerms } from './known-terms.ts';
import { resolveDate } from './resolve-date.ts';

test.each([
  ['friday', '2025-03-07'],
  ['next Friday', '2025-03-14'],
  ['by Wednesday', '2025-03-12'],
  ['end of the week', '2025-03-07'],
  ['in 3 days', '2025-03-08'],
  ['the day after tomorrow', '2025-03-07'],
  ['end of next week', '2025-03-14'],
  ['a week from Friday', '2025-03-14'],
  ['Friday, March 21', '2025-03-21'],
  ['next week', '2025-03-12'],
  ['start of next week', '2025-03-10'],
  ['by the 4th', '2025-04-04'],
  ['tomorrow before the shop opens', '2025-03-06'],
  ['by Friday, if she can', '2025-03-07'],
  ['by the end of April', '2025-04-30'],
  ['بعد غد', '2025-03-07'],
  ['الأحد القادم', '2025-03-09'],
  ['someday', null],
  // Nobody named a day.
  ['at the beginning of October', null],
  ['mid-April', null],
  ['next month', null],
  ['in about three months', null],
  ['في بداية أكتوبر', null],
  ['by the second rehearsal', null],
  ['within a week of the launch', null],
  ['بعد إجازة العيد الوطني', null],
  ['في اليوم الوطني', null],
  ['a week before the 10th', null],
  ['2024-13-01', null],
])('on a Wednesday, "%s" is %s', (spoken, day) => {
  expect(resolveDate(spoken, new Date(2025, 2, 5, 23))).toBe(day);
});

describe('a quote', () => {
  const lines = [lineAt(0, 1, "Don't — STOP now"), lineAt(2, 3, 'قال: «سنرسل العقد غدًا» İyi')];
  test.each([
    ['stop', 'STOP'],
    ['dont stop', "Don't — STOP"],
    ['سنرسل العقد غدًا', 'سنرسل العقد غدًا'],
    ['iyi', 'İyi'],
    ['ST', null],
    ['dont stop now ever', null],
  ])('"%s" is found as %s', (quote, found) => {
    const span = findSpan(lines, quote);
    const line = lines.find(({ id }) => id === span?.segmentId);
    expect(span && line ? line.text.slice(span.charStart, span.charEnd) : null).toBe(found);
  });

  it('is found also when its end was misheard', () => {
    const line = lineAt(0, 1, 'well, we will send the new contract to Acme on Monday');
    const span = findSpan([line], 'We will send the new contract to Akmi');
    expect(line.text.slice(span?.charStart, span?.charEnd)).toBe('we will send the new contract to');
  });
});

test.each([
  ["I can't make Friday", 'I can make Friday', false],
  ["we'll ship it on Monday", "we'll ship it on Tuesday", true],
  [
    'the cube and eddies cluster is ready for everybody now',
    'The Kubernetes cluster is ready for everybody now.',
    true,
  ],
  ['the cluster is ready for everybody in the office now', 'the cluster is ready', false],
  ['yes', ' ', false],
])('"%s" can be corrected to "%s": %s', (before, after, expected) => {
  expect(plausible(before, after)).toBe(expected);
});

test.each([
  ['Always put design tasks in Notion', 'task', { destination: 'notion' }],
  ['Tasks about the file format go to Linear', 'task', { destination: 'linear' }],
  ['Email tasks go to the calendar', 'task', { destination: 'calendar' }],
  ['Use Linear for bugs', 'task', { destination: 'linear' }],
  ['ضع كل المهام في نوشن', 'task', { destination: 'notion' }],
  ['Never email the client without me', 'action', { requireReview: true }],
  ['Add timestamps every fifteen minutes', 'format', { timestampEveryMin: 15 }],
  ['Bugs are assigned to Dana', 'task', { owner: 'Dana' }],
])('the rule "%s" is understood', (text, scope, effect) => {
  const rule = parseRule(text, 'r');
  expect(rule).toEqual({ ...rule, scope, parsed: { requireReview: false, ...effect } });
});

test.each([
  ['Order the lamps', 'Return the old lamps', false],
  ['Plan the workshop', 'Book a room for the workshop', false],
  ['Send the file to Dana', 'Send the file from Dana', false],
  ['Update the API docs', 'Update API docs.', true],
  ['أرسل العقد إلى البنك', 'أرسل عقد إلى البنك', true],
  ['Launch moves to May', 'Launch does not move to May', false],
  ['ok', 'OK!', true],
])('"%s" says the same as "%s": %s', (one, other, expected) => {
  expect(saysTheSame(one, other)).toBe(expected);
  expect(uniqueStatements([{ text: one }, { text: other }])).toHaveLength(expected ? 1 : 2);
});

it('knows which names to spell', () => {
  const term = (canonical: string, hits: number, locked = false) =>
    ({ canonical, hits, locked, kind: 'term', source: 'learned' }) as const;
  const people = [{ names: ['Dana Lee', 'Dana', 'Danna'], confirmedByUser: true }];
  expect(
    meetingTerms([term('rare', 1), term('often', 9), term('DANA', 3), term('brand', 0, true)], people),
  ).toEqual(['Dana Lee', 'Dana', 'brand', 'often']);
});
