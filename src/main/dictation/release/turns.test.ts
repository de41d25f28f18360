import { afterEach, expect, it, vi } from 'vitest';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import type { Release } from './release.ts';
import { forgetTurns, joinWriting, waitForTurn } from './turns.ts';

afterEach(() => {
  vi.useRealTimers();
  forgetTurns();
});

it('goes on without a dictation that hangs', async () => {
  vi.useFakeTimers();
  const release = () => ({ signal: new AbortController().signal, send: () => {} }) as unknown as Release;
  const [first, second] = [release(), release()];
  joinWriting(first);
  joinWriting(second);
  let isItsTurn = false;
  void waitForTurn(second).then(() => (isItsTurn = true));
  await vi.advanceTimersByTimeAsync(MINUTE_MS);
  expect(isItsTurn).toBe(false);
  await vi.advanceTimersByTimeAsync(10 * MINUTE_MS);
  expect(isItsTurn).toBe(true);
});
