import { beforeEach, expect, it } from 'vitest';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { DAY_MS, MINUTE_MS } from '../../basics/time.ts';
import { roughDuration } from './human-time.ts';
import { addSaved, humanEstimate, runSavedMs, savedSince, startOfWeek } from './saved.ts';

const run = (task: string, ...tools: string[]) => ({
  task,
  result: '',
  ok: true,
  steps: tools.map((tool) => ({ tool, summary: '', ok: true })),
});

beforeEach(() => {
  withTools(
    testTool('wait', { counts: null }),
    testTool('page.state', { counts: null }),
    testTool('page.read', { counts: 'pagesRead' }),
    testTool('code.build', { counts: 'codeJobs' }),
  );
});

it.each([
  [run('write a post', 'page.click', 'page.click', 'page.click', 'page.state'), {}, 'quick', 0.5],
  [run('write a post', 'wait'), {}, 'quick', 0],
  [run('write a post'), { wordsWritten: 190 }, 'writing', 10],
  [run('قارن بينهم', 'page.read', 'page.read'), { wordsRead: 4760 }, 'research', 20],
  [run('do it', 'code.build'), { rows: 1e6 }, 'data', 220],
])('estimates %j', (done, units, kind, minutes) => {
  expect(humanEstimate(done, units)).toMatchObject({ kind, ms: minutes * MINUTE_MS });
});

it('credits what a run did, if it got anywhere', () => {
  const saved = (outcome: string, savedMs?: number) =>
    runSavedMs({ ...run('', 'page.click'), outcome, savedMs });
  expect([saved('done'), saved('partly'), saved('stopped', 5), saved('done', DAY_MS)]).toEqual([
    10_000,
    10_000,
    0,
    240 * MINUTE_MS,
  ]);
});

it('words a duration roughly', () => {
  const worded = [0.49, 0.5, 12, 53, 74, 80].map((minutes) => roughDuration(minutes * MINUTE_MS));
  expect(worded).toEqual([null, '≈1 min', '≈10 min', '≈55 min', '≈1 h', '≈1.5 h']);
});

it('keeps one entry for each run of the last weeks', () => {
  const sunday = new Date(2026, 2, 8, 21).getTime();
  const ledger = addSaved(
    [
      { id: 'a', at: sunday, ms: 1 },
      { id: 'old', at: sunday - 63 * DAY_MS, ms: 1 },
    ],
    { id: 'a', at: sunday, ms: 9 },
    sunday,
  );
  expect([ledger.length, startOfWeek(sunday)]).toEqual([1, new Date(2026, 2, 2).getTime()]);
  expect(savedSince(ledger, startOfWeek(sunday), sunday)).toBe(9);
});
