import { expect, test } from 'vitest';
import { normalizePhrase, normalizeToken, tokenize } from './normalize.ts';
import { boundedDistance, distanceBudget, editDistance, scoreMatch, soundKey } from './phonetics.ts';

test('folds case, accents, apostrophes and punctuation', () => {
  expect(normalizeToken('Élan-Vital!')).toBe('elanvital');
  expect(normalizePhrase(" Don't go, Wörld! ")).toBe('dont go world');
  expect(normalizePhrase('مطعمُ أحمد')).toBe('مطعم احمد');
  expect(normalizeToken(null)).toBe('');
});

test('tokenizes with offsets, keeping joined words whole', () => {
  expect(tokenize("it's x86_64, ok.")).toEqual([
    { text: "it's", start: 0, end: 4 },
    { text: 'x86_64', start: 5, end: 11 },
    { text: 'ok', start: 13, end: 15 },
  ]);
});

test.each([
  ['cube Kobe', 'kb'],
  ['knight night', 'ngt'],
  ['phone fone', 'fn'],
  ['whisper wisper', 'vspr'],
  ['Catherine Kathryn', 'ktrn'],
  ['thumb', 'tm'],
  ['thought', 'tft'],
  ['judge', 'j'],
  ['ship', 'ksp'],
  ['Müller', 'mlr'],
  ['Xerox', 'srks'],
  ['ok', 'ok'],
])('%s sounds like %s', (words, key) => {
  for (const word of words.split(' ')) expect(soundKey(word)).toBe(key);
});

test('a swap is one edit, with no further edits inside it', () => {
  expect([editDistance('ab', 'ba'), editDistance('ca', 'abc'), editDistance('', 'abc')]).toEqual([1, 3, 3]);
  expect([boundedDistance('kitten', 'sitting', 3), boundedDistance('kitten', 'sitting', 2)]).toEqual([3, -1]);
});

test('longer words that sound the same may be further apart', () => {
  expect([2, 3, 8, 9, 13].map((length) => distanceBudget(length, true))).toEqual([0, 1, 2, 3, 4]);
  expect([4, 5].map((length) => distanceBudget(length, false))).toEqual([0, 1]);
});

test.each([
  ['Jon', 'John', { matched: true, distance: 1, confidence: 0.9 }],
  ['wisper', 'Whisper', { matched: true, confidence: 1 }],
  ['grog', 'Groq', { matched: false, sameSound: false }],
  ['Kathryn', 'Catherine', { matched: false, sameSound: true, distance: 4 }],
  ['', 'x', { matched: false, distance: 99 }],
  ['a', 'b', { matched: false, distance: 1 }],
])('scores %j against %j', (heard, known, score) => {
  expect(scoreMatch(heard, known)).toMatchObject(score);
});
