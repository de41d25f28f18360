import { expect, test } from 'vitest';
import { withWholeNumbers } from './whole-numbers.ts';

test.each([
  ['اتصل 0100 555 0142 الآن', 'اتصل \u20660100\u00A0555\u00A00142\u2069 الآن'],
  ['+20 100 555 0142', '\u2066+20\u00A0100\u00A0555\u00A00142\u2069'],
  ['٠١٠٠ ٥٥٥ ٠١٤٢', '\u2066٠١٠٠\u00A0٥٥٥\u00A0٠١٤٢\u2069'],
  ['كشري ٣٥ جنيه', 'كشري ٣٥ جنيه'],
  ['12 30', '12 30'],
])('%s keeps its groups in order', (text, whole) => {
  expect(withWholeNumbers(text)).toBe(whole);
});
