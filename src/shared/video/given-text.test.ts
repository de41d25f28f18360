import { expect, test } from 'vitest';
import { isGiven } from './given-text.ts';

test.each([
  ['Mon–Fri: 9 to 6', 'our hours are\nMon-Fri 9 to 6\nSat closed', true],
  ['Mon-Fri 9 to 6\nSat closed', 'our hours are\nMon-Fri 9 to 6\nSat closed', true],
  ['art', 'a video for our party', false],
  ['نراكم يوم الجمعة', 'في النهاية: «نراكم يوم الجمعة»', true],
])('that "%s" is part of "%s" is %s', (text, request, expected) => {
  expect(isGiven(text, request)).toBe(expected);
});
