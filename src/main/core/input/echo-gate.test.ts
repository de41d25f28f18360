import { stat } from 'node:fs/promises';
import { expect, it, onTestFinished, vi } from 'vitest';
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
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const gate = createEchoGate();
  const activeAfter = (ms: number) => (vi.advanceTimersByTime(ms), gate.active());
  const handle = gate.expect({ keys: 1, budgetMs: 5000 });
  vi.advanceTimersByTime(1000);
  gate.release(handle);
  expect([activeAfter(149), activeAfter(2)]).toEqual([true, false]);
  gate.expect({ keys: 1, budgetMs: 1000 });
  expect([activeAfter(1000), activeAfter(1), gate.isOurs('key')]).toEqual([true, false, false]);
});

it('knows a key of its own that it hears late because the program was busy', async () => {
  const gate = createEchoGate();
  gate.release(gate.expect({ keys: 1 }));
  const heard = stat(import.meta.filename).then(() => gate.isOurs('key'));
  for (const until = Date.now() + 200; Date.now() < until;);
  expect(await heard).toBe(true);
  await expect.poll(gate.active).toBe(false);
});
