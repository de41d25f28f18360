import { expect, it } from 'vitest';
import { CHUNKING_WORTH_IT_AFTER_MS, chunkIntervalMs } from './piece-length.ts';

it('aims for longer pieces in a longer dictation', () => {
  const lengths = [0, NaN, CHUNKING_WORTH_IT_AFTER_MS, 59_999, 60_000, 180_000, 180_001];
  expect(lengths.map(chunkIntervalMs)).toEqual([10_000, 10_000, 5000, 5000, 10_000, 10_000, 15_000]);
});
