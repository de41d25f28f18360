import { WeSpeakerFeatureExtractor } from '@huggingface/transformers';
import { expect, it, test } from 'vitest';
import { spoken } from '../../../../../../test/support/e2e/sound.ts';
import { asRecord } from '../../../../../shared/basics/records.ts';
import { fbank, FBANK_BINS, fbankFrames } from './fbank.ts';
import { decodePowerset, findRuns, planWindows, speakerRanges } from './windows.ts';

it('computes the features that the voice model was trained on', async () => {
  const speech = spoken('good morning everybody');
  const extractor = new WeSpeakerFeatureExtractor({
    sampling_rate: 16_000,
    num_mel_bins: FBANK_BINS,
    min_num_frames: 0,
    fbank_centering_span: null,
  });
  // The package comes with another window.
  extractor.window = Float64Array.from(
    { length: 400 },
    (_, at) => (0.5 - 0.5 * Math.cos((2 * Math.PI * at) / 399)) ** 0.85,
  );
  const expected = asRecord((await extractor(speech)).input_features).data as Float32Array;
  const { data, frames } = fbank(speech);
  expect([data.length, frames]).toEqual([expected.length, fbankFrames(speech.length)]);
  expect(Math.max(...data.map((value, at) => Math.abs(value - expected[at]!)))).toBeLessThan(0.001);
});

test.each([
  [96_000, [0]],
  [160_000, [0]],
  [160_001, [0, 1]],
  [200_001, [0, 40_000, 40_001]],
])('windows over %i samples', (length, starts) => expect(planWindows(length)).toEqual(starts));

/** Speaker 0 alone, and with speaker 1 where they overlap. */
function activity(alone: number[], together: number[] = []): Uint8Array {
  const scores = new Float32Array(589 * 7);
  for (const frame of alone) scores[frame * 7 + 1] = 1;
  for (const frame of together) scores[frame * 7 + 4] = 1;
  return decodePowerset(scores, 589);
}
const frames = (from: number, to: number) => Array.from({ length: to - from }, (_, at) => from + at);

test.each([
  ['a short silence stays inside', [...frames(10, 21), ...frames(30, 41)], [[10, 41]]],
  [
    'a long one parts them',
    [...frames(10, 21), ...frames(34, 41)],
    [
      [10, 21],
      [34, 41],
    ],
  ],
  [
    'a long run is cut evenly',
    frames(0, 400),
    [
      [0, 133],
      [133, 267],
      [267, 400],
    ],
  ],
])('runs: %s', (_, active, runs) => expect(findRuns(activity(active), 589, 0)).toEqual(runs));

it('takes the sound in which a speaker talks alone', () => {
  const talk = activity([0, 1, 5], [2, 3]);
  const within = { speaker: 0, to: 589, limit: 1900 };
  expect(speakerRanges(talk, { ...within, alone: true })).toEqual([
    [360, 900],
    [1710, 1900],
  ]);
  expect(speakerRanges(talk, { ...within, alone: false })).toEqual([
    [360, 1440],
    [1710, 1900],
  ]);
});
