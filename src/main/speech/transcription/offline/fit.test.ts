import { expect, it } from 'vitest';
import { sum } from '../../../../shared/basics/numbers.ts';
import {
  BASE_MODEL,
  BEST_MODEL,
  LOCAL_MODELS,
  SMALL_MODEL,
  TINY_MODEL,
} from '../../../../shared/transcription/local-models.ts';
import { chooseSpeechModel, GIB, type MachineFacts, type SpeechModelChoice } from './fit.ts';

it('gives each listed model the size of its files', () => {
  for (const { approxBytes, download } of LOCAL_MODELS.filter((model) => model.download)) {
    expect(sum(download!.files.map(({ bytes }) => bytes))).toBe(approxBytes);
  }
});

it.each<[Partial<MachineFacts>, Partial<SpeechModelChoice>]>([
  [
    { current: 'unknown' },
    { model: BEST_MODEL, download: true, changeSetting: true, why: 'the best model fits' },
  ],
  [{ current: SMALL_MODEL }, { model: SMALL_MODEL, download: true, changeSetting: false }],
  [
    { current: BEST_MODEL, downloaded: [BEST_MODEL], freeBytes: 0 },
    { model: BEST_MODEL, download: false },
  ],
  [{ totalRamBytes: 6 * GIB }, { model: BASE_MODEL, why: '6GB of memory is too little for the best model' }],
  [
    { current: BEST_MODEL, downloaded: [BEST_MODEL, TINY_MODEL], totalRamBytes: 4 * GIB },
    { model: TINY_MODEL, download: false, changeSetting: true },
  ],
  [{ freeBytes: 3.5 * GIB }, { model: BASE_MODEL, why: '3584MB free, and 3GB is always kept free' }],
  [{ freeBytes: 3.5 * GIB, partial: { [BEST_MODEL]: 0.9 * GIB } }, { model: BEST_MODEL }],
  [
    { freeBytes: GIB },
    { model: null, why: 'not enough free space (1024MB free, and 3GB is always kept free)' },
  ],
])('chooses for %j', (facts, choice) => {
  expect(chooseSpeechModel({ freeBytes: 50 * GIB, totalRamBytes: 16 * GIB, ...facts })).toMatchObject(choice);
});
