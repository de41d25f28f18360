// An "um" that the recogniser left out, and what only lasts as long as one.
import { expect, test } from 'vitest';
import { loneVoices } from './unwritten-fillers.ts';

test('only a short voice between two pauses can be one, and never a word, a noise or a last sound', () => {
  const loud = [
    [0, 1100],
    [1500, 1900],
    [2400, 2800],
    [2900, 3300],
    [4000, 6000],
    [7000, 7400],
    [8000, 8400],
    [8700, 8900],
    [9300, 9600],
  ] as const;
  const db = Array.from({ length: 1000 }, (_, hop) =>
    loud.some(([from, to]) => hop * 10 >= from && hop * 10 < to) ? -20 : -70,
  );
  const words = [
    { i: 0, w: 'Yes.', s: 7000, e: 7400, seg: 0 },
    { i: 1, w: 'Bye.', s: 8700, e: 8900, seg: 1 },
  ];
  expect(loneVoices({ hopMs: 10, db }, words, [[8000, 8400]])).toEqual([{ startMs: 1500, endMs: 1900 }]);
});
