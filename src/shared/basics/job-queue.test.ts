import { expect, test } from 'vitest';
import { JobQueue } from './job-queue.ts';

test('two jobs at a time, in order', async () => {
  const queue = new JobQueue(2);
  const started: number[] = [];
  const gates = [0, 1, 2].map(() => Promise.withResolvers<void>());
  const jobs = gates.map(({ promise }, at) =>
    queue.run(async () => {
      started.push(at);
      await promise;
      if (at === 0) throw new Error('failed');
    }),
  );
  const drained = queue.drain().then(() => 'drained');
  gates[0]?.resolve();
  await expect(jobs[0]).rejects.toThrow('failed');
  await expect.poll(() => started).toEqual([0, 1, 2]);
  for (const { resolve } of gates) resolve();
  expect(await drained).toBe('drained');
});
