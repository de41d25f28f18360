import { expect, test } from 'vitest';
import { hourMinute, secondsClock, stopwatch } from './time.ts';

test('writes places in a recording, time that has passed, and times of day', () => {
  expect([0, 75, 7503].map(secondsClock)).toEqual(['00:00', '01:15', '125:03']);
  expect([65_999, 3_725_000, -1, Number.NaN].map(stopwatch)).toEqual(['1:05', '1:02:05', '0:00', '0:00']);
  expect(hourMinute(new Date(2026, 2, 5, 9, 5, 59))).toBe('09:05');
});
