import { expect, test } from 'vitest';
import { cutAtBlank, shortenText } from './cut.ts';

test('shortens a text within its limit, at a blank where one is near, and never through a character', () => {
  expect(
    ['twelve chars', 'some more than that', 'to the rocket🚀!'].map((text) => shortenText(text, 12)),
  ).toEqual(['twelve chars', 'some more t…', 'to the rock…']);
  expect(shortenText('rocket 🚀 launch', 9)).toBe('rocket…');
  expect(cutAtBlank('the first words of it', 12, 6)).toBe('the first');
  expect(cutAtBlank('the firstwordsofit', 12, 6)).toBe('the firstwor');
  expect(cutAtBlank('it fits', 12, 0)).toBe('it fits');
});
