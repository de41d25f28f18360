import { expect, test } from 'vitest';
import { withWholeNumbers } from './whole-numbers.ts';

test.each([
  ['اتصل 0100 555 0142 الآن', 'اتصل \u20660100\u00A0555\u00A00142\u2069 الآن'],
  ['+20 100 555 0142', '\u2066+20\u00A0100\u00A0555\u00A00142\u2069'],
  ['٠١٠٠ ٥٥٥ ٠١٤٢', '\u2066٠١٠٠\u00A0٥٥٥\u00A0٠١٤٢\u2069'],
  ['12 30', '12 30'],
])('%s keeps its groups in order', (text, whole) => {
  expect(withWholeNumbers(text)).toBe(whole);
});

test.each([
  ['الجمعة 8 كانون الثاني، الساعة 7 المسا', 'الجمعة|8 كانون الثاني،|الساعة 7 المسا'],
  ['Saturday 5 January, from 3 pm', 'Saturday|5 January,|from|3 pm'],
  ['We need £12,000 for the lamp', 'We|need|£12,000|for|the|lamp'],
  ['Thurs 28, Fri 29, Sat 30 Jan, 6.30 pm', 'Thurs 28,|Fri 29,|Sat 30 Jan,|6.30 pm'],
  ['Tuesdays at 7', 'Tuesdays|at 7'],
  ['On January 5, at the station', 'On|January 5,|at|the|station'],
  ['كشري ٣٥ جنيه', 'كشري|٣٥ جنيه'],
  ['Open Friday the 3rd, 9 to 11:30', 'Open|Friday|the 3rd,|9 to 11:30'],
  ['On the 2nd of March, 4 to 6 pm', 'On|the 2nd|of|March,|4 to 6 pm'],
  ['السبت من ٣ إلى ٦', 'السبت|من|٣ إلى ٦'],
  ['4 eggs 2 cups of flour', '4 eggs|2 cups|of|flour'],
  ["Only 30 doesn't matter", "Only|30|doesn't|matter"],
  ['On 5 May we open', 'On|5 May|we|open'],
  ["At St Mary's with Dr. Aziz", "At|St Mary's|with|Dr. Aziz"],
  ['Half day: £30', 'Half|day:|£30'],
  ['3 for 2 on all shoes', '3 for 2|on|all|shoes'],
  ['منهم ٣٠ في عمان', 'منهم|٣٠|في|عمان'],
  ['£950 a month in Green Lane', '£950|a month|in|Green|Lane'],
  // A label may need both of its lines.
  ['June 2025', 'June|2025'],
  ['12 30', '12|30'],
])('%s is torn only between its parts', (text, parts) => {
  expect(withWholeNumbers(text).split(' ')).toEqual(
    parts.split('|').map((part) => part.replaceAll(' ', '\u00A0')),
  );
});
