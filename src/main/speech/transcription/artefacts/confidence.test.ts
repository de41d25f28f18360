import { expect, it } from 'vitest';
import { keepConfidentSpeech, UNCLEAR_MARKER } from './confidence.ts';
import { isFragmentToken } from './fragments.ts';
import { collapseLoops } from './loops.ts';
import type { Segment } from './segment-verdict.ts';

const said = (text: string, scores: Partial<Segment> = {}): Segment => ({
  text,
  start: 0,
  end: 4,
  ...scores,
});
const LOOPING = { compression_ratio: 2.5 };
const TEN_WORDS = 'we will ship the new build to them on Friday';

it.each<[string, Segment[], string, number]>([
  ['a sign-off on silence', [said('Thank you.', { no_speech_prob: 0.5 })], '', 1],
  ['a sign-off said too fast', [said('Hello'), said('thank you John', { end: 0.7 })], 'Hello', 1],
  [
    'a doubtful reading that is all there is',
    [said('maybe so', { no_speech_prob: 0.7, avg_logprob: -0.9 })],
    'maybe so',
    0,
  ],
  ['more than anybody can say', [said(TEN_WORDS, { end: 1.2 })], '', 1],
  ['an unsure tail', [said('Done.'), said('uh', { end: 1, avg_logprob: -2 })], 'Done.', 1],
  [
    'unclear stretches',
    [said('Start'), said('a', LOOPING), said('b', LOOPING), said('end')],
    `Start ${UNCLEAR_MARKER} end`,
    2,
  ],
  ['mostly fragments', [said('.the .and .of work', { avg_logprob: -1.2 })], '', 1],
  ['a few fragments', [said('.the real work here', { avg_logprob: -1.2 })], 'real work here', 1],
  ['an exact repeat', [said('Call me.'), said('call me')], 'Call me.', 1],
  [
    'sentences that are alike, and one that comes back',
    [said(TEN_WORDS), said(TEN_WORDS.replace('Friday', 'Monday')), said(TEN_WORDS)],
    `${TEN_WORDS} ${TEN_WORDS.replace('Friday', 'Monday')} ${TEN_WORDS}`,
    0,
  ],
  ['a number said twice', [said('5 5'), said('5 5')], '5 5 5 5', 0],
])('judges %s', (_, segments, text, drops) => {
  const kept = keepConfidentSpeech(segments);
  expect([kept.text, kept.dropped.length]).toEqual([text, drops]);
});

it.each([
  ['I think I think, i think I think so', 'I think so'],
  ['طيب طيب طيب طيب طيب طيب خلاص', 'طيب خلاص'],
  ['no, no, no, no, you pay', 'no, no, no, no, you pay'],
  ['go go go', 'go go go'],
  ['dial 5 5 5 5 now', 'dial 5 5 5 5 now'],
  ['zero, zero, zero, zero', 'zero, zero, zero, zero'],
  ['٥ ٥ ٥ ٥ صفر صفر صفر صفر', '٥ ٥ ٥ ٥ صفر صفر صفر صفر'],
])('collapses "%s" to "%s"', (text, expected) => {
  expect(collapseLoops(text).text).toBe(expected);
});

it('tells fragments from abbreviations', () => {
  const tokens = ['...', '.and.so,', 'a.b.c.d', 'ab.cd', 'e.g.', 'U.S.', '3.5', 'done.', '?'];
  expect(tokens.filter(isFragmentToken)).toEqual(tokens.slice(0, 4));
});
