import { expect, test } from 'vitest';
import { resolveSpelling } from './spelled-words.ts';

test.each([
  ["my name is Jon, that's J O H N", 'my name is John'],
  ['call me, J O H N', 'call me, JOHN'],
  ["call me, that's J O H N", 'call me JOHN'],
  ['J O H N at example dot com', 'john at example dot com'],
  ['I-B-M in the U.S.A.', 'IBM in the USA'],
  ['My name is Jon. J-O-H-N. I work at SAP. S-A-P is big', 'My name is John. I work at SAP. SAP is big'],
  ['S for Sam, A for apple, M for mother', 'SAM'],
  ['my name is Sam, S for Sam, A for apple, M for mother', 'my name is Sam'],
  ['kilo alpha tango', 'KAT'],
  ['اسمه S M I T H يا باشا', 'اسمه Smith يا باشا'],
  ['one  two ,\n\nthree', 'one two, three'],
])('writes %j', (spoken, written) => {
  expect(resolveSpelling(spoken).text).toBe(written);
});

test.each([
  'e.g. an x-ray',
  'golf hotel',
  "it's spelled K A T R I N A",
  'J.R.R. Tolkien never saw the U.S.A. It is far',
  'a.b.c@example.com',
  'plan A for Monday, B for Tuesday',
  'I like it, I like it',
])('leaves %j', (text) => expect(resolveSpelling(text).text).toBe(text));

test('learns the spelling, and the misheard word that it corrects', () => {
  expect(resolveSpelling('Call Marian, M-A-R-I-A-M.')).toEqual({
    text: 'Call Mariam',
    learned: ['Mariam'],
    lessons: [{ from: 'Marian', to: 'Mariam' }],
  });
});
