import { expect, it } from 'vitest';
import { cleanupKeptEnough } from './kept-enough.ts';
import { addedFacts, polishDroppedContent } from './polish-checks.ts';
import { scriptDrift } from './script-drift.ts';
import { vetCorrection } from './vet-correction.ts';

const words = (count: number, stem = 'word') =>
  Array.from({ length: count }, (_, at) => `${stem}${at}`).join(' ');

it.each([
  ['ابعتلي الملف', 'Send me the file', 'the answer is in Latin and nothing that was said was'],
  ['send me the file', 'Send me the 文件', 'the answer is in CJK and nothing that was said was'],
  ['send me the file', 'Send me the file да', null],
  [
    'ابعتلي الملف ده ok',
    'Send me that file يا',
    'Latin went from 13% of what was said to 88% of the answer — translated, not cleaned',
  ],
  [
    'ابعتلي الملف بتاع ال demo',
    'ابعتلي الملف بتاع العرض',
    'the Latin part of what was said (19%) is not in the answer — translated, not cleaned',
  ],
  ['?!', 'What', 'wrote 4 letter(s) where only punctuation was said'],
  ['ابعتلي ال demo', 'ابعتلي الـ demo.', null],
])('reads the scripts of %j against %j', (said, answer, reason) => {
  expect(scriptDrift(said, answer)).toBe(reason);
});

it('wants most of a longer dictation kept, but for its fillers, repeats and numbers in words', () => {
  const said =
    'we met the new client near his office and she showed him our latest plans for autumn on paper';
  const start = (count: number) => said.split(' ').slice(0, count).join(' ');
  expect(cleanupKeptEnough(start(11), start(2)).ok).toBe(true);
  expect(cleanupKeptEnough(said, start(10))).toMatchObject({ ok: false });
  expect(
    cleanupKeptEnough('um so uh I I think uh we we should uh you know go now', 'I think we should go now.')
      .ok,
  ).toBe(true);
  const number = 'my number is zero one two three four five six seven eight nine';
  expect(cleanupKeptEnough(number, 'My number is 0123456789.')).toEqual({ ok: true, share: 1 });
});

it.each([
  ['see you soon', 'See you on Tuesday, Tuesday.', ['Tuesday']],
  ['send it', 'Send it ASAP to Mariam by 5.', ['ASAP', 'Mariam', '5']],
  ['send it as soon as possible', 'Send it ASAP.', []],
  ['the third has two hundred and forty five or twenty', 'The 3rd has 245 or 20.', []],
  ['ship it', 'Ship it in Dorvane:\n- Zorblat', []],
])('finds the facts that a polish of %j added', (said, answer, added) => {
  expect(addedFacts(said, answer, ['Dorvane'])).toEqual(added);
});

it.each([
  [words(39), 'Short.', null],
  [words(40), words(23), 'kept 23 of 40 words — a summary, not an edit'],
  [words(40), `${words(19)} ${words(20, 'other')}`, 'kept 19 of 40 distinct words said'],
  [`One. Two. ${words(38)}`, words(38), 'no sentence in it — a run of keywords'],
  [`One. Two. ${words(38)}`, `${words(30)}.`, null],
])('tells a polish from a summary (%#)', (said, answer, reason) => {
  expect(polishDroppedContent(said, answer)).toBe(reason);
});

it.each([
  ['door vein', 'Dorvane', true, 'the known term "Dorvane" sounds like it'],
  ['github', 'GitHub', true, 'the known spelling'],
  ['recieve', 'receive', true, 'not a word, and it sounds like the replacement'],
  ['brake', 'break', true, 'said that way elsewhere in this dictation'],
  ['plane', 'plan', true, 'sounds the same, spelled within a letter or two'],
  ['their', 'there', false, 'not close enough in sound (1.00) and not a known term'],
  ['2', 'two', false, 'numbers are never changed'],
  ['window', 'widow', false, 'not in what was said'],
  ['plane', 'Plane', false, 'only the case changed'],
  ['plane', 'big plane', false, 'adds words and replaces none'],
  ['their plane', 'plane', false, 'only deletes words'],
  ['github', 'get up', false, 'what was heard is already a term this speaker uses'],
  ['plane', 'Plaxne', false, '"Plaxne" is not a word this speaker uses'],
  ['plane', 'a very big old plan', false, 'too long to be one mis-hearing'],
])('vets %j as a mis-hearing of %j', (heard, meant, ok, why) => {
  const said = 'open door vein and github to recieve their plane, take a brake, a 2 minute break';
  expect(vetCorrection(heard, meant, { said, vocabulary: ['Dorvane', 'GitHub'] })).toEqual({ ok, why });
});
