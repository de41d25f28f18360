import { expect, test, vi } from 'vitest';
import type { Ask } from '../../video/model/ask.ts';
import { makeBrief } from './make-brief.ts';
import { briefFromWords, type MusicBrief } from './words-brief.ts';

test('the words of a request say what music it wants', () => {
  const cases: Record<string, Partial<MusicBrief>> = {
    'calm piano, nothing too fast': {
      mood: ['calm', 'energetic'],
      valence: 0.35,
      arousal: 0.8,
      styles: ['piano'],
      avoid: [],
      arc: 'steady',
    },
    'hopeful but tense underneath, climax at 0:32': {
      mood: ['uplifting', 'tense'],
      valence: 0.15,
      arousal: 0.6,
      subtext: 'tense underneath',
      climaxSec: 32,
      arc: 'steady',
    },
    'dark synthwave, no drums or vocals, slow': {
      mood: ['dark'],
      arousal: 0.3,
      styles: ['synthwave', 'drums'],
      avoid: ['drums or vocals'],
      instrumental: false,
    },
    'no vocals': { avoid: ['vocals'], instrumental: true, valence: 0.2, arousal: 0.5 },
    'موسيقى هادئة بدون غناء': { avoid: ['vocals'], instrumental: true },
    'حزين وسريع': { mood: ['sad', 'energetic'] },
  };
  for (const [request, brief] of Object.entries(cases))
    expect(briefFromWords(request), request).toMatchObject(brief);
  expect(briefFromWords('it builds', 40)).toMatchObject({ arc: 'build', climaxSec: 28 });
  expect(briefFromWords('it builds', 45).climaxSec).toBe(31);
});

test("the model's answer is laid over the words, as far as it can be used", async () => {
  const answering = (text: string, ok = true) => vi.fn<Ask>(async () => ({ ok, text, ms: 1, usage: null }));
  const input = {
    request: 'warm piano, no vocals, it builds',
    durationSec: 40,
    cutsPerMinute: 12.4,
    transcript: 'Hi.',
  };
  const words = briefFromWords('warm piano, no vocals, it builds Hi.', 40);
  const ask = answering(
    'Here: {"mood":["Bittersweet"],"valence":-7,"arc":"rising","climax_sec":50,"styles":["cello","piano"],"instrumental":false}',
  );
  expect(await makeBrief(input, { ask })).toEqual({
    ...words,
    mood: ['bittersweet'],
    valence: -1,
    climaxSec: 40,
    styles: ['piano', 'cello'],
    source: 'model',
  });
  expect(ask.mock.calls[0]![0].user).toBe(
    'REQUEST: warm piano, no vocals, it builds\nLENGTH: 40s\nCUTS PER MINUTE: 12\nTRANSCRIPT (start):\nHi.',
  );
  const failing: Ask = () => Promise.reject(new Error('offline'));
  for (const bad of [answering('{"mood"'), answering('{}', false), answering('no'), failing])
    expect(await makeBrief(input, { ask: bad })).toEqual(words);
});
