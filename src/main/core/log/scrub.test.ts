import { expect, test } from 'vitest';
import { scrubLogLine } from './scrub.ts';

test.for([
  ['[x] "eleven char" then "twelve chars"', '[x] "eleven char" then "…(12 chars)"'],
  ['[x] “twelve chars” «كلام طويل بالعربي»', '[x] “…(12 chars)” «…(17 chars)»'],
  ['[agent] one\ntwo\nthree', '[agent] one (+2 lines)'],
  ['[agent] the user interjected: pay the rent now!', '[agent] the user interjected: …(17 chars)'],
  ['[jobs] job-1: book a table', '[jobs] job-1: …(12 chars)'],
  ['[learn] a lesson: book a table', '[learn] a lesson: …(12 chars)'],
  [
    '[asr] {"error": {"message":"Rate \\"limit\\" reached","input":"what the user said"}}',
    '[asr] {"error": {"message":"Rate \\"limit\\" reached","input":"…(18 chars)"}}',
  ],
  ['[agent] approved without asking: Send it to Bob', '[agent] approved without asking: …(14 chars)'],
  [
    '[agent] "done" sent back — nothing shows that: Bob got it',
    '[agent] "done" sent back — nothing shows that: …(10 chars)',
  ],
  ['[asr] {"message":"what the user said"}', '[asr] {"message":"…(18 chars)"}'],
  ['[asr] "whisper it to me softly"', '[asr] "…(23 chars)"'],
])('masks %j', ([message, scrubbed]) => {
  expect(scrubLogLine(message)).toBe(scrubbed);
});

test.for([
  '[update] one\nthe user interjected: two',
  '[asr] using "whisper-large-v3-turbo" now',
  '[store] a repair: fixHotkey "q" -> "(unassigned)" — why',
])('keeps %j', (message) => {
  expect(scrubLogLine(message)).toBe(message);
});

test('cuts long lines, but never an error', () => {
  const long = 'x'.repeat(700);
  expect(scrubLogLine(long, 'WARN ')).toBe(`${long.slice(0, 600)}…(+100 chars)`);
  expect(scrubLogLine(long, 'ERROR')).toBe(long);
});
