import { beforeEach, describe, expect, test } from 'vitest';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { shippedPrompts } from '../../../../../test/support/prompts.ts';
import { refusalObservation, stepsOffPlan } from './enforce.ts';
import { renderPlan } from './plan-text.ts';
import { cursorOf, planTodo, readPlan } from './plan.ts';

const CATALOGUE = new Set(['page.read', 'page.click', 'files.write', 'mail.send', 'shell.run', 'tool.name']);
const isRead = (tool: string) => tool === 'page.read';
const read = (answer: unknown) =>
  readPlan(typeof answer === 'string' ? answer : JSON.stringify(answer), CATALOGUE, isRead);

const plan = read({
  goal: 'Sam has the totals',
  environment: ['Excel'],
  actions: [
    {
      title: 'Save the quarterly sheet',
      skill: 'office.sheets!',
      tools: ['files.write', 'made.up', 'files.write'],
      expect: 'a file',
    },
    { title: 'اقرأ المجموع', tools: ['page.read'] },
    { title: 'Check', tools: 'page.read' },
    { title: 'Send', tools: ['mail.send'] },
  ],
  criteria: ['sent'],
}).plan!;

describe("the planner's answer", () => {
  test('is read in the form that its prompt shows, with prose around it', () => {
    const example = shippedPrompts()
      .get('agent-planner@2')!
      .split('\n')
      .find((line) => line.startsWith('{'));
    expect(read(`Here it is:\n\`\`\`json\n${example}\n\`\`\``).plan).toMatchObject({
      environment: [expect.any(String)],
      actions: [{ n: 1, tools: ['tool.name'], expect: expect.stringMatching(/./) }],
      criteria: [expect.any(String)],
    });
  });

  test('is cut to fifteen actions', () => {
    const actions = Array.from({ length: 20 }, () => ({ title: 't', tools: ['shell.run'] }));
    expect(read({ goal: 'g', actions }).plan?.actions).toHaveLength(15);
  });

  test.each([
    ['{"goal":"g","actions":[{"title":"a"},{"ti', 'the planner did not answer with JSON'],
    ['null', 'the plan had no goal or no actions'],
    [{ goal: 'g', actions: {} }, 'the plan had no goal or no actions'],
    [{ goal: 'g', actions: [{ title: 'a', tools: ['shell.run'] }, null] }, 'action 2 has no title'],
    [
      { goal: 'g', actions: [{ title: 'Look', tools: ['page.read', 'made.up'] }] },
      'action 1 ("Look") names no tool that exists and acts',
    ],
  ])('%j is no plan', (answer, why) => {
    expect(read(answer)).toEqual({ plan: null, why });
  });
});

test.each([
  [['Step 2: other words', '1. more words'], 3],
  [['Save the quarterly sheet as CSV', 'اقرأ المجموع!'], 3],
  [['Save', '12. x'], 1],
  [['a', 'b', 'c', 'd'], 5],
])('with %j done, the current action is %i', (texts, cursor) => {
  expect(
    cursorOf(
      plan,
      texts.map((text) => ({ text, done: true })),
    ),
  ).toBe(cursor);
});

test('the plan shows where the run is', () => {
  const todo = planTodo(plan);
  todo[0]!.done = true;
  todo[1]!.skipped = 'no\naccess';
  const text = renderPlan({ ...plan, log: ['planned'] }, cursorOf(plan, todo), todo);
  expect(text.split('\n\n')).toEqual([
    '# Task plan',
    '## Goal\nSam has the totals',
    '## Environment\n- Excel',
    [
      '## Actions',
      '### 1. [x] Save the quarterly sheet\n- skill: office.sheets\n- tools: files.write\n- expect: a file',
      '### 2. [-] اقرأ المجموع\n- skipped: no access\n- tools: page.read',
      '### 3. [/] Check\n- tools: ',
      '### 4. [ ] Send\n- tools: mail.send',
    ].join('\n'),
    '## Success criteria\n- [ ] sent',
    '## Log\n- planned\n',
  ]);
});

describe('enforcement', () => {
  beforeEach(() =>
    withTools(
      testTool('page.click', { sends: 'presses' }),
      testTool('screen.click', { sends: 'presses' }),
      testTool('cursor.drag', { sends: 'presses' }),
      testTool('page.type', { sends: 'types' }),
    ),
  );
  const actsOutward = (tool: string) => !tool.endsWith('.click');

  test.each([
    [2, 'mail.send', {}, 'mail.send belongs to action 4 ("Send"); the plan is on action 2'],
    [3, 'mail.send', {}, undefined],
    [5, 'files.write', {}, undefined],
    [1, 'shell.run', {}, 'shell.run is not in task_plan.md for any action'],
    [1, 'page.click', { text: 'Send' }, 'page.click is not in task_plan.md for any action'],
    [1, 'screen.click', { text: 'Next' }, undefined],
    [1, 'cursor.drag', { text: 'Send' }, undefined],
    [1, 'page.type', { text: 'send' }, undefined],
    [1, 'url.open', {}, undefined],
  ])('on action %i, %s %j is refused with %s', (cursor, tool, args, why) => {
    const refused = stepsOffPlan(plan, cursor, [{ tool, args }], { isRead, actsOutward });
    expect(refused.map((each) => each.why)).toEqual(why ? [why] : []);
  });

  test('follows the caller on what acts outward, spares a partial plan, and says what to do instead', () => {
    const steps = [
      { tool: 'shell.run', args: {} },
      { tool: 'page.click', args: { label: 'Pay now' } },
    ];
    expect(stepsOffPlan({ ...plan, partial: true }, 1, steps, { isRead, actsOutward })).toEqual([]);
    const refused = stepsOffPlan(plan, 1, steps, { isRead, actsOutward: () => false });
    expect(refused.map(({ step }) => step)).toEqual([steps[1]]);
    expect(refusalObservation(plan, 1, refused)).toBe(
      'OBSERVATION: FAILED [OFF_PLAN] 1 step(s) did not run — page.click is not in task_plan.md for any action. Current action 1: "Save the quarterly sheet" with tools files.write, done when: a file. Do that, or mark it done in the todo when it already is.',
    );
    expect(refusalObservation(plan, 5, refused)).toContain('Every action is marked done');
  });
});
