import { expect, it } from 'vitest';
import { pagesUnreadable, textQuality } from '../text-quality.ts';
import { withGroupsApart } from './drawn-numbers.ts';
import { layoutPage } from './layout.ts';
import { mayBeTurned, withLigatures } from './ligatures.ts';
import { plainLetters } from './pdfjs.ts';

const at = (str: string, x: number, y: number, h = 10) => ({ str, x, y, w: 20, h });
const lines = (...texts: string[]) => texts.map((text, index) => at(text, 0, 500 - index * 12));

it.each([
  ['joins runs by their gaps', [at('a', 0, 0), at('b', 21.5, 4), at('c', 46, 0), at('d', 79, 0)], 'ab c  d'],
  [
    'mends broken words, not ranges',
    lines('infor-', 'mation of 2019-', '2020 and é\u2010', 'té'),
    'information of 2019- 2020 and été',
  ],
  [
    'marks headings and items',
    [at('Big', 0, 600, 18), ...lines('• one', '2) two', '2.5 is', 'text')],
    '# Big\n\n- one\n\n2) two\n\n2.5 is text',
  ],
  [
    'keeps the number of a note off the one before it, and small letters on their line',
    [at('in 1911', 0, 0), at('12', 20, 4, 7), at('H', 50, 0), at('2', 70, -3, 7), at('O', 90, 0)],
    'in 1911¹² H2O',
  ],
  [
    'begins a new line with what stands below a text on the line, however large its letters are said to be',
    [at('12:50', 50, 105), at('13:50', 100, 105), at('12:55', 50, 101), at('13:55', 100, 101)],
    '| 12:50 | 13:50 |\n| --- | --- |\n| 12:55 | 13:55 |',
  ],
  [
    'parts small letters from large ones beside them',
    [{ ...at('Form', 0, 0, 6), w: 15 }, at('1040', 17, 0, 22)],
    'Form 1040',
  ],
  [
    'raises no small text beside a large one',
    [at('Hartley', 0, 0, 14), at('14 Mill Lane', 24, 3), at('12', 200, 3)],
    'Hartley 14 Mill Lane  12',
  ],
  [
    'goes on with an item where its lines are indented',
    [
      at('1. Rent, infor-', 0, 36),
      at('mation and', 15, 24),
      at('pets', 15, 12),
      at('Yours', 0, 0),
      at('2. End', 0, -12),
      { ...at('All was paid', 15, -24), w: 200 },
    ],
    '1. Rent, information and pets\n\nYours\n\n2. End\n\nAll was paid',
  ],
  [
    'takes no list for a table',
    [
      at('·', 0, 48),
      at('Milk', 40, 48),
      at('\uF0B7', 0, 36),
      at('Tea', 40, 36),
      at('4.1', 0, 24),
      at('Rent', 40, 24),
      at('(b)', 0, 12),
      at('Pets', 40, 12),
    ],
    '· Milk\n\n- Tea\n\n4.1 Rent\n\n(b) Pets',
  ],
  [
    'finds a table',
    [at('a', 0, 50), at('b|', 100, 50), at('c', 2, 38), at('d', 103, 38), at('after', 0, 0)],
    '| a | b\\| |\n| --- | --- |\n| c | d |\n\nafter',
  ],
  [
    'reads Arabic from the right',
    [
      at('.2/1/2026', 0, 12),
      at('غادرنا يوم', 25, 12),
      at('اليوم', 0, 0),
      at('New', 25, 0),
      at('York', 50, 0),
      at('سافرنا إلى', 75, 0),
    ],
    'غادرنا يوم 2/1/2026. سافرنا إلى New York اليوم',
  ],
  [
    'with its numbers, also by themselves, and those behind a name',
    [
      at('1', 100, 24),
      at('.', 80, 24),
      at('مواعيد العمل كل يوم', 0, 24),
      at('9:00', 75, 12),
      at('–', 50, 12),
      at('17:0', 5, 12),
      at('0', 25, 12),
      at('على ال', 75, 0),
      at('ـ', 55, 0),
      at('Windows', 0, 0),
      at('11', 25, 0),
    ],
    '1. مواعيد العمل كل يوم 9:00 – 17:00 على الـ Windows 11',
  ],
  [
    'and puts the full stops of Arabic behind their words',
    [
      { ...at('نعمل كل يوم من نعمل ليلا بعد ذلك نرتاح', 0, 0), w: 380 },
      { ...at('.', 268, 0), w: 3 },
      { ...at('.', 148, 0), w: 3 },
    ],
    'نعمل كل يوم. من نعمل ليلا. بعد ذلك نرتاح',
  ],
  [
    'and an Arabic table from its first column on, with its brackets',
    [
      at(')بالجنيه(', 0, 36),
      at('الصنف', 100, 36),
      at('450', 0, 24),
      at('كرسي', 100, 24),
      at('%90', 0, 12),
      at('Lamp', 100, 12),
    ],
    '| الصنف | (بالجنيه) |\n| --- | --- |\n| كرسي | 450 |\n| Lamp | 90% |',
  ],
  [
    'with its vowels on their letters, and names that are longer than the rest of a line',
    [
      at('يوم سعيد لكم جميعا', 0, 24),
      at('ا', 0, 12),
      at('\u064B', 23, 17),
      at('يوم', 20, 12),
      at('support@example.org', 0, 0),
      at('البريد:', 25, 0),
    ],
    'يوم سعيد لكم جميعا يوم\u064Bا البريد: support@example.org',
  ],
  [
    'and inside English',
    [at('They said', 0, 0), at('عليكم', 25, 0), at('السلام', 50, 0), at('to us all', 75, 0)],
    'They said السلام عليكم to us all',
  ],
])('%s', (_, items, markdown) => expect(layoutPage(items).markdown).toBe(markdown));

it('reads a column to its end before the one beside it, and the columns of a table together', () => {
  const column = (x: number, ...texts: string[]) => texts.map((text, row) => at(text, x, 500 - row * 12));
  const story = (name: string) =>
    [
      'begins where the old',
      'harbour wall meets it',
      'and goes on from there',
      'until the last boats',
      'are home.',
    ].map((line) => `${name} ${line}`);
  const page = [at('News', 0, 520, 18), ...column(0, ...story('One')), ...column(200, ...story('Two'))];
  expect(layoutPage(page).markdown).toBe(
    ['# News', story('One').join(' '), story('Two').join(' ')].join('\n\n'),
  );
  // Such as what is written into a form, a little lower than its words.
  const prices = [
    ...column(0, 'Tea', 'Rice', 'Salt', 'Oil', 'Soap'),
    ...column(200, '3', '4', '1', '9', '2').map((run) => ({ ...run, y: run.y - 3 })),
  ];
  expect(layoutPage(prices).markdown).toContain('| Oil | 9 |');
});

it('puts cells in the column of their heading, whether they stand at its left, its right or in its middle', () => {
  const row = (y: number, ...cells: [text: string, x: number, end: number][]) =>
    cells.map(([str, x, end]) => ({ str, x, y, w: end - x, h: 10 }));
  const page = [
    ...row(60, ['Details', 40, 75], ['Paid out', 150, 190], ['Paid in', 215, 250]),
    ...row(48, ['Rent', 0, 22], ['1,200.00', 148, 190]),
    ...row(36, ['Salary', 0, 30], ['3,100.00', 208, 250]),
    ...row(24, ['Tea', 0, 18], ['2.50', 170, 190]),
  ];
  expect(layoutPage(page).markdown).toBe(
    [
      '| Details | Paid out | Paid in |',
      '| --- | --- | --- |',
      '| Rent | 1,200.00 |  |',
      '| Salary |  | 3,100.00 |',
      '| Tea | 2.50 |  |',
    ].join('\n'),
  );
});

it('keeps a table whole where the text of a cell takes several lines, and paragraphs out of it', () => {
  const row = (y: number, ...cells: string[]) => cells.map((text, column) => at(text, column * 100, y));
  const page = [
    ...row(200, 'Card', '9.50', '1'),
    at('Ref 12', 0, 188),
    at('Bus and', 0, 164),
    at('4.00', 100, 158),
    at('2', 200, 158),
    at('train', 0, 152),
    ...row(128, 'Rent', '950', '3'),
    at('Dear Ann,', 0, 104),
    ...row(80, 'Ben', 'Mia'),
    { ...at('sent this letter to you', 0, 68), w: 120 },
    ...row(56, 'Hull', 'York'),
  ];
  expect(layoutPage(page).markdown).toBe(
    [
      [
        '| Card | 9.50 | 1 |',
        '| --- | --- | --- |',
        '| Ref 12 |  |  |',
        '| Bus and |  |  |',
        '|  | 4.00 | 2 |',
        '| train |  |  |',
        '| Rent | 950 | 3 |',
      ].join('\n'),
      'Dear Ann,',
      'Ben  Mia sent this letter to you Hull  York',
    ].join('\n\n'),
  );
});

it('reads letters that are kept as shapes, and leaves all others alone', () => {
  expect(['ﻓﺎﺗﻮﺭﺓ ﺍﻟﻜﻬﺮﺑﺎﺀ', 'oﬃce', '№ ½ m²'].map(plainLetters)).toEqual([
    'فاتورة الكهرباء',
    'office',
    '№ ½ m²',
  ]);
});

it('tells words from nonsense, in any script', () => {
  const letter = `please find enclosed our invoice for December sent today please pay within fourteen days into account
    named below should anything seem wrong call Monday through Friday before noon and ask whoever picks up about
    your order number`;
  // As where a font numbers its letters in its own way.
  const renumbered = (letters: RegExp, by: number) =>
    letter.replace(letters, (one) => String.fromCharCode(one.charCodeAt(0) + by));
  const [soup, accents] = [renumbered(/[a-z]/gi, 3), renumbered(/[aeiou]/g, 100)];
  const [symbols, arabic] = ['#$%a'.repeat(25), 'كتاب '.repeat(40)];
  const invoice = 'Invoice Quantity Unit Price Total Subtotal Discount Shipping Account '.repeat(5);
  const signatures = `Tenant ${'_'.repeat(60)} Landlord ${'_ '.repeat(60)} Date ${'.'.repeat(50)}`;
  const prices = '| € 1.234,00 | € 99,50 | | € 12,- | 5 % |\n| --- | --- | --- | --- | --- |\n'.repeat(4);
  const parts = Array.from({ length: 40 }, (_, row) => `SKU ${row} DIN 933 M8x${row} ZN 50 pcs`).join('\n');
  expect([letter, invoice, signatures, prices, parts].filter((text) => !textQuality(text).readable)).toEqual(
    [],
  );
  expect(
    [soup, accents, `${soup} the 'the'`, symbols, arabic, '#'.repeat(39)].map(
      (text) => textQuality(text).reason,
    ),
  ).toEqual(['words', 'words', '', 'symbols', '', '']);
  expect(pagesUnreadable([arabic, '', soup])).toEqual({ unreadable: true, judged: 2, bad: [2] });
  expect(pagesUnreadable([arabic, arabic, soup]).unreadable).toBe(false);
});

it('tells letters that are drawn as one, such as a lam-alef, by what the page draws', () => {
  const drawn = '2| |ا|لا| |م|ل|ا|ع| |م|لا|س|ل|ا|ؤ|س|لا|في'.split('|');
  const runs = ['الا 2', 'سالم عالم', 'ال', 'سؤ', 'لا', 'يف'].map((text) => at(text, 0, 0));
  const read = withLigatures(runs, drawn).map(({ str }) => str);
  expect(read).toEqual(['لاا 2', 'سلام عالم', 'ال', 'سؤ', 'لا', 'في']);
  expect(mayBeTurned(runs.slice(-1))).toBe(true);
});

it('reads the groups of a telephone number in the order in which they were written', () => {
  const runs = [at('غدًا', 0, 0), { ...at('0188 555 100 +20', 30, 0), w: 80 }, at('على', 120, 0)];
  const inPieces = ['غدًا', '0188', ' ', '555', ' ', '100', ' ', '+20', 'على'];
  const textOf = (drawn: readonly string[]) => layoutPage(withGroupsApart(runs, drawn)).markdown;
  expect(textOf(inPieces)).toBe('على +20 100 555 0188 غدًا');
  expect(textOf(['غدًا', '0188 555 100 +20', 'على'])).toBe('على 0188 555 100 +20 غدًا');
});
