// An "um" that the recogniser left out, and what only lasts as long as one.
import { expect, test } from 'vitest';
import { resample } from '../../../../shared/audio/resample.ts';
import { utter } from '../../../speech/synthesis/worker/espeak.ts';
import { isHummed, loneSounds } from './unwritten-fillers.ts';

const RATE = 16_000;
const HALF_SECOND = RATE / 2;

test('a hummed sound is told from words, a whistle and a knock', async () => {
  const said = async (text: string, voice: string) => {
    const { samples, rate } = await utter(text, voice);
    return isHummed(resample(samples, rate, RATE));
  };
  for (const [text, voice] of [
    ['erm', 'en-us'],
    ['mmm', 'en-us'],
    ['اممم', 'ar'],
  ] as const)
    expect(await said(text, voice), text).toBe(true);
  for (const text of ['yes', 'stop', 'book', 'six']) expect(await said(text, 'en-us'), text).toBe(false);
  const whistle = Float32Array.from({ length: HALF_SECOND }, (_, at) =>
    Math.sin((at * 2 * Math.PI * 2200) / RATE),
  );
  const knock = Float32Array.from(
    { length: HALF_SECOND },
    (_, at) => Math.sin(at ** 2 / 7) * Math.exp(-at / 900),
  );
  expect([isHummed(whistle), isHummed(knock)]).toEqual([false, false]);
});

test('only a short sound between two pauses can be one, and never a word', () => {
  const loud = [
    [0, 1100],
    [1500, 1900],
    [2400, 2800],
    [2900, 3300],
    [4000, 6000],
    [7000, 7400],
  ] as const;
  const db = Array.from({ length: 900 }, (_, hop) =>
    loud.some(([from, to]) => hop * 10 >= from && hop * 10 < to) ? -20 : -70,
  );
  const word = { i: 0, w: 'Yes.', s: 7000, e: 7400, seg: 0 };
  expect(loneSounds({ hopMs: 10, db }, [word])).toEqual([{ startMs: 1500, endMs: 1900 }]);
});
