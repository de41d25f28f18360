import { expect, it } from 'vitest';
import { lineReader } from './line-reader.ts';

it('joins lines over chunks, and drops one that is longer than any answer', () => {
  const lines: string[] = [];
  const read = lineReader((line) => lines.push(line), 5);
  for (const chunk of ['a', 'b\nc\n', 'far', ' too', ' long', '\nok\n\nno', 'end']) read(chunk);
  expect(lines).toEqual(['ab', 'c', 'ok', '']);
});
