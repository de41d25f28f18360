import { expect, it } from 'vitest';
import { cleanupBudgetFor, raceWithGrace, releaseBudgetMs, streamGraceMs, tailBudgetMs } from './budgets.ts';

const ARABIC = 'صباح الخير';

it('budgets by route, length and script', () => {
  expect(cleanupBudgetFor('deepseek', '', 10_000)).toBe(4500);
  expect([cleanupBudgetFor('groq', 'openai/gpt-oss-20b', 100), cleanupBudgetFor('groq', '', 100)]).toEqual([
    1620, 1000,
  ]);
  expect([releaseBudgetMs(ARABIC, 2000, 1500), releaseBudgetMs('12, 3', 2000, 1500)]).toEqual([2400, 1500]);
  expect(tailBudgetMs(ARABIC, 2000, 1500)).toBe(2000);
});

it('grants grace only to an answer that has begun and is near its end', () => {
  const grace = (emittedChars: number) =>
    streamGraceMs({ firstTokenAt: 1, emittedChars, expectedChars: 700 }, 'text');
  expect([grace(300), grace(100), grace(0)]).toEqual([540, 0, 0]);
});

it('waits out the grace, and lets late work fail unheard', async () => {
  const inGrace = Promise.withResolvers<string>();
  const outcome = await raceWithGrace(0, inGrace.promise, () => (inGrace.resolve('done'), 5000));
  expect(outcome).toEqual({ value: 'done', graceMs: 700 });

  const late = Promise.withResolvers<string>();
  expect(await raceWithGrace(0, late.promise)).toEqual({ timedOut: true, graceMs: 0 });
  late.reject(new Error('late'));
  await expect(raceWithGrace(1000, Promise.reject(new Error('early')))).rejects.toThrow('early');
});
