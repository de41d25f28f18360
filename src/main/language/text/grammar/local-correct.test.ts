import { afterEach, expect, test, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { localCorrect, shutdownLocalCorrect, warmLocalCorrect } from './local-correct.ts';

const host = useFakeHost();
const WRONG = 'i payed';
const NOT_RUN = { text: WRONG, fixes: [], ms: 0 };

afterEach(() => {
  vi.useRealTimers();
  shutdownLocalCorrect();
});

/** Asks until the checker has loaded and answers within its budget, which a busy machine may miss. */
async function expectCorrection(
  text: string,
  corrected: string,
  guard: string[] = [],
  lacksCapitals = false,
): Promise<void> {
  await expect
    .poll(async () => (await localCorrect(text, 'en', guard, lacksCapitals)).text, { timeout: 50_000 })
    .toBe(corrected);
}

test('the checker fixes grammar and spares guarded words; late or killed, the text passes unchanged', async () => {
  expect(await localCorrect(WRONG, 'en', [])).toEqual(NOT_RUN);
  warmLocalCorrect();
  expect(await localCorrect(WRONG, 'en', [])).toEqual(NOT_RUN);

  await expectCorrection('👍 i payed', '👍 I paid');
  await expectCorrection('i payed', 'I payed', ['Payed']);
  await expectCorrection('I did a mistake with the furnitures', 'I made a mistake with the furniture');
  const bare = 'Sam saw it on youtube in new york last march';
  await expectCorrection(bare.toLowerCase(), 'Sam saw it on YouTube in New York last March', [], true);
  expect((await localCorrect(bare, 'en', [])).text).toBe(bare);
  expect(await localCorrect(WRONG, 'fr', [])).toEqual(NOT_RUN);

  const pid = host().workers.spawned[0]!.pid!;
  if (process.platform !== 'win32') {
    process.kill(pid, 'SIGSTOP');
    expect(await localCorrect(WRONG, 'en', [])).toMatchObject({ text: WRONG, fixes: [] });
  }
  process.kill(pid, 'SIGKILL');
  expect(await localCorrect(WRONG, 'en', [])).toMatchObject({ text: WRONG, fixes: [] });
  await expect.poll(() => localCorrect(WRONG, 'en', [])).toEqual(NOT_RUN);
});

test('ten idle minutes stop the checker, and the next recording starts another', () => {
  vi.useFakeTimers();
  warmLocalCorrect();
  vi.advanceTimersByTime(599_000);
  warmLocalCorrect();
  vi.advanceTimersByTime(599_000);
  warmLocalCorrect();
  expect(host().workers.spawned).toHaveLength(1);
  vi.advanceTimersByTime(600_000);
  warmLocalCorrect();
  expect(host().workers.spawned).toHaveLength(2);
});

test('a checker that cannot be started is logged, and the text passes unchanged', async () => {
  const lines = consoleLines();
  delete host().workers.files.grammar;
  warmLocalCorrect();
  await expect.poll(() => lines.join()).toContain('[grammar] could not start the local checker:');
  expect(await localCorrect(WRONG, 'en', [])).toEqual(NOT_RUN);
});
