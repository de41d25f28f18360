import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { type Result, withResults } from './tables.ts';

const DOCUMENT = readFileSync(new URL('../../docs/benchmarks.md', import.meta.url), 'utf8');

function result(benchmark: string, conditions: string, ...values: number[]): Result {
  const figures = values.map((value) => ({ name: `a|${value}`, value, unit: 'ms', goal: 10 }));
  return { benchmark, conditions, figures };
}

test('a rerun replaces only its own section, and the summary counts the kept ones too', () => {
  const first = [result('a', 'Monday', 50), result('a-b', 'Monday', 10, 11), result('gone', 'Monday', 1)];
  const before = withResults(DOCUMENT, first, ['a', 'a-b', 'gone']);
  const after = withResults(before, [result('a', 'Tuesday', 5)], ['a', 'a-b']);

  expect(after.match(/^### .*\n\n.*/gm)).toEqual(['### a\n\nTuesday', '### a-b\n\nMonday']);
  expect(after).toContain(
    'Goals met: 2. Missed: 1. Failed to run: 0.\n\n- [a-b](#a-b), **missed**: a\\|11\n',
  );
  expect(withResults(after, [], [])).toBe(withResults(DOCUMENT, [], []));
});

test('a benchmark that broke, or gave no number, is shown as failed in place of its old figures', () => {
  const before = withResults(DOCUMENT, [result('a', '', 1), result('b', '', 1)], ['a', 'b']);
  const after = withResults(before, [{ benchmark: 'a', conditions: '' }, result('b', '', NaN)], ['a', 'b']);

  expect(after).toContain('Goals met: 0. Missed: 0. Failed to run: 2.');
});
