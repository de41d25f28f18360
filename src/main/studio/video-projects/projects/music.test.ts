import { expect, test } from 'vitest';
import { isOnlyMusic, musicWish } from './music.ts';

test.each([
  ['a video about volcanoes with music', true],
  ['make a reel from these photos and add some upbeat music.', true],
  ['فيديو عن الشاي مع موسيقى', true],
  ['add background music to it', true],
  ['take it, but without music', false],
  ['بدون موسيقى', false],
  ['a video about the history of music', undefined],
  ['a video with tips for music students', undefined],
])('%j asks for music: %j', (words, wish) => {
  expect(musicWish(words)).toBe(wish);
});

test('a change that is only about music needs no new plan', () => {
  expect(
    ['add some music', 'remove the music', 'add music and make the hook a question'].map(isOnlyMusic),
  ).toEqual([true, true, false]);
});
