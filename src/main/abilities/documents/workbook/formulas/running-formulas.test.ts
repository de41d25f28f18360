import { expect, it } from 'vitest';
import type { CellValue } from '../cells.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook, type SheetShape } from '../edit.ts';
import { readWorkbook } from '../read.ts';

/** Its closing balance is 130. */
const CASH = [
  ['No.', 'In', 'Out', 'Balance', 'Tax'],
  [1, 'Brought forward', null, 100, null],
  ['=A2+1', 50, null, '=D2+B3-C3', '=B3*0.2'],
  ['=A3+1', null, 30, '=D3+B4-C4', '=B4*0.2'],
  ['=A4+1', 10, null, '=D4+B5-C5', '=B5*0.2'],
  ['Closing', '=SUM(B3:B5)', '=SUM(C3:C5)', '=D5', null],
];

/** The formulas and results of a column, from the second row on. */
async function changed(column: string, shape: SheetShape, cells: Record<string, CellValue> = {}) {
  const book = await createWorkbook([{ name: 'Cash', rows: CASH }]);
  const edits = Object.entries(cells).map(([ref, value]) => ({ ref, value }));
  const { bytes, applied, cautions } = await editWorkbook(book, undefined, edits, shape);
  const held = readWorkbook(bytes).cells.filter(({ ref }) => ref.startsWith(column) && ref !== `${column}1`);
  const texts = held.map(({ formula, value }) => (formula ? `${formula} ${value}` : String(value)));
  return { texts, cautions, refs: applied.map(({ ref }) => ref) };
}

const added = (first: number, count = 1) => ({ lines: [{ axis: 'row', first, count }] }) as const;
const removed = (first: number, count = 1) =>
  ({ lines: [{ axis: 'row', first, count, isRemoval: true }] }) as const;

it.each([
  [
    'in the middle',
    4,
    { B4: 7 },
    ['100', 'D2+B3-C3 150', 'D3+B4-C4 157', 'D4+B5-C5 127', 'D5+B6-C6 137', 'D6 137'],
  ],
  [
    'with a link of its own',
    4,
    { B4: 7, D4: '=D3+B4' },
    ['100', 'D2+B3-C3 150', 'D3+B4 157', 'D4+B5-C5 127', 'D5+B6-C6 137', 'D6 137'],
  ],
  [
    'behind the first number',
    3,
    { B3: 7 },
    ['100', 'D2+B3-C3 107', 'D3+B4-C4 157', 'D4+B5-C5 127', 'D5+B6-C6 137', 'D6 137'],
  ],
  [
    'before the closing balance',
    6,
    { B6: 7 },
    ['100', 'D2+B3-C3 150', 'D3+B4-C4 120', 'D4+B5-C5 130', 'D5+B6-C6 137', 'D6 137'],
  ],
  [
    'that says something else there',
    4,
    { D4: 'December' },
    ['100', 'D2+B3-C3 150', 'December', 'D3+B5-C5 120', 'D5+B6-C6 130', 'D6 130'],
  ],
])('a running balance goes through a new row %s', async (_, first, cells, expected) => {
  expect((await changed('D', added(first), cells)).texts).toEqual(expected);
});

it('goes through several new rows, says so, and leaves formulas alone that have nothing to count', async () => {
  const { texts, refs } = await changed('D', added(4, 2), { B4: 7, B5: 1 });
  expect(texts.slice(2, 5)).toEqual(['D3+B4-C4 157', 'D4+B5-C5 158', 'D5+B6-C6 128']);
  expect(refs).toEqual(['B4', 'B5', 'A4', 'D4', 'E4', 'A5', 'D5', 'E5', 'A6', 'D6']);
  expect((await changed('A', added(4))).texts).toEqual([
    '1',
    'A2+1 2',
    'A3+1 3',
    'A4+1 4',
    'A5+1 5',
    'Closing',
  ]);
  expect((await changed('E', added(4))).texts).toEqual(['B3*0.2 10', 'B5*0.2 0', 'B6*0.2 2']);
});

it.each([
  ['in the middle', removed(4), ['100', 'D2+B3-C3 150', 'D3+B4-C4 160', 'D4 160']],
  ['behind the first number', removed(3, 2), ['100', 'D2+B3-C3 110', 'D3 110']],
  ['before the closing balance', removed(5), ['100', 'D2+B3-C3 150', 'D3+B4-C4 120', 'D4 120']],
])('closes up where rows are taken out %s', async (_, shape, expected) => {
  expect(await changed('D', shape)).toMatchObject({ texts: expected, cautions: [] });
});

it('names the link that has lost the number which it began with', async () => {
  expect((await changed('D', removed(2))).cautions.join()).toContain('D2 is #REF!');
});

it('keeps its place when other rows go in the same call', async () => {
  const lines = [...added(4).lines, ...removed(3).lines];
  expect((await changed('D', { lines }, { B3: 7 })).texts).toEqual([
    '100',
    'D2+B3-C3 107',
    'D3+B4-C4 77',
    'D4+B5-C5 87',
    'D5 87',
  ]);
});

it('takes a tax below its price for no chain', async () => {
  const rows = [
    ['Price', 100],
    ['Tax', '=B1*0.2'],
    ['Total', '=B1+B2'],
  ];
  const book = await createWorkbook([{ name: 'Bill', rows }]);
  for (const first of [2, 3]) {
    const { bytes } = await editWorkbook(book, undefined, [{ ref: `B${first}`, value: 5 }], added(first));
    expect(
      readWorkbook(bytes)
        .cells.filter(({ formula }) => formula)
        .map(({ value }) => value),
    ).toEqual([20, 120]);
  }
});

const LOAN = [
  ['Open', 'Interest', 'Paid', 'Left', 'Rate', 0.1],
  [1000, '=A2*$F$1', 200, '=A2+B2-C2'],
  ['=D2', '=A3*$F$1', 200, '=A3+B3-C3'],
  ['=D3', '=A4*$F$1', 200, '=A4+B4-C4'],
  ['Left', null, '=SUM(C2:C4)', '=D4'],
];
const READINGS = [
  ['Meter', 'Used', 'So far', 'Share'],
  [100],
  [110, '=A3-A2', '=SUM(B$3:B3)', '=B3/SUM(B$3:B$5)'],
  [130, '=A4-A3', '=SUM(B$3:B4)', '=B4/SUM(B$3:B$5)'],
  [140, '=A5-A4', '=SUM(B$3:B5)', '=B5/SUM(B$3:B$5)'],
];
const NEWEST_FIRST = [
  ['In', 'Balance'],
  [5, '=B3+A2'],
  [6, '=B4+A3'],
  [7, '=B5+A4'],
  [8, '=A5'],
];

it.each([
  [
    'a loan that counts from what was left',
    LOAN,
    added(4),
    { C4: 500 },
    ['=D3 790', '=A4*$F$1 79', 500, '=A4+B4-C4 369', '=D4 369', '=A5*$F$1 36.9', 200, '=A5+B5-C5 205.9'],
  ],
  [
    'its last row',
    LOAN,
    added(5),
    { C5: 100 },
    ['=D4 669', '=A5*$F$1 66.9', 100, '=A5+B5-C5 635.9', 'Left', '=SUM(C2:C5) 700', '=D5 635.9'],
  ],
  ['a row less of it', LOAN, removed(3), {}, ['=D2 900', '=A3*$F$1 90', 200, '=A3+B3-C3 790']],
  [
    'what was used between two readings, and in all',
    READINGS,
    added(5),
    { A5: 136 },
    [136, '=A5-A4 6', '=SUM(B$3:B5) 36', '=B5/SUM(B$3:B$6) 0.15', 140, '=A6-A5 4', '=SUM(B$3:B6) 40'],
  ],
  ['a reading that is not there yet', READINGS, added(5), {}, [140, '=A6-A4 10', '=SUM(B$3:B6) 40']],
  ['a list that begins with the newest', NEWEST_FIRST, added(3), { A3: 1 }, [1, '=B4+A3 22', 6, '=B5+A4 21']],
  [
    'new first rows',
    [
      ['In', 'Balance'],
      [5, '=A2'],
      [6, '=B2+A3'],
      [7, '=B3+A4'],
      [8, '=B4+A5'],
    ],
    added(2, 2),
    { A2: 1, A3: 2 },
    [1, '=A2 1', 2, '=B2+A3 3', 5, '=B3+A4 8', 6, '=B4+A5 14', 7, '=B5+A6 21'],
  ],
  [
    'no row that adds up those above',
    CASH,
    added(6),
    { A6: 'Sum', B6: '=SUM(B3:B5)' },
    ['Sum', '=SUM(B3:B5) 60', 'Closing'],
  ],
])('counts on through %s', async (_, rows, shape, cells, expected) => {
  const book = await createWorkbook([{ name: 'List', rows }]);
  const edits = Object.entries(cells).map(([ref, value]) => ({ ref, value }));
  const { bytes } = await editWorkbook(book, undefined, edits, shape);
  const held = readWorkbook(bytes)
    .cells.filter(({ ref, value }) => Number(ref.slice(1)) >= shape.lines[0].first && value !== null)
    .map(({ formula, value }) => (formula ? `=${formula} ${Number(Number(value).toFixed(4))}` : value));
  expect(held.slice(0, expected.length)).toEqual(expected);
});

it.each([
  ['its first entry', { A3: 'Gift', B3: 7 }, 'SUM(B3:B5) 157'],
  ['a heading', { A3: 'Every month' }, 'SUM(B4:B5) 150'],
  ['a total', { A3: 'In all', B3: '=SUM(B4:B5)' }, 'SUM(B4:B5) 150'],
])('counts what is put right below a heading: %s', async (_, cells, expected) => {
  const rows = [['Budget', 2027], ['Income'], ['Pay', 100], ['Rent', 50], ['Sum', '=SUM(B3:B4)']];
  const book = await createWorkbook([{ name: 'List', rows }]);
  const edits = Object.entries(cells).map(([ref, value]) => ({ ref, value }));
  const { cells: held } = readWorkbook((await editWorkbook(book, undefined, edits, added(3))).bytes);
  const sum = held.find(({ ref }) => ref === 'B6');
  expect(`${sum?.formula} ${sum?.value}`).toBe(expected);
});

it('goes on below a list, with entries and not with remarks', async () => {
  const rows = [
    ['In', 'Balance', 'Tax'],
    [5, '=A2', '=A2*0.2'],
    [6, '=B2+A3', '=A3*0.2'],
    [7, '=B3+A4', '=A4*0.2'],
  ];
  const book = await createWorkbook([{ name: 'List', rows }]);
  const below = async (value: CellValue) =>
    (await editWorkbook(book, undefined, [{ ref: 'A5', value }])).applied.map(
      ({ ref, to }) => `${ref} ${to}`,
    );
  expect(await below(8)).toEqual(['A5 8', 'B5 =B4+A5', 'C5 =A5*0.2']);
  expect(await below('Checked by Tom')).toEqual(['A5 Checked by Tom']);
  expect(await below('=SUM(A2:A4)')).toEqual(['A5 =SUM(A2:A4)']);
});

it.each([
  ['below the list', 'B4', {}],
  ['put into it', 'B4', { lines: [{ axis: 'row', first: 4, count: 1 }] } as const],
])('counts the shifts of a new person %s, and who is not away', async (_, ref, shape) => {
  const rows = [
    ['Name', 'Mon', 'Tue', 'Days', 'Here'],
    ['Ann', 'E', 'L', '=COUNTA(B2:C2)', '=COUNTIF(B2:B3,"<>away")'],
    ['Ben', 'away', 'E', '=COUNTA(B3:C3)'],
  ];
  const book = await createWorkbook([{ name: 'A', rows }]);
  const edits = [
    { ref: 'A4', value: 'Cem' },
    { ref, value: 'L' },
  ];
  const { bytes, cautions } = await editWorkbook(book, undefined, edits, shape);
  const values = readWorkbook(bytes).sheet.rows;
  expect([values[3]?.[3], values[1]?.[4], cautions]).toEqual([1, 2, []]);
});
