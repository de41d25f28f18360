import { expect, it } from 'vitest';
import { formatTranscript, planChunks } from './chunks.ts';

it('divides a sound into pieces of two minutes', () => {
  const plan = (ms: number) => planChunks(ms).map(({ startMs, endMs }) => [startMs, endMs]);
  expect(plan(120_000)).toEqual([[0, 120_000]]);
  expect(plan(120_001)).toEqual([
    [0, 120_000],
    [120_000, 120_001],
  ]);
  expect([plan(0), plan(Number.NaN), plan(Infinity)]).toEqual([[], [], []]);
});

it('writes a line for each segment that has words', () => {
  const segments = [
    { start: 500, end: 1940, text: ' Hello. ' },
    { start: 2000, end: 2100, text: ' ' },
    { start: 3_600_000, end: 3_601_000, text: 'Bye.' },
  ];
  expect(formatTranscript(segments)).toBe('[0:00.5–0:01.9] Hello.\n[1:00:00–1:00:01] Bye.');
});
