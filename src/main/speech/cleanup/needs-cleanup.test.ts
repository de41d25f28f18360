import { expect, it } from 'vitest';
import { needsCleanup, shortDictationLimit } from './needs-cleanup.ts';

const words = (count: number) => Array.from({ length: count }, (_, at) => `w${at}`).join(' ');

it.each([
  [words(60), '60 words'],
  ['I mean it', 'a filler phrase is left'],
  ['هو اممم جاي', 'an Arabic filler is left'],
  ['بكرة قصدي النهارده', 'an Arabic restart'],
  ['أولا نخلص، تاني حاجة نبعت.', 'a spoken list'],
  ['احنا رايحين المكتب بكرة الصبح بدري', 'an Arabic sentence with no end'],
  ['I like it, like, a lot', '"like" ×2'],
  ['fine, like this', '"like" ×1'],
  ['open the The door', '"the" twice'],
  ['the plan plan is good', '"plan" twice'],
  ['bye bye bye bye', '"bye bye" twice'],
  ['we should go we should go tomorrow', '"we should go" said twice'],
  ['no no, that is right', 'a restart'],
  ['then — so', 'a restart'],
  ['Send the blue folder, no, sorry, the red binder.', 'a restart'],
  [`Hi. ${words(35)}`, 'a 35-word sentence'],
  ['the first thing and the second thing', 'a spoken list'],
  ['We are looking for. A new apartment. With two bedrooms.', 'a full stop within a sentence'],
])('cleans %j: %s', (text, why) => {
  expect(needsCleanup(text)).toEqual({ needed: true, why });
});

it('leaves alone what reads clean', () => {
  const clean = [
    'That that is fine',
    "Hi Sara, no, sorry, we're closed on Sunday.",
    'Oh no, sorry to hear that.',
    'I like the first one.',
    'Yes, I can, and I like that. I will. See you then. Bye.',
    'I like three of them.',
    'I would like three coffees.',
    'It was like a dream.',
    'I don’t like big dogs.',
    'We have pasta and like pizza.',
    'احنا رايحين المكتب بكرة الصبح بدري؟',
    words(34),
  ];
  expect(clean.map((text) => needsCleanup(text).why)).toEqual(clean.map(() => 'reads clean'));
  expect(needsCleanup(' \n')).toEqual({ needed: false, why: 'empty' });
});

it('cleans a sentence without an end only where one is wanted', () => {
  const text = 'So I think we should meet on Wednesday at three';
  expect(needsCleanup(text, true)).toEqual({ needed: true, why: 'a sentence with no end' });
  expect([needsCleanup(text).needed, needsCleanup('on Wednesday at three', true).needed]).toEqual([
    false,
    false,
  ]);
});

it('counts fewer Arabic words as short', () => {
  expect(['ابعت ال link', 'ابعت the link', ''].map(shortDictationLimit)).toEqual([3, 8, 8]);
});
