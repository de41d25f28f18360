import { expect, test } from 'vitest';
import { fitWithin, lowered } from './size-limit.ts';

const FULL = { width: 1080, height: 1920, fps: 30 };

test.each([
  ['a short video keeps its size', 20, 16, [1080, 1920]],
  ['a longer one gets a smaller picture', 100, 16, [720, 1280]],
  ['and a long one a small one', 180, 16, [540, 960]],
])('%s', (_, seconds, maxMb, size) => {
  const fitted = fitWithin(FULL, seconds, maxMb);
  if (typeof fitted === 'string') throw new Error(fitted);
  const { width, height, limit } = fitted;
  expect([width, height]).toEqual(size);
  const bits = (limit.rates.video + limit.rates.sound) * seconds;
  expect(bits / 8).toBeLessThan(limit.maxBytes);
  expect(lowered(limit, 2 * limit.maxBytes).rates.video).toBeLessThan(limit.rates.video / 2);
});

test('what nobody could watch is refused, with the size that it takes', () => {
  expect(fitWithin(FULL, 600, 5)).toMatch(/^a video of 600 s cannot be made smaller than about \d+\.\d MB/);
});
