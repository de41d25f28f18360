import { expect, test } from 'vitest';
import { formulaLines } from './formula-list.ts';

test('a formula that was filled down is told once', () => {
  const formulas = [['=B2*$C$1'], ['=B3*$C$1'], [null], ['=SUM(A2:A3)'], ['=LOG10(A6)']];
  expect(formulaLines(formulas, { column: 1, row: 2 })).toEqual([
    'A2:A3: =B2*$C$1 and so on down',
    'A5: =SUM(A2:A3)',
    'A6: =LOG10(A6)',
  ]);
});
