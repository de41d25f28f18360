import { describe, expect, it } from 'vitest';
import { guardCleanup, sameChanges } from './guard-cleanup.ts';

const SENTENCES = [
  'Nadia booked the venue yesterday.',
  'Catering arrives before noon.',
  'Omar prints every badge.',
  'Parking costs five pounds.',
  'Guests leave around midnight.',
];
const only = (...indices: number[]) => indices.map((index) => SENTENCES[index]).join(' ');
const words = (count: number) => Array.from({ length: count }, (_, at) => `word${at}`).join(' ');

describe('a clean-up', () => {
  it.each([
    ['um, you know, we ship on friday', 'We ship on Friday.'],
    ['no, that is fine', 'That is fine.'],
    ["it was, I don't know, quite late", 'It was quite late.'],
    [
      'so I was hoping maybe we should stay home until the rain stops',
      'We should stay home until the rain stops.',
    ],
    ['send 3, no, 4 copies today', 'Send 4 copies today.'],
    ['bring the bread, no wait, the rice', 'Bring the rice.'],
    ['هات معاك عيش، لا استنى، هات رز', 'هات معاك رز.'],
    ['we do not want alot of paint on walls upstairs', "We don't want a lot of paint on walls upstairs."],
    ["we can't, we can't come before monday", 'We cannot come before Monday.'],
    ['please not the date', 'Please note the date.'],
    ['first milk second eggs', '1. Milk\n2. Eggs'],
    ['Send the report over. Send the report over today.', 'Send the report over today.'],
    ['يعني انا مش هقدر اجي بكره', 'أنا مش هقدر أجي بكرة.'],
  ])('may turn %j into %j', (said, answer) => {
    expect(guardCleanup(said, answer)).toEqual({
      text: answer,
      verdict: 'ok',
      why: 'every word accounted for',
    });
  });

  it.each([
    ['I do not want it', 'I do want it.', 'it deleted "not", which changes what was said'],
    ["I can't come on friday", 'I can come on Friday.', `it deleted "can't", which changes what was said`],
    ['I am not going there today', "I'm going there today.", 'it deleted "not", which changes what was said'],
    ['انا مش هقدر اجي بكره', 'أنا هقدر أجي بكرة.', 'it deleted "مش", which changes what was said'],
    ['send 3 copies to Sam today', 'send copies to Sam today', 'it deleted "3", which changes what was said'],
    [
      'send the report today',
      'Please send the final report today.',
      'it wrote 2 word(s) nobody said: please final',
    ],
    [
      'bring the big red folder from my office before lunch starts',
      'Bring the from my office before lunch starts.',
      'it deleted 3 words that were said: big red folder',
    ],
    [only(0, 1, 2, 3, 4), only(1, 3), 'it dropped 3 of 5 sentences — a summary, not a cleanup'],
    ['what is this', words(1501), 'it wrote 1501 words where 3 were said'],
    ['what is this', '.', 'it left no word'],
    ['انا تعبان، لا أقدر آجي', 'أنا أقدر آجي.', 'it deleted "لا", which changes what was said'],
    ['لا، يوم الثلاثاء لا يناسبني.', 'لا، يوم الثلاثاء يناسبني.', 'it deleted "لا", which changes what was said'],
  ])('may not change %j', (said, answer, why) => {
    expect(guardCleanup(said, answer)).toMatchObject({ text: said, verdict: 'refused', why });
  });

  it.each([
    ['Can you send me the report by Friday? Thanks.', 'Can you send me the report by Friday?', 'Thanks'],
    ['Please confirm it by tomorrow, thanks.', 'Please confirm it by tomorrow.', 'thanks'],
    ['Yeah. Call me when you are home.', 'Call me when you are home.', 'Yeah'],
    ['The food was so so.', 'The food was so.', 'so'],
    ['It is a win win situation.', 'It is a win situation.', 'win'],
    ['Um Ahmed is coming tonight.', 'Ahmed is coming tonight.', 'Um'],
    ['المدير اسمه محمد محمد السيد.', 'المدير اسمه محمد السيد.', 'محمد'],
  ])('may not take a meant word out of %j', (said, answer, word) => {
    expect(guardCleanup(said, answer)).toMatchObject({
      text: said,
      why: `it deleted "${word}", which was meant`,
    });
  });

  it.each([[[0, 1]], [[1, 2, 3, 4]], [[0, 1, 3, 4]]])(
    'that kept only sentences %j gets the others back',
    (kept) => {
      const said = only(0, 1, 2, 3, 4);
      expect(guardCleanup(said, only(...kept))).toMatchObject({ text: said, verdict: 'restored' });
    },
  );

  it('is refused when it is still wrong with its sentences back', () => {
    const said = `${only(0, 1)} We must not start early.`;
    expect(guardCleanup(said, `${only(0)} We must start early.`)).toMatchObject({
      text: said,
      verdict: 'refused',
    });
  });

  it('may put a mis-hearing right only with a vocabulary', () => {
    const [said, answer] = [
      'we run every service on cooper netties',
      'We now run every service on Kubernetes.',
    ];
    expect(guardCleanup(said, answer).verdict).toBe('refused');
    expect(guardCleanup(said, answer, 0, { vocabulary: ['Kubernetes'] }).verdict).toBe('ok');
  });

  it.each([
    ['hello', ' ', 'hello', 'nothing to compare'],
    ['...', '…', '…', 'no words to compare'],
    [words(1501), words(1400), words(1400), 'too long to check'],
  ])('is not checked when there is too little or too much (%#)', (said, answer, text, why) => {
    expect(guardCleanup(said, answer)).toEqual({ text, verdict: 'ok', why });
  });
});

it('lets a proofreader add grammar words, an editor change forms, and either add what is allowed', () => {
  const verdict = (said: string, answer: string, options = {}) =>
    guardCleanup(said, answer, 0, options).verdict;
  const grammar = ['he going store now', 'He is going to the store now.'] as const;
  expect([verdict(...grammar), verdict(...grammar, { grammar: true })]).toEqual(['refused', 'ok']);
  const edit = [
    'we want to deliver and we test the report',
    'Testing reports, delivering quickly is what we want.',
  ] as const;
  expect([verdict(...edit), verdict(...edit, { editor: true, grammar: true })]).toEqual(['refused', 'ok']);
  expect(
    verdict('send it today', 'Kindly send it early today.', { allowed: new Set(['kindly', 'early']) }),
  ).toBe('ok');
});

it('takes two lists of inventions as the same, give or take one word', () => {
  expect(sameChanges(['a', 'b', 'c'], ['b', 'a'])).toBe(true);
  expect(sameChanges(['a', 'b', 'c', 'd'], ['a', 'b'])).toBe(false);
  expect(sameChanges(['a'], ['a'])).toBe(false);
});
