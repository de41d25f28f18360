import { expect, it } from 'vitest';
import { headerOf, listsIn } from './list-header.ts';
import type { Grid } from './read.ts';

const LOAN: Grid = [
  ['Amount', '€18000'],
  ['Rate', '4.9%'],
];
const LIST: Grid = [
  ['Month', 'Date', 'Left'],
  [1, '2027-02-01', '=B1'],
  [2, '2027-03-01', '=C5'],
];

it.each<[string, Grid, number]>([
  ['the first row', LIST, 0],
  [
    'years',
    [
      ['Item', 2025, 2026],
      ['Rent', 325, 340],
    ],
    0,
  ],
  ['none where values stand alone', LOAN, -1],
  [
    'none where a small number stands beside its name',
    [
      ['Monthly', 250],
      ['Months', 36],
    ],
    -1,
  ],
  ['a row below values of their own', [...LOAN, [], ...LIST], 3],
  ['a row below a title', [['Kitchen loan'], ...LIST], 1],
  ['a row below a name and a gap', [['Employee', 'Marta'], [], ...LIST], 2],
  ['a row of words below a title', [['Party'], [], ['Guest', 'Comes'], ['Ann', 'yes']], 2],
  ['that of the larger list', [...LIST, [], ['Who', 'Owes'], ['Ann', 4]], 0],
])('finds the header: %s', (_, rows, expected) => {
  expect(headerOf(rows)).toBe(expected);
});

it('tells a list from the next one, whose totals have a look of their own', () => {
  const costs = [
    ['Item', 'Cost'],
    ['Hotel', 210],
    ['Total', '=SUM(B2:B2)'],
  ];
  expect(
    listsIn([...costs, [], ['Who', 'Share', 'Paid'], ['Ann', '=B3/2', 150], ['Bo', '=B3/2', 60]]),
  ).toEqual([
    { header: 0, from: 0, to: 4 },
    { header: 4, from: 4, to: 7 },
  ]);
  expect(listsIn([...LOAN, [], ...LIST])).toEqual([{ header: 3, from: 0, to: 6 }]);
});
