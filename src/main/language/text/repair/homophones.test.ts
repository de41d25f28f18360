import { expect, test } from 'vitest';
import { fixHomophones } from './homophones.ts';

test.each([
  ['T or coffee?', 'Tea or coffee?'],
  ['earl grey\n t.', 'earl grey\n tea.'],
  ['we went swimming in the c', 'we went swimming in the sea'],
  ['option t is fine in a hot t-shirt', 'option t is fine in a hot t-shirt'],
])('writes %j', (heard, written) => {
  expect(fixHomophones(heard).text).toBe(written);
});

test('says which words settled it', () => {
  expect(fixHomophones("I'd love a cup of t, please").changes).toEqual([
    { from: 't,', to: 'tea,', because: 'a cup of _ please' },
  ]);
});
