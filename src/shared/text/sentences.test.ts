import { expect, test } from 'vitest';
import { sentencesOf } from './sentences.ts';

test.each([
  [['Mr. Adel left at 4 p.m. on Friday.', 'He came back.']],
  [['She is 6 ft. tall and has a Ph.D. in law.', 'So has he.']],
  [['أراك غدًا.', 'د. منى ستأتي أيضًا.', 'شكرًا لك']],
])('%j are sentences', (sentences) => {
  expect(sentencesOf(sentences.join(' '))).toEqual(sentences);
});
