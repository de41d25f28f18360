import { afterEach, expect, test } from 'vitest';
import { acquireSurface, heldSurfaces, openLease, releaseSurface, surfaceOwner } from './leases.ts';

afterEach(() => expect(heldSurfaces()).toEqual([]));

test('waiters are served in order; one that gives up leaves the queue; only the holder releases', async () => {
  const stop = new AbortController();
  const asked = ['A', 'B', 'C', 'D'].map((run) =>
    acquireSurface('clipboard', run, run === 'B' ? stop.signal : undefined),
  );
  stop.abort();
  releaseSurface('clipboard', 'D');
  expect(heldSurfaces()).toEqual([{ surface: 'clipboard', owner: 'A', label: 'A', queued: 2 }]);

  for (const run of ['A', 'C', 'D']) releaseSurface('clipboard', run);
  expect(await Promise.all(asked)).toEqual([true, false, true, true]);
});

test('two runs that take two surfaces in opposite orders both get them', async () => {
  const [first, second] = [openLease('1', 'one'), openLease('2', 'two')];
  await Promise.all([first.take('clipboard'), second.take('file:a')]);
  const [firstHasBoth, secondHasBoth] = [first.take('file:a'), second.take('clipboard')];

  await firstHasBoth;
  expect(first.held().sort()).toEqual(['clipboard', 'file:a']);
  first.releaseAll();
  await secondHasBoth;
  expect(second.held().sort()).toEqual(['clipboard', 'file:a']);
  second.releaseAll();
});

test('emptying a lease set withdraws its waits too', async () => {
  const [first, second] = [openLease('1', 'one'), openLease('2', 'two')];
  await Promise.all([first.take('b'), first.take('b'), second.take('a')]);
  const waiting = second.take('b');
  second.releaseAll();
  expect([await waiting, surfaceOwner('a')]).toEqual([false, '']);
  first.releaseAll();
});
