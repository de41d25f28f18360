import { expect, it } from 'vitest';
import type { TaskPlan } from '../../reasoning/plan/plan.ts';
import { carryDone, planStream } from './early-start.ts';
import { readPartialPlan } from './partial-plan.ts';
import { planRoute } from './plan-route.ts';
import { startTogether, startupSummary } from './probes.ts';

const ACTIONS = [
  { title: 'Open "the" {chat]', tools: ['app.open'] },
  { title: 'Reply', tools: ['text.type'] },
];
const answer = (actions: object[]) =>
  `\`\`\`json\n${JSON.stringify({ n: 12, goal: 'Say "hi" }', environment: ['a'], actions }, null, 1)}`;

/** Feeds the answer a character at a time. */
function startsOf(text: string): { plan: TaskPlan; fed: string }[] {
  const starts: { plan: TaskPlan; fed: string }[] = [];
  let fed = '';
  const tools = new Set(['app.open', 'text.type', 'page.read']);
  const feed = planStream(
    tools,
    (tool) => tool === 'page.read',
    (plan) => starts.push({ plan, fed }),
  );
  for (const character of text) feed((fed += character));
  return starts;
}

it('starts once, as soon as the first action is whole', () => {
  const starts = startsOf(answer(ACTIONS));
  expect(starts).toMatchObject([
    { plan: { goal: 'Say "hi" }', environment: ['a'], actions: [ACTIONS[0]], partial: true } },
  ]);
  expect(starts[0]?.fed).not.toContain('Reply');
  expect(readPartialPlan(answer(ACTIONS))).toMatchObject({ actions: ACTIONS });
});

it('does not start on a first action that only looks', () => {
  expect(startsOf(answer([{ title: 'Read', tools: ['page.read', 'made.up'] }, ...ACTIONS]))).toEqual([]);
});

it('carries finished actions over to the full plan', () => {
  const { plan } = startsOf(answer(ACTIONS))[0]!;
  const full = { ...plan, actions: [...plan.actions, { ...plan.actions[0]!, n: 2, title: 'Reply' }] };
  expect(carryDone(full, [{ text: '1. Open', done: true }]).map(({ done }) => done)).toEqual([true, false]);
});

it.each([
  [{ kind: 'unattended', recipes: [{ ok: true, proved: true }] }, true],
  [{ kind: 'numbered', builtIn: 'memory import' }, false],
  [{ kind: 'sequence', recipes: [{ ok: true, proved: true }] }, false],
  [{ kind: 'sequence', recipes: [{ ok: true, proved: true, result: ' Stopped by the user' }] }, true],
  [{ kind: 'length', taskTags: ['mail', 'mail', 'other'] }, false],
  [{ kind: 'length', taskTags: ['mail', 'excel'] }, true],
  [{ kind: 'length', taskTags: ['mail', 'excel'], orders: 2 }, false],
] as const)('plans for %j: %s', (facts, plan) => {
  expect(planRoute({ judged: 'plan', taskTags: [], recipes: [], orders: 3, ...facts }).plan).toBe(plan);
});

it('a probe fails the rest only when it has no fallback', async () => {
  const broken = (): Promise<string | null> => Promise.reject(new Error('down'));
  const result = await startTogether(
    { slow: { run: async () => 1 }, judge: { run: broken, fallback: null } },
    () => 0,
  );
  expect(result.values).toEqual({ slow: 1, judge: null });
  expect(startupSummary(result)).toBe('slow 0 ms, judge 0 ms (failed) — 0 ms together');
  await expect(startTogether({ desktop: { run: broken } })).rejects.toThrow('down');
});
