import { expect, test } from 'vitest';
import { pointsAtSomething } from './pointing-words.ts';

test.each([
  ['What does this mean?', true],
  ['What does that mean in English?', true],
  ['Translate it into Arabic', true],
  ['Please reply to him', true],
  ['Buy that one', true],
  ['What is the error about?', true],
  ['لخص لي هذا المستند', true],
  ['مين اللي بيغني دي؟', true],
  ['Remind me on Thursday that the rent is due', false],
  ['Move the files of this week into a folder', false],
  ['Open bills.txt and send it to Sara', false],
  ['عندي إيه النهارده؟', false],
  ['متى يبدأ رمضان هذا العام؟', false],
])('"%s" speaks of something on the screen: %s', (words, isPointing) => {
  expect(pointsAtSomething(words)).toBe(isPointing);
});

test.each([
  ['Make it half past six', false],
  ['Send it to Omar', false],
  ['What does this mean?', true],
])('"%s" speaks of the screen after another request: %s', (words, isPointing) => {
  expect(pointsAtSomething(words, true)).toBe(isPointing);
});
