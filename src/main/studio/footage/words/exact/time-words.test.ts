// One voice says a sentence, and its words are found by another.
import { expect, test } from 'vitest';
import { resample } from '../../../../../shared/audio/resample.ts';
import { utter } from '../../../../speech/synthesis/worker/espeak.ts';
import { SPEECH_RATE, timeWords } from './time-words.ts';

test.each([
  ['en-gb-scotland', 'en-us', 'She sold the yellow boat to my brother in Denmark'],
  ['ar', 'ar', 'كَتَبَت تالا أَجمَل جُملة في الصَف'],
])('the words of a sentence are found where the voice "%s" says them', async (speaker, voice, text) => {
  const words = text.split(' ');
  const { samples, rate, words: told } = await utter(text, speaker);
  const heard = resample(samples, rate, SPEECH_RATE);
  const voiced = new Uint8Array(heard.length / 160).fill(1);
  const times = (await timeWords({ samples: heard, voiced, words, voice })) ?? [];
  expect(times).toHaveLength(words.length);
  const places = words.map((_, at) => words.slice(0, at).join(' ').length + (at === 0 ? 0 : 1));
  const away = told.map(({ at, ms }) => Math.abs((times[places.indexOf(at)]?.start ?? Infinity) - ms));
  expect(Math.max(...away)).toBeLessThanOrEqual(60);
});
