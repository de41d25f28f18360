import { copyFileSync, existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { stopDocuments } from '../../documents/register.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { createWorkbook } from '../../documents/workbook/new/create.ts';
import { readWorkbook } from '../../documents/workbook/read.ts';
import { stopWriting } from '../register.ts';
import { writingTools } from '../tools.ts';
import { clearCorpora } from './source-tools.ts';

const host = useFakeHost();
afterEach(() => {
  clearCorpora();
  stopWriting();
  return stopDocuments();
});

async function call(name: string, args: UnknownRecord, context: Partial<ToolContext> = {}): Promise<string> {
  const tool = writingTools.find((each) => each.name === name);
  const result = await tool?.run(args, toolContext({ confirmFile: async () => true, ...context }));
  return result?.text ?? '';
}

it('writes a document in the format of its name', async () => {
  const markdown = '# Plan\n\nOne line.';
  expect(await call('doc.write', { path: '~/a.DOCX', markdown, accent: 'navy' })).toMatch(
    /^4 words, 1 heading, 2 blocks\. Word document written to .*a\.DOCX\. In Word it is likely to take 1 page\. In the colour asked for \(#1F2A5A\)\.$/,
  );
  expect(readFileSync(inHome('a.DOCX')).toString('latin1', 0, 2)).toBe('PK');
  expect(await call('doc.write', { path: '~/a.pdf', markdown })).toContain('PDF written to');
  expect(host().studio.windows.every((window) => window.isClosed())).toBe(true);
  expect(readdirSync(host().app.paths.temp)).toEqual([]);
  await call('doc.write', { path: '~/a_b.htm', content: 'Text', paper: 'a5 Landscape' });
  expect(readFileSync(inHome('a_b.htm'), 'utf8')).toMatch(/<title>a_b<\/title>[^]*size: 210mm 148mm;/);
  expect(await call('doc.write', { path: '~/b.pdf', markdown, paper: 'B5' })).toContain('"paper" can be');
  copyFileSync(join(import.meta.dirname, '../../../../../resources/icons/mark.png'), inHome('logo.png'));
  const pictures =
    '![Logo](logo.png) ![Plan](our plan (2).png) <img src="yard.png"> ![Web](https://a.example/b.png) ![S](//host.example/s/a.png)';
  expect(await call('doc.write', { path: '~/a.html', markdown: pictures })).toMatch(
    /NOT IN THE DOCUMENT.*: our plan \(2\)\.png \(there is no such file\); yard\.png \(there is no such file\); https:.*\(it is not a file on this computer\); .*\(it lies on another computer;.*\)\.$/,
  );
  expect(readFileSync(inHome('a.html'), 'utf8')).toContain('<img src="data:image/png;');
  expect(await call('doc.write', { path: '~/a.md', markdown })).toMatch(/2 blocks\. Written to .*a\.md\.$/);
  expect(readFileSync(inHome('a.md'), 'utf8')).toBe(markdown);
  for (const path of ['~/a.md', '~/a.DOCX'])
    expect(await call('doc.write', { path, markdown }), path).toContain('The previous version was copied to');
});

it('shows a page of a PDF where nothing is to be marked', async () => {
  copyFileSync(join(import.meta.dirname, '../../documents/fixtures/report.pdf'), inHome('report.pdf'));
  expect(await call('image.markup', { pdf: '~/report.pdf' })).toBe('Here is page 1 of report.pdf.');
  expect(await call('image.markup', { pdf: '~/report.pdf', page: 9 })).toContain(
    'could not be drawn (it has 1 pages)',
  );
  expect(readdirSync(inHome('')).filter((name) => name.includes('marked'))).toEqual([]);
});

it('tells how many pages a PDF has', async () => {
  const { studio } = host();
  const { openPrinter } = studio;
  const report = readFileSync(join(import.meta.dirname, '../../documents/fixtures/report.pdf'));
  studio.openPrinter = (options) => Object.assign(openPrinter(options), { printToPdf: async () => report });
  expect(await call('doc.write', { path: '~/a.pdf', markdown: 'One' })).toMatch(
    /a\.pdf\. It has \d pages?\./,
  );
});

it('writes nothing when it is declined, off limits, empty or cannot be printed', async () => {
  const write = (path: string, markdown: string, context?: Partial<ToolContext>) =>
    call('doc.write', { path, markdown, text: 'more' }, context);
  expect(await write('~/a.docx', 'a', { confirmFile: async () => false })).toContain('that was declined');
  expect(await write('~/.ssh/a.docx', 'a')).toContain('credential store');
  expect(await write('', 'a')).toBe('FAILED: which file?');
  expect(await write('~/a.docx', ' ')).toBe('FAILED: there is nothing to write');
  const { studio } = host();
  const openPrinter = studio.openPrinter;
  studio.openPrinter = (options) =>
    Object.assign(openPrinter(options), { printToPdf: () => Promise.reject(new Error('no paper')) });
  expect(await write('~/a.pdf', 'a')).toBe('FAILED: the document could not be built — no paper');
  expect(studio.windows.every((window) => window.isClosed())).toBe(true);
  expect(['a.docx', 'a.pdf'].map((name) => existsSync(inHome(name)))).toEqual([false, false]);
});

it('reads a folder as sources, and holds a draft to them', async () => {
  const fixtures = join(import.meta.dirname, '../../documents/fixtures');
  putFile('r/b.txt', 'Churn fell to 4.1% in the spring of that year.');
  for (const name of ['report.docx', 'report.pdf']) copyFileSync(join(fixtures, name), inHome(`r/${name}`));
  expect(await call('docs.find', { phrase: 'churn' })).toContain('call docs.read first');
  const read = await call('docs.read', { folder: '~/r', recursive: true });
  expect(read).toContain('--- S1 p1 ---\nChurn fell to 4.1%');
  expect(read).not.toContain('docs.find');
  expect(readdirSync(inHome('r')).sort()).toEqual(['b.txt', 'report.docx', 'report.pdf']);
  expect(await call('docs.read', { folder: '~/r', recursive: true })).toBe(read);
  expect(await call('docs.find', { phrase: 'fell to  4.1%' })).toMatch(
    /^1 place it appears:\n\n\[S1 p1\] b\.txt\nChurn/,
  );
  expect(await call('docs.find', { phrase: 'rose to 4.1%' })).toContain('does not appear in any of these');
  expect(await call('docs.page', { source: 's1', page: 0 })).toContain('--- S1 p1 ---\nChurn fell');
  expect(await call('docs.page', { source: 'S1', page: 2 })).toContain('has 1 pages — there is no page 2');
  const quotation = '"churn fell to 4.1% in the spring"';
  expect(await call('docs.check', { markdown: `${quotation} [S1 p1]` })).toMatch(
    /^Checked against 3 sources\./,
  );
  const path = putFile('draft.md', `${quotation} [S2 p1], and "nobody ever wrote these words" [S1 p1].`);
  expect(await call('docs.check', { path })).toMatch(/WRONG CITATION[^]*NOT IN ANY SOURCE[^]*Fix these/);
  expect(await call('docs.read', { folder: path })).toContain('is a file, not a folder');
  putFile('more/c.txt', 'More');
  const cited = [{ id: 'S3', name: 'report.pdf', paged: true }];
  expect(await call('docs.read', { folder: '~/more' }, { cited })).toContain('| S4 | c.txt |');
  // Read once more, a folder keeps its numbers, and what is new in it gets one of its own.
  putFile('r/a.txt', 'New');
  const both = [
    ...['b.txt', 'report.docx', 'report.pdf'].map((name, at) => ({ id: `S${at + 1}`, name, paged: false })),
    { id: 'S4', name: 'c.txt', paged: false },
  ];
  const again = await call('docs.read', { folder: '~/r' }, { cited: both });
  expect(again).toMatch(/\| S5 \| a\.txt [^]*\| S1 \| b\.txt [^]*\| S3 \| report\.pdf /);
  expect(await call('docs.read', { folder: '~/more' })).toContain('| S1 | c.txt |');
  putFile('letters/2025/a.txt', 'Dear Ms Haddad');
  expect(await call('docs.read', { folder: '~/letters' })).toMatch(/no documents in it.*"recursive": true/);
});

it('reads, changes and creates workbooks', async () => {
  const rows = [
    ['Item', 'Price'],
    ['007', '12'],
    ['Sum', '=SUM(B2:B2)'],
  ];
  const path = inHome('b.xlsx');
  expect(await call('sheet.create', { path, rows })).toBe(
    `Created ${path} with "Sheet1" (3 rows × 2 columns). Its numbers are shown as: B3 "12". Where one should look different, create the workbook again with "formats".`,
  );
  expect(await call('sheet.read', { path, range: 'B3:A2' })).toBe(
    'b.xlsx — sheet "Sheet1", used range A1:B3\n\nFormulas: B3 =SUM(B2:B2)\n\n|  | A | B |\n| --- | --- | --- |\n| 2 | 007 | 12 |\n| 3 | Sum | 12 |',
  );
  const cells = [
    { ref: 'b2', value: '15' },
    { cell: 'C9', to: '=B2*2' },
  ];
  const before = readFileSync(path);
  const questions: string[] = [];
  const confirmFile: ToolContext['confirmFile'] = async ({ detail }) =>
    questions.push(fillPlaceholders(detail)) < 0;
  expect(await call('sheet.edit', { path, cells }, { confirmFile })).toContain('declined');
  expect(questions).toEqual([expect.stringContaining('\n\nB2: 12 → 15\nC9: (empty) → =B2*2')]);
  expect(readFileSync(path)).toEqual(before);
  expect(await call('sheet.edit', { path, cells })).toMatch(
    /^Edited "Sheet1" in b\.xlsx and read it back:\n {2}B2: 12 → 15\n {2}C9: \(empty\) → =B2\*2 \(30\)\n\nEverything else in the workbook is untouched\. The previous version was copied to /,
  );
  expect(readWorkbook(readFileSync(path)).sheet.rows[1]).toEqual(['007', 15, null]);
  expect(await call('sheet.edit', { path, cells: { B2: 16 } })).toContain('B2: 15 → 16');
  expect(await call('sheet.edit', { path, sheet: 'Q3', cells })).toContain('there is no sheet called "Q3"');
  expect(await call('sheet.edit', { path: '~/a.csv', cells })).toContain('is not a .xlsx file');
  expect(await call('sheet.edit', { path })).toContain('no cells to change');
});

it('says how the numbers of a new workbook read, and makes them look as asked', async () => {
  const rows = [
    ['Guests', 'Cost', 'Each'],
    [40, 1050.5, '=B2/A2'],
    ['', '', '=IF(A3="","",B3/A3)'],
    [5, 600, '=B4/A4'],
    [1, -9, '=B5/A5'],
  ];
  const create = (formats: object) =>
    call('sheet.create', {
      path: '~/a.xlsx',
      sheets: [
        { rows, formats },
        { name: 'B', rows: [['=1/3']] },
      ],
    });
  expect(await create({ C: '0.0 €' })).toContain(
    'Its numbers are shown as: on "Sheet1" B2 "1,050.50", B4:B5 between "-9.00" and "600.00", C2:C5 between "-9.0 €" and "120.0 €"; on "B" A1 "0.33".',
  );
  expect(await create({ Each: '0.0' })).toContain('"Each" in "formats" is no place');
  for (const format of ['0 kg', 'percent', ''])
    expect(await create({ C: format })).toContain(`"${format}" for C is no number format`);
});

it('does not write over what was saved while it waited for an answer', async () => {
  const path = putFile('b.xlsx', await createWorkbook([{ name: 'A', rows: [['old']] }]));
  const newer = await createWorkbook([{ name: 'A', rows: [['newer']] }]);
  async function confirmFile(): Promise<boolean> {
    writeFileSync(path, newer);
    return true;
  }
  const edit = { path, cells: [{ ref: 'B1', value: 1 }] };
  expect(await call('sheet.edit', edit, { confirmFile })).toContain('saved by someone else meanwhile');
  expect(readFileSync(path)).toEqual(newer);
});

it('makes a workbook of CSV files, in which only what this run has written calculates', async () => {
  const orders = Array.from({ length: 3000 }, (_, at) => `${at + 1};"=""0${at}""";12,50;=1+1`);
  putFile('orders.csv', ['Qty;Code;Price;Note', ...orders].join('\r\n'));
  putFile('pupils.tsv', 'الاسم\tالدرجة\nسارة\t95');
  const sheets = [
    { name: 'Orders', from: '~/orders.csv' },
    { name: 'طلاب', from: '~/pupils.tsv' },
  ];
  const told = await call('sheet.create', { path: '~/a.xlsx', sheets });
  expect(told).toContain('"Orders" (3001 rows × 4 columns), "طلاب" (2 rows × 2 columns)');
  expect(told).toContain('NOT CALCULATED: 3000 cells');
  const { sheet, cells } = readWorkbook(readFileSync(inHome('a.xlsx')));
  expect(sheet.rows[3000]).toEqual([3000, '02999', 12.5, ' =1+1']);
  expect(cells.filter(({ formula }) => formula)).toEqual([]);
  const loan = {
    path: '~/loan.xlsx',
    from: putFile('loan.csv', 'Left,Interest\n200,=A2*0.1'),
    formulas: true,
  };
  const formulasIn = () =>
    readWorkbook(readFileSync(inHome('loan.xlsx'))).cells.flatMap(({ formula, value }) =>
      formula ? [[formula, value]] : [],
    );
  expect(await call('sheet.create', loan, { elapsedMs: () => -MINUTE_MS })).toContain(
    'NOT CALCULATED: 1 cell',
  );
  expect(formulasIn()).toEqual([]);
  expect(await call('sheet.create', loan, { elapsedMs: () => MINUTE_MS })).not.toContain('NOT CALCULATED');
  expect(formulasIn()).toEqual([['A2*0.1', 20]]);
  expect(await call('sheet.create', { path: '~/b.xlsx', from: '~/a.xlsx' })).toContain(
    'no .csv or .tsv file',
  );
  expect(await call('sheet.create', { path: '~/b.xlsx', from: putFile('empty.csv', '') })).toContain(
    'no rows',
  );
  expect(await call('sheet.create', { path: '~/b.xlsx', from: '~/none.csv' })).toContain('is not there');
});

it('reads and writes CSV files, and answers for files that are none', async () => {
  const path = inHome('t.tsv');
  expect(await call('sheet.create', { path, rows: [['a b', 1], 'x'] })).toBe(`Wrote 2 rows to ${path}.`);
  expect(readFileSync(path, 'utf8')).toBe('a b\t1\r\nx');
  expect(await call('sheet.read', { path, limit: 0 })).toBe(
    't.tsv — 2 rows, 2 columns.\n\n|  | A | B |\n| --- | --- | --- |\n| 1 | a b | 1 |\n| … | 1 more rows not shown |',
  );
  const prices = putFile('prices.csv', 'No;Kettle;Price\r\n0007;Alpha;24,90');
  expect(await call('sheet.read', { path: prices })).toContain('| 2 | 0007 | Alpha | 24,90 |');
  const sheets = [{ rows: [[1]] }, { rows: [] }];
  expect(await call('sheet.create', { path: '~/a.csv', sheets })).toContain('a CSV holds one sheet');
  for (const name of ['منى', 'Mona']) await call('sheet.create', { path: `~/${name}.csv`, rows: [[name]] });
  const written = ['منى', 'Mona'].map((name) => readFileSync(inHome(`${name}.csv`), 'utf8'));
  expect(written).toEqual(['\uFEFFمنى', 'Mona']);
  expect(await call('sheet.create', { path: '~/a.xlsx', sheets: [{}] })).toContain('there are no rows');
  expect(await call('sheet.read', { path: putFile('a.xls') })).toContain('it may not be a spreadsheet');
});
