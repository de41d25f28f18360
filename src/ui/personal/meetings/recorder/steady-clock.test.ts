import { expect, onTestFinished, test, vi } from 'vitest';
import { steadyClock } from './steady-clock.ts';

test('goes on when the date is set back by an hour', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 10_000_000 });
  onTestFinished(() => void vi.useRealTimers());
  const clock = steadyClock(500);
  vi.setSystemTime(10_000_100);
  expect(clock()).toBe(600);
  vi.setSystemTime(6_400_000);
  expect(clock()).toBe(600);
  vi.setSystemTime(6_445_000);
  expect(clock()).toBe(45_600);
});
