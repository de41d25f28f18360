import { expect, it } from 'vitest';
import { withoutRunningLines } from './running-lines.ts';

const at = (str: string, y: number, h = 10) => ({ str, x: 0, y, w: 20, h });

it('leaves out what pages bear at their edges, but neither headings, nor how the first one begins, nor what only two have in common', () => {
  const book = ['I walked on', 'until the rain', 'Had ended', 'at 7.'].map((text, page) => [
    at(page % 2 ? 'The Long Road' : `${page + 12} | Rain`, 600),
    at(text, 580),
    at('It went on.', 300),
    at(`- ${page + 12} -`, 20),
  ]);
  const left = withoutRunningLines(book).map((page) => page.map(({ str }) => str));
  expect(left).toEqual([
    ['12 | Rain', 'I walked on', 'It went on.'],
    ['The Long Road', 'until the rain', 'It went on.'],
    ['14 | Rain', 'Had ended', 'It went on.'],
    ['The Long Road', 'at 7.', 'It went on.'],
  ]);

  const ledger = ['Rent 900', 'Gas 40', 'Tea 3'].map((row) => [at('Item Amount', 600), at(row, 580)]);
  expect(withoutRunningLines(ledger).map((page) => page.length)).toEqual([2, 1, 1]);

  const days = [1, 2, 3].map((day) => [
    at(`Day ${day}`, 600, 20),
    at('We eat.', 500),
    at(`See ${day * day}.`, 480),
  ]);
  expect(withoutRunningLines(days)).toEqual(days);
});
