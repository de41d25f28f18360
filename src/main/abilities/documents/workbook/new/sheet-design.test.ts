import { expect, it } from 'vitest';
import { headerOf, listsIn } from '../list-header.ts';
import { newCells } from './new-cells.ts';
import type { Grid } from '../read.ts';
import { designOf } from './sheet-design.ts';

async function designed(rows: Grid) {
  const [cells = []] = await newCells([{ name: 'A', rows }]);
  const design = designOf(cells, listsIn(rows), headerOf(rows), false);
  const lookAt = (row: number, column: number) => design.lookOf(cells[row]?.[column], row, column);
  return { ...design, lookAt, kinds: rows.map((_, row) => lookAt(row, 0).kind) };
}

it('stands headers and remarks over their numbers, and tells what sums a list up', async () => {
  const { listRows, kinds, lookAt } = await designed([
    ['Pos.', 'Work', 'Hours', 'Passed'],
    [1, 'Plan', 6.5, 'yes'],
    [2, 'Build', 'ill', 'no'],
    [3, 'Paint', 2, 'yes'],
    ['Net', '', '=SUM(C2:C4)', ''],
    ['Tax', '', '=C5*19%', ''],
    ['Gross', '', '=C5+C6', ''],
    [],
    ['Who', 'What', 'Owes', ''],
    ['Ann', 'Tea', 4, ''],
  ]);
  expect(listRows).toBe(4);
  expect(kinds.slice(4)).toEqual(['first total', 'plain', 'first total', 'plain', 'header', 'plain']);
  expect([0, 1, 2].map((row) => lookAt(row, 2).side)).toEqual(['right', 'right', 'right']);
  expect([0, 1].map((column) => lookAt(1, column).side)).toEqual(['left', '']);
  expect(lookAt(1, 3)).toMatchObject({ side: 'left', isIndented: true });
});

it('shows what is left of two totals as they are shown', async () => {
  const { kinds } = await designed([
    ['Budget', 'Jan', 'Feb'],
    ['Pay', 4200, 4200],
    ['Gifts', 100, 0],
    ['Income', '=SUM(B2:B3)', '=SUM(C2:C3)'],
    ['Rent', 1850, 1850],
    ['Food', 900, 900],
    ['Spent', '=SUM(B5:B6)', '=SUM(C5:C6)'],
    ['Left over', '=B4-B7', '=C4-C7'],
    ['A tenth', '=B8/10', '=C8/10'],
  ]);
  expect(kinds.slice(6)).toEqual(['first total', 'total', 'plain']);
});

it('takes lists below the first one, and names above it, for what they are', async () => {
  const { kinds, lookAt } = await designed([
    ['', 'Ann', 'Ben'],
    ['Days', 31, 20],
    [],
    ['Room', 'Thing', 'Cost'],
    ['Study', 'Desk', 90],
    ['Hall', 'Lamp', 30],
    ['Study', 'Chair', 45],
    ['Total', '', '=SUM(C5:C7)'],
    [],
    ['Per room', 'Rooms', 'Cost'],
    ['Study', 'one', '=SUMIF(A5:A7,A11,C5:C7)'],
    ['Hall', 'one', '=SUMIF(A5:A7,A12,C5:C7)'],
    ['Both', '', '=SUM(C11:C12)'],
  ]);
  expect(kinds.filter((kind) => kind !== 'plain')).toEqual([
    'header',
    'header',
    'first total',
    'header',
    'first total',
  ]);
  expect([1, 2].map((column) => [lookAt(0, column).side, lookAt(9, column).side])).toEqual([
    ['right', ''],
    ['right', 'right'],
  ]);
});

it('gives room to sign where a column is empty', async () => {
  const { widths, lookAt } = await designed([
    ['Name', 'Signature'],
    ['Ann', null],
    ['Ben', null],
  ]);
  expect(widths[1]).toBeGreaterThan(20);
  expect([0, 1].map((column) => lookAt(2, column).isBoxed)).toEqual([true, true]);
});

it('sets off the title above a list, and no values of their own', async () => {
  const { kinds, lookAt } = await designed([
    ['Timesheet'],
    [],
    ['Name', 'Aisha'],
    ['Rate', '£13.20'],
    [],
    ['Day', 'Hours', 'Pay'],
    ['Monday', 8, '=B7*$B$4'],
    ['Tuesday', 7.5, '=B8*$B$4'],
  ]);
  expect(kinds).toEqual(['heading', 'plain', 'plain', 'plain', 'plain', 'header', 'plain', 'plain']);
  expect([2, 3].map((row) => lookAt(row, 1).side)).toEqual(['', 'right']);
});
