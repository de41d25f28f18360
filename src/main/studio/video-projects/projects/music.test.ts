import { expect, onTestFinished, test } from 'vitest';
import { pickVideoMusic } from '../slots.ts';
import { sampleVideo } from '../../../../../test/support/video/scene-samples.ts';
import { chooseVideoMusic, isOnlyMusic, musicWish } from './music.ts';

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

test('the maker of the music is named in the video, or to the user where no other words may stand in it', async () => {
  onTestFinished(
    pickVideoMusic.override(() =>
      Promise.resolve({ ok: true, path: '/a.mp3', title: 'Calm', attribution: 'Calm by Ana' }),
    ),
  );
  const { project, timeline } = sampleVideo({ scenes: [{ t: 'cta_outro', slots: { line: 'Come in' } }] });
  const told = async (only_words?: true) => {
    const meta = { ...project.storyboard.meta, ...(only_words && { only_words }) };
    return (await chooseVideoMusic({ ...project.storyboard, meta }, timeline, 'a story')).did;
  };
  expect(await told()).toMatch(/with this credit: Calm by Ana, which its last scene shows$/);
  expect(await told(true)).toMatch(/Calm by Ana, which the video does not show: tell the user/);
});
