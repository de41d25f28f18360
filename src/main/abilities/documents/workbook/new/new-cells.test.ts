import { expect, it } from 'vitest';
import { newCells } from './new-cells.ts';
import type { Grid } from '../read.ts';

/** The formats of a column, below its heading. */
async function formatsOf(rows: Grid, column: number): Promise<string[]> {
  const [cells = []] = await newCells([{ name: 'A', rows }]);
  return cells.slice(1).map((row) => row[column]?.format ?? '');
}

it('shows the averages of one row alike', async () => {
  const rows = [
    ['Name', 'Art', 'Maths', 'Fee'],
    ['Ann', 76, 80, '€5'],
    ['Ben', 78, 81, '€6'],
    ['Cem', 77, 82.5, '€7'],
    ['Average', '=AVERAGE(B2:B4)', '=AVERAGE(C2:C4)', '=AVERAGE(D2:D4)'],
  ];
  const [cells = []] = await newCells([{ name: 'A', rows }]);
  expect(cells[4]?.map(({ format }) => format)).toEqual(['', '#,##0.00', '#,##0.00', '"€"#,##0']);
});

it.each<[string, Grid, string[]]>([
  [
    'a total, of what it adds',
    [
      ['Trip', ''],
      ['Departure', '2026-10-12'],
      ['Flights', 420],
      ['Hotel', 610],
      ['Total', '=SUM(B3:B4)'],
    ],
    ['m/d/yyyy', '', '', '#,##0'],
  ],
  [
    'hours, of more than a day',
    [
      ['Day', 'Hours'],
      ['Mon', '8:30'],
      ['Tue', '17:45'],
      ['Total', '=SUM(B2:B3)'],
      ['Earned', '=B4*24*14.56'],
    ],
    ['h:mm', 'h:mm', '[h]:mm', '#,##0.0'],
  ],
  [
    'a loan, whose values are things of their own',
    [
      ['Loan', ''],
      ['Amount', 18_000],
      ['Rate', '4.9%'],
      ['Years', 4],
      ['Payment', '=-PMT(B3/12,B4*12,B2)'],
      ['First', '2027-02-01'],
      ['Second', '=EDATE(B6,1)'],
    ],
    ['#,##0', '0.00%', '', '#,##0.00', 'm/d/yyyy', 'm/d/yyyy'],
  ],
  [
    'shares of a whole',
    [
      ['Item', 'Share'],
      [30, '=A2/A4'],
      [10.5, '=A3/SUM(A2:A3)'],
      ['=SUM(A2:A3)', '=SUM(B2:B3)'],
    ],
    ['0.0%', '0.0%', '0.0%'],
  ],
  [
    'years that others are counted from',
    [
      ['For', 'Since'],
      ['=2026-B2', 1984],
    ],
    [''],
  ],
  [
    'a change since before',
    [
      ['2025', 'Change', '2026'],
      [200, '=C2/A2-1', 250],
    ],
    ['0%'],
  ],
  [
    'years, which have no commas',
    [
      ['Name', 'Since'],
      ['Ola', 1984],
      ['Ken', 2003],
    ],
    ['', ''],
  ],
  [
    'years of long ago too',
    [
      ['Who', 'Year'],
      ['Columbus', 1492],
    ],
    [''],
  ],
  [
    'member numbers too',
    [
      ['Name', 'Member no.'],
      ['Ola', 10_203],
      ['Ken', 999],
    ],
    ['', ''],
  ],
  [
    'quantities, which have them',
    [
      ['Town', 'People'],
      ['Wells', 10_203],
      ['Ely', 999],
    ],
    ['#,##0', ''],
  ],
  [
    'amounts with cents, all alike',
    [
      ['Item', 'Price'],
      ['Tea', 4.5],
      ['Rice', 1250],
    ],
    ['#,##0.00', '#,##0.00'],
  ],
  [
    'running times, whose seconds count',
    [
      ['Name', 'Time', 'Behind'],
      ['Mia', '0:19:48', '=B2-B$2'],
      ['Ida', '1:02:18', '=B3-B$2'],
    ],
    ['h:mm:ss', 'h:mm:ss'],
  ],
  [
    'a sum of days above amounts',
    [
      ['', 'Ann', 'All'],
      ['Days', 31, '=SUM(B2:B2)'],
      ['Gas', '£96.40', '£96.40'],
      ['Water', '£20.00', '£20.00'],
    ],
    ['', '"£"#,##0.00', '"£"#,##0.00'],
  ],
  [
    'dinars, beside other currencies',
    [
      ['Item', 'Paid'],
      ['Flight', 'JOD 62.500'],
      ['Hotel', 'TRY 48000'],
    ],
    ['"JOD "#,##0.000', '"TRY "#,##0'],
  ],
  [
    'thousandths',
    [
      ['البند', 'المبلغ'],
      ['ا', 325],
      ['ب', 17.385],
    ],
    ['#,##0.000', '#,##0.000'],
  ],
  [
    'amounts that were converted, without the sign of the old currency',
    [['Amount', 'Converted'], ['£650', '=A2*A$4'], ['£50', '=A3*A$4'], [1.165]],
    ['#,##0.00', '#,##0.00', ''],
  ],
  [
    'an amount without the sign of another currency than its column names',
    [
      ['Amount', 'In EUR'],
      ['£650', '=A2*1.165'],
    ],
    ['#,##0.00'],
  ],
  [
    'each amount of a mixed column in its own currency',
    [
      ['1 franc in euros', '€1.07'],
      [],
      ['Item', 'Price', 'Each'],
      ['Train', '€64.00', '=B4*6'],
      ['Camp', 'CHF 48.00', '=B5*B6'],
      ['Nights', 4],
      ['In all', '=SUM(B4:B4)', '=B5*$B$1'],
    ],
    ['', '', '"€"#,##0.00', '"CHF "#,##0.00', '', '"€"#,##0.00'],
  ],
  [
    'amounts in another currency than their row names, without a sign',
    [
      ['Item', 'GBP'],
      ['Hall', '£650'],
      ['Coach', '£420'],
      ['Rate', 1.16],
      ['In EUR', '=SUM(B2:B3)*B4'],
    ],
    ['"£"#,##0', '"£"#,##0', '#,##0.00', '#,##0.00'],
  ],
  [
    'a sum of pounds among francs with its sign, and how many people there are as a number',
    [
      ['Item', 'Amount', 'Each'],
      ['Hall', '£650.50'],
      ['Coach', '£420'],
      ['Hostel', 'CHF 1890'],
      ['In pounds', '=SUM(B2:B3)'],
      ['People', 18],
      ['Each', '', '=B5/B6'],
    ],
    ['"£"#,##0.00', '"£"#,##0.00', '"CHF "#,##0', '"£"#,##0.00', '', ''],
  ],
  [
    'sums and averages of one currency with its sign, beside converted ones and one of several',
    [
      ['Item', 'Amount'],
      ['Hall', '£650'],
      ['Coach', '£420'],
      ['Hostel', 'CHF 1890'],
      ['Pounds', '=SUM(B2:B3)'],
      ['Each', '=AVERAGE(B2:B3)'],
      ['Francs', '=SUBTOTAL(9,B4:B4)'],
      ['Converted', '=SUM(B2:B3)*A9'],
      [1.16, '=B8/2'],
      ['All', '=SUM(B2:B4)'],
    ],
    [
      '"£"#,##0',
      '"£"#,##0',
      '"CHF "#,##0',
      '"£"#,##0',
      '"£"#,##0',
      '"CHF "#,##0',
      '#,##0.00',
      '#,##0.00',
      '#,##0',
    ],
  ],
  [
    'a part of a total, and what stands under a "%", as a share',
    [
      ['Yes', 'Share', 'No', 'All'],
      [34, '=A2/D2', 16, '=A2+C2'],
      [],
      ['Planned', 'Done %', 'Done'],
      [40, '=C5/A5', 30],
    ],
    ['0%', '', '', '0%'],
  ],
  [
    'no sign for a sum over several currencies, most of which are in one',
    [
      ['Item', 'Amount'],
      ['Hall', '£650'],
      ['Coach', '£420'],
      ['Hostel', 'CHF 1890'],
      ['All', '=SUM(B2:B4)'],
    ],
    ['"£"#,##0', '"£"#,##0', '"CHF "#,##0', '#,##0'],
  ],
])('shows %s', async (_, rows, expected) => {
  expect(await formatsOf(rows, 1)).toEqual(expected);
});

it('keeps texts where their column names things, unless a formula counts with them', async () => {
  const rows = [
    ['Version', 'Room', 'Price', 'Item'],
    ['3.10', '101', '3.10', '12'],
    ['', '', '', '=D2*2'],
  ];
  const [cells = []] = await newCells([{ name: 'A', rows }]);
  expect(cells[1]?.map(({ value }) => value)).toEqual(['3.10', '101', 3.1, 12]);
});

it.each<[string, Grid, number, string[]]>([
  [
    'like results with the same decimals, which their sum has too',
    [
      ['Quarters', 'Hours'],
      [42, '=A2/4'],
      [35, '=A3/4'],
      [25, '=A4/4'],
      ['', '=SUM(B2:B4)'],
    ],
    1,
    Array<string>(4).fill('#,##0.00'),
  ],
  [
    'small interest as money, though it is a weighted part too',
    [
      ['Loan', 'Interest'],
      [12_000, '=A2/12*5%'],
    ],
    1,
    [''],
  ],
  [
    'kilometres as they are, beside the amount that they come to',
    [
      ['Trip', 'Km'],
      ['Halle', 84],
      ['Sum', '=SUM(B2:B2)'],
      ['Each', '€0.30'],
      ['Amount', '=B3*B4'],
    ],
    1,
    ['', '', '"€"#,##0.00', '#,##0.00'],
  ],
  [
    'cents everywhere or nowhere',
    [
      ['Paid', 'Owes', 'Left'],
      ['SAR 500', '=A2/2', '=A2-B2-10.5'],
    ],
    1,
    ['"SAR "#,##0.00'],
  ],
  [
    'what is empty as yet like the rows above it',
    [
      ['Km', 'Time', 'Pace'],
      [5, '0:31:15', '=IF(A2="","",B2/A2)'],
      ['', '', '=IF(A3="","",B3/A3)'],
    ],
    2,
    ['h:mm:ss', 'h:mm:ss'],
  ],
  [
    'three decimals where the currency can have them',
    [
      ['الصنف', 'السعر', 'المجموع'],
      ['ا', '1.250 ريال عماني', '=B2*2'],
      ['ب', '3.800 ريال عماني', '=B3*2'],
    ],
    2,
    ['#,##0.000 "ريال عماني"', '#,##0.000 "ريال عماني"'],
  ],
  [
    'amounts in several currencies, by the rates beside them',
    [
      ['Amount', 'Rate', 'In euros'],
      ['CHF 540.00', '€1.06', '=A2*B2'],
      ['£64.00', '€1.15', '=B3*A3'],
      ['€250.00', 1, '=A4*B4'],
      [null, null, '=SUM(C2:C4)'],
    ],
    2,
    ['#,##0.00', '#,##0.00', '#,##0.00', '#,##0.00'],
  ],
])('shows %s', async (_, rows, column, expected) => {
  expect(await formatsOf(rows, column)).toEqual(expected);
});

it('gives cells the format that was asked for, and what is made of them', async () => {
  const rows = [
    ['Item', 'Price', 'Weight', 'Share'],
    ['Tea', 4, 12, '=B2/B4'],
    ['Rice', 2.5, '=C2*2', '=B3/B4'],
    ['Sum', '=SUM(B2:B3)', '=SUM(C2:C3)'],
    ['Paid', '=B4'],
    ['Rate', 2, null, '3.10'],
  ];
  const formats = { 'B5:B7': '0 "pieces"', B: '#,##0.000 €', C2: '0.0 "kg"', d: '0%', D6: '@' };
  const [cells = []] = await newCells([{ name: 'A', rows, formats }]);
  expect(cells.map((row) => row.slice(1).map(({ format }) => format))).toEqual([
    ['', '', ''],
    ['#,##0.000 "€"', '0.0 "kg"', '0%'],
    ['#,##0.000 "€"', '0.0 "kg"', '0%'],
    ['#,##0.000 "€"', '0.0 "kg"', '0%'],
    ['0 "pieces"', '', '0%'],
    ['0 "pieces"', '', '@'],
    ['0 "pieces"'],
  ]);
  expect(cells[5]?.[3]?.value).toBe('3.10');
});
