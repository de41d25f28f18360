import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { windowsLink } from './desktop-links.ts';
import { prepareDesktop, retryDesktop, warmDesktop } from './desktop.ts';
import { canActOnAnything, readinessBlock, readinessSummary } from './readiness.ts';

const host = useFakeHost({ os: 'win32' });

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

const FOCUS = { process: 'winword', title: 'Report' };

function helperAnswersAfter(delays: number[]): void {
  onTestFinished(
    windowsLink.fill({
      helperDown: () => null,
      getFocusContext: () => sleep(delays.shift() ?? 0).then(() => FOCUS),
      cachedApps: () => [],
      refreshApps: async () => [{ name: 'Word' }],
    }),
  );
}

const settled = async <T>(work: Promise<T>) => (await Promise.all([work, vi.runAllTimersAsync()]))[0];

test('a slow helper is unknown at first, still delivers its facts, and is ready when asked again', async () => {
  helperAnswersAfter([1200, 100]);
  const { readiness, facts } = await settled(prepareDesktop());
  expect(readinessSummary(readiness)).toBe(
    'chrome unavailable, windows unknown, pixels unavailable, files ready (900 ms)',
  );
  expect(readinessBlock(readiness)).toContain(
    'media keys): unknown — did not answer within 900 ms. Check it',
  );
  expect([canActOnAnything(readiness), facts]).toEqual([true, { focus: FOCUS, apps: ['Word'] }]);

  expect(readinessSummary(await settled(retryDesktop(readiness, facts)))).toMatch(
    /windows ready.*\(1000 ms\)/,
  );
});

test('on Linux, with no browser and no pointer, nothing can act', async () => {
  host().app.os = 'linux';
  const { readiness } = await settled(prepareDesktop());
  expect(canActOnAnything(readiness)).toBe(false);
  expect(readinessBlock(readiness)).toMatch(
    /- Desktop applications .*: NOT available — .* instead\. Do not plan around it\./,
  );
});

test('the desktop is warmed at most every twenty seconds', () => {
  helperAnswersAfter([]);
  expect([50_000, 69_000, 70_000].map((now) => warmDesktop(now))).toEqual([true, false, true]);
});
