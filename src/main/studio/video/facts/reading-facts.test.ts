import { describe, expect, test } from 'vitest';
import { factLine } from './fact-lines.ts';
import { factsFromTable } from './from-table.ts';
import { factsFromText } from './from-text.ts';
import type { Cell } from './table-column.ts';
import { isPeriod, namesTime } from '../../../../shared/times/periods.ts';

const lines = (facts: ReturnType<typeof factsFromText>) =>
  facts.map(({ entity, kind, text, tags = [] }) => [entity, kind, text, ...tags].join('|'));

describe('a text', () => {
  test('gives one fact a clause, under the thing it is about', () => {
    const text = `
      # Cloud report
      - Acme: Its **sales** rose 12% in 2024, while costs fell.
      ## Globex
      1) Their offices moved to three new cities. Too short.
      “Speed is the product.” — the founder
      ## A heading so long that it can name no single company or thing at all
      Overall: the market shrank in 2023.
      ## Key findings
      - Revenue doubled to 4.2bn in 2024.`;
    expect(lines(factsFromText(text, { title: 'Cloud | report' }))).toEqual([
      '-|meta|Cloud / report',
      'Acme|num|Its sales rose 12% in 2024, while costs fell.',
      'Globex|claim|Their offices moved to three new cities.',
      'Globex|claim|Too short.',
      'Globex|quote|Speed is the product.',
      '-|num|Overall: the market shrank in 2023.|summary|common_thread',
      '-|num|Revenue doubled to 4.2bn in 2024.|summary|common_thread',
    ]);
    expect(factsFromText('Revenue doubled to 4.2bn.')[0]?.value).toBe(4.2e9);
  });

  test('keeps short lines, lists in one line, and headings with nothing under them', () => {
    const plans = '# Plans\nBasic:\n$15\n15 GB\n---\nMax:\n$32\n# Both end at any time';
    expect(lines(factsFromText(plans))).toEqual([
      'Basic|num|$15',
      'Basic|num|15 GB',
      'Max|num|$32',
      '-|claim|Both end at any time',
    ]);
    expect(factsFromText('Tips: 1. Keep cool. 2. Read. 3. Rest').map(({ text }) => text)).toEqual([
      'Keep cool.',
      'Read.',
      'Rest',
    ]);
    expect(lines(factsFromText('شاي بالنعناع ........ 25 جنيه\nLentil soup……4.50'))).toEqual([
      '-|num|شاي بالنعناع 25 جنيه',
      '-|num|Lentil soup 4.50',
    ]);
  });

  test('has its long sentences split where they join', () => {
    const clause = 'the company opened its new headquarters beside the old harbour';
    const facts = factsFromText(`Last year ${clause}, and ${clause}; ${clause}.`);
    expect(facts.map(({ text }) => text)).toEqual([`Last year ${clause}`, `and ${clause};`, `${clause}.`]);
  });
});

test.each([
  ['March', true],
  ['Q2 2024', true],
  ['2024-03-01', true],
  ['Week 3', true],
  ['الأحد', true],
  ['٢٠٢٤', true],
  ['North', false],
  ['17', false],
  ['Shop 4', false],
])('whether %j is a time: %j', (label, expected) => {
  expect(isPeriod(label)).toBe(expected);
});

test('a time to be noted has a name or a figure', () => {
  const texts = [
    'Only on Tuesday',
    'At 8',
    'Tomorrow only',
    'لبكرة بس',
    'يوم الاثنين',
    'Our best year',
    'كل يوم',
  ];
  expect(texts.map(namesTime)).toEqual([true, true, true, true, true, false, false]);
});

describe('a table', () => {
  test('gives its cells, totals, extremes and changes', () => {
    const rows = [
      ['Region', 'Sales'],
      ['', null],
      ['North', '$10'],
      ['South', 20],
      ['East', '٣٠'],
    ];
    expect(lines(factsFromTable(rows, { title: 'Sales' }))).toEqual([
      '-|meta|Sales',
      '-|meta|Table: 3 rows of Sales',
      'North|num|Sales: 10|series:Sales',
      'South|num|Sales: 20|series:Sales',
      'East|num|Sales: 30|series:Sales',
      '-|num|Total Sales: 60|computed|series:Sales',
      'East|num|Highest Sales: 30|computed|series:Sales',
      'North|num|Lowest Sales: 10|computed|series:Sales',
      '-|num|Sales change first to last row: +200%|computed|series:Sales|summary',
    ]);
  });

  test('compares its last two periods where they are columns, and keeps what is written below it', () => {
    const rows: Cell[][] = [
      ['Quarter', '2025', '2026'],
      ['Q1', 400, 500],
      ['Q2', 600, 450],
      ['Loaves, in thousands', null],
    ];
    const facts = factsFromTable(rows);
    expect(facts.map(({ text }) => text)).toContain('Loaves, in thousands');
    expect(lines(facts).filter((line) => /change, 2025/i.test(line))).toEqual([
      'Q1|num|Change, 2025 to 2026: +100 (+25%)|computed',
      'Q2|num|Change, 2025 to 2026: -150 (-25%)|computed',
      '-|num|Total change, 2025 to 2026: -50 (-5%)|computed|summary',
    ]);
  });

  test('compares years whose headings say more, and neither adds them up nor sets one against the other', () => {
    const rows: Cell[][] = [
      ['Quarter', '2025 (kWh)', '2026 (kWh)'],
      ['January to March', 1100, 900],
      ['April to June', 900, 700],
    ];
    const texts = factsFromTable(rows).map(({ text }) => text);
    expect(texts.slice(-3)).toEqual([
      'Change, 2025 (kWh) to 2026 (kWh): -200 (-18.18%)',
      'Change, 2025 (kWh) to 2026 (kWh): -200 (-22.22%)',
      'Total change, 2025 (kWh) to 2026 (kWh): -400 (-20%)',
    ]);
    expect(texts.filter((text) => / \+ |Rows with/.test(text))).toEqual([]);
    const arabic = factsFromTable([['الفرع', '٢٠٢٥', '٢٠٢٦'], ...rows.slice(1)]);
    expect(arabic.some(({ text }) => text.includes(' + '))).toBe(false);
  });

  test.each<[string, Cell[][], string[]]>([
    [
      'named beside the rows',
      [
        ['members', 50, 60],
        ['donations in pounds', 1000, 1500],
      ],
      ['Change, 2025 to 2026: +20%', 'Change, 2025 to 2026: +50%'],
    ],
    [
      'written in the cells',
      [
        ['Income', '$50', '$60'],
        ['Margin', '10%', '15%'],
      ],
      ['Change, 2025 to 2026: +20%', 'Change, 2025 to 2026: +50%'],
    ],
    [
      'of what is sold, which is counted all the same',
      [
        ['Milk 1 liter', 50, 60],
        ['Bread', 50, 60],
      ],
      ['Total 2025: 100', 'Highest 2025: 50', 'Lowest 2025: 50'],
    ],
  ])('adds up no rows with different units, %s', (_, rows, texts) => {
    const facts = factsFromTable([['what', '2025', '2026'], ...rows]);
    const computed = facts.filter(({ tags }) => tags?.includes('computed')).map(({ text }) => text);
    expect(computed.slice(0, texts.length)).toEqual(texts);
  });

  test('counts no row of totals again, and takes a comma for what it is', () => {
    const rows = [
      ['Shop', 'Sales'],
      ['North', '1.250,5'],
      ['South', '12,34,567'],
      ['Grand total', '1,235,817.5'],
    ];
    expect(factsFromTable(rows).map(({ text }) => text)).toEqual([
      'Table: 3 rows of Sales',
      'Sales: 1,250.5',
      'Sales: 1,234,567',
      'Sales: 1,235,817.5',
      'Total Sales: 1,235,817.5',
      'Highest Sales: 1,234,567',
      'Lowest Sales: 1,250.5',
      'Sales change first to last row: +98,625.87%',
    ]);
  });

  test('does not add up percentages, and reads no numbers into words', () => {
    const rows: Cell[][] = [
      ['Year', 'Share', 'Note'],
      ['2023', '12%', '(5)'],
      ['2024', '9%', 'est. 7'],
    ];
    const texts = factsFromTable(rows).map(({ text }) => text);
    expect(texts).toEqual([
      'Table: 2 rows of Share',
      'Share: 12%',
      'Share: 9%',
      'Highest Share: 12%',
      'Lowest Share: 9%',
      'Share change first to last row: -25%',
      'Note: (5)',
      'Note: est. 7',
    ]);
    expect(factsFromTable(rows.slice(0, 1))).toEqual([]);
  });

  test('tells what the numbers of a row are about, and how many rows have any', () => {
    const rows: Cell[][] = [
      ['month', 'film', 'people', 'marks out of 10'],
      ['January', 'Onions', 9, 3.2],
      ['February', 'cancelled (snow)', null, null],
      ['March', 'Grey Water', 8, 2.1],
    ];
    const facts = lines(factsFromTable(rows));
    expect(facts.filter((line) => line.includes('|Total'))).toEqual([
      '-|num|Total people: 17|computed|series:people',
    ]);
    expect(facts).toContain('-|num|Rows with people: 2|computed|series:people');
    expect(facts.slice(-3)).toEqual([
      'January|claim|film: Onions',
      'February|claim|film: cancelled (snow)',
      'March|claim|film: Grey Water',
    ]);
  });

  test('adds up along its rows what is measured alike, and what is of one kind', () => {
    const rows: Cell[][] = [
      ['what', 'spring', 'autumn', 'price (£)', 'for'],
      ['hats', 48, 61, 3, 'the ward'],
      ['scarves', 22, 35, 4, 'the shelter'],
      ['blankets', 3, 4, 9, 'the ward'],
      ['socks', 17, 'none', 2, 'The shelter'],
    ];
    const facts = lines(factsFromTable(rows)).map((line) => line.replace(/\|computed.*|\|series.*/, ''));
    expect(facts.filter((line) => line.includes('spring + autumn'))).toEqual([
      'hats|num|spring + autumn: 109',
      'scarves|num|spring + autumn: 57',
      'blankets|num|spring + autumn: 7',
      'socks|num|spring + autumn: 17',
      '-|num|Total spring + autumn: 190',
      'hats|num|Highest spring + autumn: 109',
      'blankets|num|Lowest spring + autumn: 7',
      'the ward|num|Total spring + autumn: 116',
      'the shelter|num|Total spring + autumn: 74',
    ]);
    expect(facts).toEqual(
      expect.arrayContaining([
        'socks|claim|autumn: none',
        '-|num|Different for: 2',
        'the ward|num|Rows with this for: 2',
      ]),
    );
    const withTotals = [
      ['what', 'spring', 'autumn', 'Total'],
      ['hats', 48, 61, 109],
    ];
    expect(factsFromTable(withTotals).some(({ text }) => text.includes(' + '))).toBe(false);
  });

  test.each<[string, Cell[][], string[]]>([
    [
      'a name that holds a unit',
      [
        ['Place', 'Visitors'],
        ['Times Square', 10],
        ['Second Street', 30],
        ['Day pass', 20],
      ],
      ['Total Visitors: 60', 'Highest Visitors: 30', 'Lowest Visitors: 10'],
    ],
    [
      'rows without a name for what they are, below a title',
      [
        ['Our week', null, null],
        ['', 'Visitors', null],
        ['Monday', 10, null],
        ['Tuesday', 30, null],
      ],
      ['Total Visitors: 40', 'Highest Visitors: 30', 'Lowest Visitors: 10'],
    ],
    [
      'columns of different kinds',
      [
        ['Firm', 'Founded', 'Employees'],
        ['Acme', 1998, 250],
      ],
      [],
    ],
    [
      'columns that share a word',
      [
        ['Day', 'Adult tickets', 'Child tickets', 'Number of dogs', 'Number of staff'],
        ['Friday', 20, 30, 2, 4],
      ],
      ['Adult tickets + Child tickets: 50'],
    ],
  ])('adds up %s', (_, rows, texts) => {
    const added = factsFromTable(rows).map(({ text }) => text);
    expect(added.filter((text) => /^(?:Total|Highest|Lowest) | \+ /.test(text))).toEqual(texts);
  });

  test('leaves to the plan whether its rows follow each other in time', () => {
    const rows = [
      ['Term', 'Sales'],
      ['First term', 40],
      ['Second term', 50],
    ];
    expect(factsFromTable(rows).map(factLine).at(-1)).toBe(
      'f7|-|num|Sales change first to last row: +25% (only if the rows follow each other in time)',
    );
  });

  test('tells how often one of two sides was ahead', () => {
    const rows: Cell[][] = [
      ['التاريخ', 'لنا', 'علينا'],
      ['3/10', 3, 1],
      ['10/10', 0, 2],
      ['17/10', 2, 2],
      ['24/10', 4, 0],
      ['7/11', 'تأجلت', null],
    ];
    const texts = factsFromTable(rows).map(({ text }) => text);
    expect(texts.filter((text) => /more|as much/.test(text))).toEqual([
      'Rows with more لنا than علينا: 2',
      'Rows with more علينا than لنا: 1',
      'Rows with as much لنا as علينا: 1',
    ]);
  });

  test('tells only the first rows one by one, and never loses a number to its heading', () => {
    const header = 'The average satisfaction of all of our customers in every region and in every shop';
    const rows = [
      ['Shop', header],
      ...Array.from({ length: 30 }, (_, at): Cell[] => [`s${at}`, 1234567 + at]),
    ];
    const facts = factsFromTable(rows);
    expect(facts.filter(({ tags }) => tags?.length === 1)).toHaveLength(24);
    expect(facts.find(({ text }) => text.startsWith('Highest'))?.entity).toBe('s29');
    for (const { kind, text } of facts)
      if (kind === 'num') expect(text).toMatch(/^(?=.{1,90}$).+: [+\d][\d,.%]*$/);
  });
});
