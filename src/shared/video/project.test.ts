import { expect, test } from 'vitest';
import { isVideoId, isVideoKind } from './project.ts';

test('an id can name nothing but a folder of ours', () => {
  expect(
    ['vlq9x0ab', 'abcde', 'v'.repeat(41), 'VLQ9X0AB', '../../etc', 'vlq9x0ab\n', 7].map(isVideoId),
  ).toEqual([true, ...Array(6).fill(false)]);
  expect(['video', 'footage', 'Video', 'clip'].map(isVideoKind)).toEqual([true, true, false, false]);
});
