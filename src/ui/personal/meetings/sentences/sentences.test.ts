// Holds the rows to what the main process says, which no look-up in the pages' source can find.
import { globSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { fillPlaceholders } from '../../../../shared/language/whole-sentences.ts';
import ROWS from './sentences.ar.ts';
import { takeApart } from './use-sentence.ts';

it('has rows only for what is said', () => {
  const source = globSync('src/main/personal/meetings/**/*.ts', { exclude: ['**/*.test.ts'] })
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  // Of a sentence with something put in, the opening stands for the whole.
  const isSaid = (text: string) => {
    const [opening = ''] = text.split(/\{|\b(?:1|One)\b/);
    return source.includes(opening === text ? text : opening.slice(0, 10));
  };
  const unsaid = Object.keys(ROWS).filter((text) => !isSaid(text));
  expect(unsaid).toEqual([]);
});

it('takes sentences apart, and puts them together again', () => {
  const reply = 'Assigned 1, 2 could not be. Send the deck: Linear said: no';
  expect(takeApart(reply)).toEqual([
    'Assigned {done}, {failed} could not be. {reason}',
    { done: '1', failed: '2', reason: 'Send the deck: Linear said: no' },
  ]);
  for (const sentence of [reply, 'Pick who Dana {name} Lee is in Linear', 'Is "QBR" the review?'])
    expect(fillPlaceholders(...takeApart(sentence))).toBe(sentence);
});
