import { expect, test, vi } from 'vitest';
import { cachedCall, focusRefreshDue } from './cached-call.ts';
import { localDayKey, MINUTE_MS } from './time.ts';

function counter() {
  const world = { now: 1, user: 'mona' };
  let calls = 0;
  const call = vi.fn(async (): Promise<number | null> => ++calls);
  const cache = cachedCall(call, MINUTE_MS, {
    now: () => world.now,
    scope: () => world.user,
    keep: (answer) => answer !== null,
  });
  return { world, call, cache };
}

test('callers share a request, and its answer until it is too old or a refresh is forced', async () => {
  const { world, cache } = counter();
  expect(await Promise.all([cache.get(), cache.get(true)])).toEqual([1, 1]);
  world.now += MINUTE_MS - 1;
  expect(await cache.get()).toBe(1);
  world.now++;
  expect([await cache.get(), await cache.get(true), cache.fetchedAt()]).toEqual([2, 3, world.now]);
});

test('failed, refused and invalidated answers are not kept', async () => {
  const { call, cache } = counter();
  call.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce(null);
  await expect(cache.get()).rejects.toThrow('offline');
  expect(await cache.get()).toBeNull();
  const underWay = cache.get();
  cache.invalidate();
  expect([await underWay, await cache.get()]).toEqual([1, 2]);
});

test("one user's answer is never served to the next", async () => {
  const { world, cache } = counter();
  await cache.get();
  const hers = cache.get(true);
  world.user = 'omar';
  expect([await cache.get(), await hers, await cache.get()]).toEqual([3, 2, 3]);
});

test('a page fetches again after an hour, or on a new day', () => {
  const at = (hours: number, minutes: number) => new Date(2025, 2, 5, hours, minutes).getTime();
  const due = (fetchedAt: number, now: number) =>
    focusRefreshDue(fetchedAt, now, (time) => localDayKey(new Date(time)));
  expect([due(at(9, 0), at(9, 59)), due(at(9, 0), at(10, 0)), due(at(23, 50), at(24, 10))]).toEqual([
    false,
    true,
    true,
  ]);
});
