import { expect, test } from 'vitest';
import { readBudget, readJobPlan, readReplan } from './plan.ts';

test('a plan is found in prose and held to its bounds', () => {
  const milestones = [
    {
      title: ' Send\n it ',
      criteria: ['a', '', 4, 'b', 'c', 'd', 'e', 'f'],
      waitFor: { kind: 'time', at: 0 },
    },
    { title: 'Email it', waitFor: 'soon' },
    { title: 'Resend it', dependsOn: [0, 1, 1, '2', 3] },
    { title: 7 },
    ...Array.from({ length: 11 }, () => ({ title: 'x'.repeat(300) })),
  ];
  const plan = readJobPlan(`Here: ${JSON.stringify({ milestones })} Enjoy.`, 5)!;
  expect(plan.milestones.slice(0, 4)).toMatchObject([
    { title: 'Send it', criteria: ['a', 'b', 'c', 'd', 'e'], waitFor: { at: 5 } },
    { waitFor: null },
    { dependsOn: [1, 2] },
    { title: 'x'.repeat(200) },
  ]);
  expect([plan.milestones.length, plan.budget.externalActions]).toEqual([11, 6]);
});

test.each([
  [{ workingHours: 20, costUsd: 0.01, externalActions: '4.4' }, [8, 0.1, 4]],
  [{ workingHours: null, costUsd: '', externalActions: 0 }, [2, 2, 0]],
  ['plenty', [2, 2, 3]],
])('reads the budget %j', (given, expected) => {
  expect(Object.values(readBudget(given, 0))).toEqual(expected);
});

test.each(['no idea', '} {', '{"milestones":[{}],"title":" "}'])(
  '%j is neither a plan nor a replan',
  (reply) => {
    expect([readJobPlan(reply), readReplan(reply)]).toEqual([null, null]);
  },
);
