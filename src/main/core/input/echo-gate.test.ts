import { expect, it } from 'vitest';
import { budgetFor, createEchoGate } from './echo-gate.ts';

it.each([
  [{ budgetMs: 100 }, 500],
  [{ budgetMs: 60_000 }, 30_000],
  [{ keys: 10 }, 950],
  [{ keys: 1000 }, 20_000],
  [{ keys: -4, clicks: 2, pointerMoves: true }, 1600],
])('gives %o a budget of %i ms', (plan, ms) => {
  expect(budgetFor(plan)).toBe(ms);
});

it('counts off the announced events and no more', () => {
  const gate = createEchoGate(() => 0);
  gate.expect({ pointerMoves: true, clicks: 1 });
  expect([gate.isOurs('key'), gate.isOurs('click'), gate.isOurs('click')]).toEqual([false, true, false]);
  gate.expect({ keys: 3 });
  expect(Array.from({ length: 20 }, () => gate.isOurs('key')).filter(Boolean)).toHaveLength(14);
  expect([gate.isOurs('move'), gate.isOurs('move'), gate.active()]).toEqual([true, true, true]);
});

it('ends a window shortly after its release, or with its budget', () => {
  let now = 0;
  const gate = createEchoGate(() => now);
  const activeAt = (time: number) => ((now = time), gate.active());
  const handle = gate.expect({ keys: 1, budgetMs: 5000 });
  now = 1000;
  gate.release(handle);
  expect([activeAt(1150), activeAt(1151)]).toEqual([true, false]);
  gate.expect({ keys: 1, budgetMs: 1000 });
  expect([activeAt(2151), activeAt(2152), gate.isOurs('key')]).toEqual([true, false, false]);
});
