import { expect, test } from 'vitest';
import { pacer } from './pacer.ts';

test('many long computations leave room between the turns of each', async () => {
  let turns = 0;
  let others = 0;
  let isDone = false;
  const watch = () => {
    others++;
    if (!isDone) setImmediate(watch);
  };
  async function compute(): Promise<void> {
    const pace = pacer();
    for (let turn = 0; turn < 4; turn++) {
      const end = performance.now() + 7;
      while (performance.now() < end);
      turns++;
      await pace();
    }
  }
  setImmediate(watch);
  await Promise.all(Array.from({ length: 5 }, compute));
  isDone = true;
  expect(turns).toBe(20);
  expect(others).toBeGreaterThanOrEqual(19);
});
