import { expect, onTestFinished, test } from 'vitest';
import { pickVideoMusic } from '../slots.ts';
import { sampleVideo } from '../../../../../test/support/video/scene-samples.ts';
import { chooseVideoMusic, musicWish } from './music.ts';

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

test('the maker of the music is named to the user, and not in the picture', async () => {
  onTestFinished(
    pickVideoMusic.override(() =>
      Promise.resolve({ ok: true, path: '/a.mp3', title: 'Calm', attribution: 'Calm by Ana' }),
    ),
  );
  const { project, timeline } = sampleVideo({ scenes: [{ t: 'cta_outro', slots: { line: 'Come in' } }] });
  const { did } = await chooseVideoMusic(project.storyboard, timeline, 'a story');
  expect(did).toMatch(/with this credit: Calm by Ana\. The user is told to write that below the video$/);
});
