import { expect, it } from 'vitest';
import { findPart, readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { fromXlsx } from '../formats/workbook.ts';
import type { CellValue } from './cells.ts';
import { createWorkbook, workbookAndLooks } from './new/create.ts';
import { parseCsv, rowsForWorkbook, toCsv } from './csv.ts';
import { editWorkbook, type CellEdit } from './edit.ts';
import { gridToMarkdown } from './grid-table.ts';
import { readWorkbook, sliced } from './read.ts';
import { parseRange, parseRef, toRef } from './references.ts';
import { delimitedParts } from './table-parts.ts';
import { textNumbersNote } from './text-numbers.ts';

const SHEET = 'xl/worksheets/sheet1.xml';
const WORKBOOK =
  '<workbook><sheets><sheet name="Q3 &amp; Q4" sheetId="7" r:id="rId9"/></sheets><calcPr calcId="191029"/></workbook>';

/** A workbook as another program might leave it. */
function foreignWorkbook(data: string, more: Record<string, string> = {}): Buffer {
  const parts = {
    '[Content_Types].xml': '<Types><Override PartName="/xl/calcChain.xml" ContentType="c"/></Types>',
    'xl/workbook.xml': WORKBOOK,
    'xl/_rels/workbook.xml.rels':
      '<Relationships><Relationship Id="rId9" Target="/xl/worksheets/sheet1.xml"/><Relationship Id="rId10" Target="calcChain.xml"/></Relationships>',
    'xl/sharedStrings.xml': '<sst><si><r><t>Total </t></r><r><t>sales</t></r></si></sst>',
    'xl/charts/chart1.xml': '<chart/>',
    [SHEET]: `<worksheet><dimension ref="A1:C5"/>${data}<pageMargins left="1"/></worksheet>`,
    ...more,
  };
  return writeArchive(Object.entries(parts).map(([name, text]) => ({ name, data: Buffer.from(text) })));
}

function partOf(bytes: Buffer, name = SHEET): string | undefined {
  return findPart(readArchive(bytes), name)?.toString();
}

async function sheetAfter(data: string, ...edits: CellEdit[]): Promise<string> {
  const { bytes } = await editWorkbook(foreignWorkbook(data), ' q3 & q4 ', edits);
  return /<dimension ref="A1:C5"\/>(.*)<pageMargins left="1"\/>/s.exec(partOf(bytes) ?? '')?.[1] ?? '';
}

it('reads references and ranges', () => {
  expect(parseRef('$b$7')).toEqual({ column: 2, row: 7 });
  expect(['A0', 'XFE1', 'A1048577', 'A12345678', 'B'].map(parseRef)).toEqual([null, null, null, null, null]);
  expect(toRef(16_384, 1)).toBe('XFD1');
  expect(parseRange('C5:A1')).toEqual({ from: { column: 1, row: 1 }, to: { column: 3, row: 5 } });
});

it('has Excel leave numbers alone that are texts on purpose, also in a new row', async () => {
  const rows = [
    ['No', 'Name', 'Phone', 'Paid'],
    ['0047', 'Ann 2', '+447700900127', '12'],
    ['0012', 'Ben', '07700 900 170', '=D2*2'],
  ];
  const book = await createWorkbook([{ name: 'A', rows }]);
  expect(partOf(book)).toMatch(/<pageSetup[^>]*><ignoredErrors><ignoredError sqref="A2:A3 C2:C3" numberS/);
  const lines = [{ axis: 'row', first: 3, count: 1, isRemoval: false } as const];
  const { bytes } = await editWorkbook(book, undefined, [{ ref: 'A3', value: '0050' }], { lines });
  expect(partOf(bytes)).toContain('sqref="A2:A4 C2:C4"');
});

it('leaves no text in the file that its cells no longer have', async () => {
  const texts = ['Name', 'Phone', 'Ann', '0171 555 0148'].map((text) => `<si><t>${text}</t></si>`);
  const cells = ['A1', 'B1', 'A2', 'B2'].map((ref, text) => `<c r="${ref}" t="s"><v>${text}</v></c>`);
  const data = `<sheetData><row r="1">${cells.slice(0, 2).join('')}</row><row r="2">${cells.slice(2).join('')}</row></sheetData>`;
  const book = foreignWorkbook(data, { 'xl/sharedStrings.xml': `<sst>${texts.join('')}</sst>` });
  const lines = [{ axis: 'column', first: 2, count: 1, isRemoval: true } as const];
  const { bytes } = await editWorkbook(book, undefined, [], { lines });
  expect(partOf(bytes, 'xl/sharedStrings.xml')).not.toMatch(/Phone|0148/);
  expect(readWorkbook(bytes).sheet.rows).toEqual([['Name'], ['Ann']]);
});

it('reads values, formulas and shared texts', () => {
  const cells =
    '<c r="B2" t="s"><v>0</v></c><c r="C2" t="s"><v>9</v></c><c r="D2" t="b"><v>0</v></c><c r="B3"><f>1&lt;2</f><v></v></c><c r="C3" s="1"/><c r="D3" t="e"><v>#N/A</v></c>';
  const view = readWorkbook(foreignWorkbook(`<sheetData><row r="2">${cells}</row></sheetData>`));
  expect(view.sheet).toEqual({
    name: 'Q3 & Q4',
    used: 'B2:D3',
    rows: [
      [null, null, null, null],
      [null, 'Total sales', '', false],
      [null, null, null, '#N/A'],
    ],
  });
  expect(view.cells).toContainEqual(expect.objectContaining({ ref: 'B3', value: null, formula: '1<2' }));
  expect(() => readWorkbook(Buffer.from('PK'))).toThrow('that file has no sheets in it');
  expect(() => readWorkbook(Buffer.from('d0cf11e0a1b11ae1', 'hex'))).toThrow('save it as .xlsx');
  expect(() => readWorkbook(foreignWorkbook(''), 'Other')).toThrow('this workbook has "Q3 & Q4"');
});

it('shows dates and times as such, and every other number as it is', async () => {
  const formats = ['0', '14', '165', '166', '20', '46'];
  const styles = `<styleSheet>
    <numFmts><numFmt numFmtId="165" formatCode="[Red]#,##0 &quot;days&quot;"/><numFmt numFmtId="166" formatCode="[$-809]d mmm yyyy\\ hh:mm"/></numFmts>
    <cellStyleXfs><xf numFmtId="14"/></cellStyleXfs>
    <cellXfs>${formats.map((id) => `<xf numFmtId="${id}"/>`).join('')}</cellXfs></styleSheet>`;
  const values = [45_296, 45_296, 45_296, 45_296.75, 0.5, 1.5];
  const cells = values
    .map((value, at) => `<c r="${toRef(at + 1, 1)}" s="${at}"><v>${value}</v></c>`)
    .join('');
  const workbook = foreignWorkbook(`<sheetData><row r="1">${cells}</row></sheetData>`, {
    'xl/styles.xml': styles,
  });
  const shown = [45_296, '2024-01-05', 45_296, '2024-01-05 18:00', '12:00', '36:00'];
  const { sheet, cells: stored } = readWorkbook(workbook);
  expect(sheet.rows).toEqual([shown]);
  expect(stored.map(({ value }) => value)).toEqual(values);
  expect(fromXlsx(workbook).text).toContain(`| ${shown.join(' | ')} |`);

  const edits = ['2024-01-06', '2024-01-06', '2024-01-06 06:00', '06:00'].map((value, at) => ({
    ref: `${'ABDE'[at]}1`,
    value,
  }));
  const { bytes, applied } = await editWorkbook(workbook, undefined, edits);
  expect(applied[1]).toMatchObject({ ref: 'B1', from: '2024-01-05', to: '2024-01-06' });
  const changed = readWorkbook(bytes).cells.map(({ value }) => value);
  expect(changed).toEqual([45_297, 45_297, 45_296, 45_297.25, 0.25, 1.5]);
  const noDay = await editWorkbook(workbook, undefined, [{ ref: 'B1', value: '2024-02-31' }]);
  expect(readWorkbook(noDay.bytes).cells[1]?.value).toBe('2024-02-31');
});

it('survives a cell in the last corner of the sheet', () => {
  const data =
    '<sheetData><row r="1"><c r="A1"><v>1</v></c></row><row r="1048576"><c r="XFD1048576"><v>2</v></c></row></sheetData>';
  const { sheet } = readWorkbook(foreignWorkbook(data));
  expect(sheet.used).toBe('A1:XFD1048576');
  expect(sheet.rows[1_048_575]?.[16_383]).toBe(2);
  expect(gridToMarkdown(sheet.rows, 2)).toBe(
    '|  | A |\n| --- | --- |\n| 1 | 1 |\n| 2 |  |\n| … | 1048574 more rows not shown |',
  );
});

it.each<[string, string, CellEdit[], string]>([
  [
    'keeps only the style of a cell',
    '<sheetData><row r="2"><c r="B2" s="3" t="s"><v>0</v></c></row></sheetData>',
    [{ ref: 'b2', value: 5 }],
    '<sheetData><row r="2"><c r="B2" s="3"><v>5</v></c></row></sheetData>',
  ],
  [
    'puts rows and cells in their order',
    '<sheetData><row r="2" spans="1:3"/><row r="5"><c r="A5"/><c r="C5"/></row></sheetData>',
    ['D5', 'B5', 'A9', 'A4', 'A2'].map((ref) => ({ ref, value: true })),
    '<sheetData><row r="2" spans="1:3"><c r="A2" t="b"><v>1</v></c></row><row r="4"><c r="A4" t="b"><v>1</v></c></row><row r="5"><c r="A5"/><c r="B5" t="b"><v>1</v></c><c r="C5"/><c r="D5" t="b"><v>1</v></c></row><row r="9"><c r="A9" t="b"><v>1</v></c></row></sheetData>',
  ],
  [
    'begins an empty sheet, and lets the last change of a cell count',
    '<sheetData/>',
    ['old', ' a<b '].map((value) => ({ ref: 'A1', value })),
    '<sheetData><row r="1"><c r="A1" t="inlineStr"><is><t xml:space="preserve"> a&lt;b </t></is></c></row></sheetData>',
  ],
])('%s', async (_, data, edits, expected) => expect(await sheetAfter(data, ...edits)).toBe(expected));

it('has results calculated afresh wherever there are formulas, and leaves all else alone', async () => {
  const chain = { 'xl/calcChain.xml': '<calcChain/>' };
  const plain = foreignWorkbook('<sheetData><row r="1"><c r="A1"><v>1</v></c></row></sheetData>');
  const withFormula = foreignWorkbook(
    '<sheetData><row r="1"><c r="A1"><v>1</v></c><c r="B1"><f>A1*2</f><v>2</v></c></row></sheetData>',
    chain,
  );
  const edit = async (book: Buffer, value: CellValue) =>
    (await editWorkbook(book, undefined, [{ ref: 'A1', value }])).bytes;
  expect(partOf(await edit(plain, 2), 'xl/workbook.xml')).toBe(WORKBOOK);
  const changed = await edit(withFormula, 2);
  expect(partOf(changed, 'xl/workbook.xml')).toContain(
    '<calcPr calcId="191029" fullCalcOnLoad="1"/></workbook>',
  );
  expect(partOf(changed, 'xl/calcChain.xml')).toBe('<calcChain/>');
  // It would name a cell that has no formula any more.
  const { bytes } = await editWorkbook(withFormula, undefined, [{ ref: 'B1', value: 5 }]);
  expect(readArchive(bytes).map(({ name, data }) => name + data)).not.toContainEqual(
    expect.stringContaining('calcChain'),
  );
  expect(partOf(await edit(plain, '=1+1'), 'xl/workbook.xml')).toContain('fullCalcOnLoad');
});

it.each([
  [
    'Net sales',
    '<r><t xml:space="preserve">Net </t></r><r><rPr><b/></rPr><t xml:space="preserve">sales</t></r>',
  ],
  [
    'Total costs',
    '<r><t xml:space="preserve">Total </t></r><r><rPr><b/></rPr><t xml:space="preserve">costs</t></r>',
  ],
  ['Rent', '<t xml:space="preserve">Rent</t>'],
])('lets the words that stay in "%s" keep their look', async (value, written) => {
  const sharedStrings = '<sst><si><r><t>Total </t></r><r><rPr><b/></rPr><t>sales</t></r></si></sst>';
  const data = '<sheetData><row r="1"><c r="A1" t="s"><v>0</v></c></row></sheetData>';
  const book = foreignWorkbook(data, { 'xl/sharedStrings.xml': sharedStrings });
  const { bytes } = await editWorkbook(book, '', [{ ref: 'A1', value }]);
  expect(partOf(bytes)).toContain(`<c r="A1" t="inlineStr"><is>${written}</is></c>`);
});

it('keeps the formula that other cells share with a changed one', async () => {
  const shared = [
    '<row r="2"><c r="B2"><f t="shared" ref="B2:B4" si="0">A2*2</f></c></row>',
    '<row r="3"><c r="B3"><f t="shared" si="0"/><v>0</v></c></row><row r="4"><c r="B4"><f t="shared" si="0"/></c></row>',
  ];
  const changed = await sheetAfter(`<sheetData>${shared.join('')}</sheetData>`, { ref: 'B2', value: 1 });
  expect(changed).toContain('<c r="B3"><f>A3*2</f>');
  const array =
    '<sheetData><row r="1"><c r="A1"><f t="array" ref="A1:A2">B1:B2</f></c></row><row r="2"><c r="A2"><v>1</v></c></row></sheetData>';
  await expect(sheetAfter(array, { ref: 'A2', value: 1 })).rejects.toThrow('filled by the formula in A1');
});

it.each([
  [{ ref: 'B', value: 1 }, '"B" is not a cell reference'],
  [{ ref: 'A1', value: NaN }, 'NaN is not a number a spreadsheet can hold'],
])('refuses %j', (edit, reason) => expect(sheetAfter('<sheetData/>', edit)).rejects.toThrow(reason));

it.each([
  ['a formula over the rows above', ['Sum', '=SUM(B2:B3)'], 'A1:B3'],
  ['a word for it', ['Total', 7], 'A1:B3'],
  ['an Arabic word for it', ['الإجمالي', 7], 'A1:B3'],
  ['nothing of the kind', ['Rice', 4], 'A1:B4'],
])('filters the rows above a total, known by %s', async (_, last, range) => {
  const rows = [['Item', 'Price'], ['Tea', 3], ['Salt', 4], last];
  expect(partOf(await createWorkbook([{ name: 'A', rows }]), 'xl/worksheets/sheet1.xml')).toContain(
    `<autoFilter ref="${range}"/>`,
  );
});

it('counts amounts, shares and dates that come as text, and shows them as they were', async () => {
  const rows = [
    ['Item', 'Price', 'Share', 'Due'],
    ['Tea', '£1,200.50', '45%', '2025-06-01'],
    ['0044', '12 km', '£7', '12:00'],
    ['Total', '=SUM(B2:B3)'],
  ];
  const book = await createWorkbook([{ name: 'A', rows }]);
  const { sheet, cells } = readWorkbook(book);
  expect(sheet.rows.slice(1)).toEqual([
    ['Tea', 1200.5, 0.45, '2025-06-01'],
    ['0044', '12 km', 7, '12:00'],
    ['Total', 1200.5, null, null],
  ]);
  expect(cells.find(({ ref }) => ref === 'D2')?.value).toBe(45_809);
  expect(partOf(book, 'xl/styles.xml')).toContain('formatCode="&quot;£&quot;#,##0.00"');
});

it('changes cells whose places the file leaves out', async () => {
  const data =
    '<sheetData><row><c><v>1</v></c><c><v>2</v></c></row><row><c><v>3</v></c><c s="4"><v>4</v></c><c><v>5</v></c></row></sheetData>';
  expect(await sheetAfter(data, { ref: 'B2', value: 9 }, { ref: 'C1', value: 7 })).toBe(
    '<sheetData><row><c><v>1</v></c><c><v>2</v></c><c r="C1"><v>7</v></c></row><row><c><v>3</v></c><c r="B2" s="4"><v>9</v></c><c><v>5</v></c></row></sheetData>',
  );
  expect(readWorkbook(foreignWorkbook(data)).sheet.rows).toEqual([
    [1, 2, null],
    [3, 4, 5],
  ]);
});

it('refuses to write where joined cells would hide it', async () => {
  const data = '<sheetData/><mergeCells count="1"><mergeCell ref="A1:E1"/></mergeCells>';
  await expect(sheetAfter(data, { ref: 'C1', value: 1 })).rejects.toThrow(
    'C1 lies in the merged cells A1:E1, which show A1 alone',
  );
  expect(await sheetAfter(data, { ref: 'A1', value: 1 }, { ref: 'C1', value: null })).toContain('<v>1</v>');
});

const STYLES = `<styleSheet><numFmts count="1"><numFmt numFmtId="170" formatCode="&quot;£&quot;#,##0.00"/></numFmts>
  <cellXfs count="5"><xf numFmtId="0"/><xf numFmtId="0" fontId="1"/><xf numFmtId="14" borderId="1"/><xf numFmtId="170" borderId="1"/><xf numFmtId="0" borderId="1"/></cellXfs></styleSheet>`;
/** A list with a heading, in which dates, amounts and versions have borders. */
const LIST = [
  '<row r="1"><c r="A1" s="1" t="str"><v>Due</v></c><c r="B1" s="1" t="str"><v>Fee</v></c><c r="C1" s="1" t="str"><v>Version</v></c><c r="D1" s="1" t="str"><v>Note</v></c></row>',
  '<row r="2" ht="20" customHeight="1"><c r="A2" s="2"><v>46000</v></c><c r="B2" s="3"><v>12</v></c><c r="C2" s="4" t="str"><v>3.9</v></c><c r="D2" s="4"/></row>',
].join('');

it('gives a new row the look of its list, and a text what its column says', async () => {
  const workbook = foreignWorkbook(`<sheetData>${LIST}</sheetData>`, { 'xl/styles.xml': STYLES });
  const { bytes } = await editWorkbook(workbook, undefined, [
    { ref: 'A3', value: '2026-03-01' },
    { ref: 'B3', value: '£1,200' },
    { ref: 'C3', value: '3.10' },
    { ref: 'E1', value: 'Paid' },
    { ref: 'E2', value: '50%' },
  ]);
  const xml = partOf(bytes) ?? '';
  expect(xml).toContain(
    '<row r="3" ht="20" customHeight="1"><c r="A3" s="2"><v>46082</v></c><c r="B3" s="3"><v>1200</v></c><c r="C3" s="4" t="inlineStr"><is><t xml:space="preserve">3.10</t></is></c><c r="D3" s="4"/></row>',
  );
  expect(xml).toContain('<c r="E1" s="1" t="inlineStr">');
  // With the borders of the cell before it, and a format of its own.
  expect(xml).toContain('<c r="E2" s="5"><v>0.5</v></c>');
  expect(partOf(bytes, 'xl/styles.xml')).toContain(
    '<xf numFmtId="9" borderId="1" applyNumberFormat="1"/></cellXfs>',
  );
});

it('joins in a new row what the one above it joins, unless it fills more than the first cell', async () => {
  const rows = [4, 5].map(
    (row) => `<row r="${row}"><c r="A${row}"><v>1</v></c><c r="D${row}"><v>2</v></c></row>`,
  );
  const joined = '<mergeCells count="1"><mergeCell ref="A5:C5"/></mergeCells>';
  const data = `<sheetData><row r="3"><c r="A3"><v>1</v></c><c r="D3"><v>1</v></c></row>${rows.join('')}</sheetData>${joined}`;
  const total = { ref: 'D6', value: 7 };
  expect(await sheetAfter(data, { ref: 'A6', value: 'Paid' }, total)).toContain(
    '<mergeCells count="2"><mergeCell ref="A5:C5"/><mergeCell ref="A6:C6"/></mergeCells>',
  );
  expect(await sheetAfter(data, { ref: 'B6', value: 'Paid' }, total)).toContain(joined);
});

it('says which cells of a protected sheet it changed, and which prices a new sum leaves out', async () => {
  const data = `<sheetData><row r="1"><c r="A1"><v>3</v></c><c r="B1" s="1"><v>4</v></c></row><row r="2"><c r="A2" t="str"><v>4,50</v></c></row></sheetData><sheetProtection sheet="1"/>`;
  const styles =
    '<styleSheet><cellXfs count="2"><xf/><xf><protection locked="0"/></xf></cellXfs></styleSheet>';
  const edit = async (ref: string, value: CellValue) =>
    (await editWorkbook(foreignWorkbook(data, { 'xl/styles.xml': styles }), '', [{ ref, value }])).cautions;
  expect(await edit('B1', 5)).toEqual([]);
  expect(await edit('A3', '=SUM(A1:A2)')).toEqual([
    expect.stringMatching(/^Numbers stored as text, which no sum counts, .*: A2\.$/),
    expect.stringMatching(/^"Q3 & Q4" is protected, .*: A3\.$/),
  ]);
});

it('makes the names of new sheets valid and different', async () => {
  const names = ['Data', 'data', 'DATA', '', 'a/b:c', 'x'.repeat(40)];
  const { sheets } = readWorkbook(await createWorkbook(names.map((name) => ({ name, rows: [] }))));
  expect(sheets).toEqual(['Data', 'data 2', 'DATA 3', 'Sheet4', 'a b c', 'x'.repeat(31)]);
});

it('tells where Excel would hide a time below zero, and counts it in hours', async () => {
  const rows = [
    ['Worked', 'Due', 'More'],
    ['7:10', '7:30', '=A2-B2'],
    ['8:00', '7:30', '=A3-B3'],
  ];
  const { bytes: book, looks } = await workbookAndLooks([{ name: 'S', rows }]);
  expect(looks).toContain('for a time below zero, such as C2');
  const { bytes } = await editWorkbook(book, 'S', [{ ref: 'C2', value: '=ROUND((A2-B2)*24,2)' }]);
  expect(readWorkbook(bytes).sheet.rows[1]?.[2]).toBe(-0.33);
});

it('runs an Arabic sheet from right to left', async () => {
  const sheetOf = async (rows: CellValue[][]) => partOf(await createWorkbook([{ name: 'S', rows }]));
  expect(
    await sheetOf([
      ['المدينة', 'Sales'],
      ['القاهرة', 5],
    ]),
  ).toContain('<sheetView rightToLeft="1"');
  expect(
    await sheetOf([
      ['City', 'Sales'],
      ['Cairo', 5],
    ]),
  ).not.toContain('rightToLeft');
});

it('reads and writes comma-separated text', () => {
  expect(parseCsv('\uFEFFa,"b,""c""\r\nd"\r\n\r\n2"x""\t,\r\n')).toEqual([
    ['a', 'b,"c"\r\nd'],
    [''],
    ['2"x""\t', ''],
  ]);
  expect(parseCsv('')).toEqual([]);
  expect(
    toCsv([
      ['a,b', null, true],
      [' x', 'say "hi"', 0.1],
    ]),
  ).toBe('"a,b",,true\r\n" x","say ""hi""",0.1');
});

it.each([
  [
    'Date;Text;Paid\n2.1.2026;Rent, January, flat 3, Ann, and Bob;-9,50',
    ['2.1.2026', 'Rent, January, flat 3, Ann, and Bob', '-9,50'],
  ],
  ['Name,Home\n"Ann","1 High St; Flat 2; London; UK"', ['Ann', '1 High St; Flat 2; London; UK']],
  ['Month\tGas\nMay\t1,5', ['May', '1,5']],
  ['Birds, spring\nBy Ann, Bo\n\nBird|Seen\nWren|2\nTit|3\nOwl|pond, wall', ['Owl', 'pond, wall']],
])('parts the fields as the names of the columns are parted: %j', (text, last) => {
  expect(parseCsv(text).at(-1)).toEqual(last);
});

it('labels a range with its own addresses', () => {
  const grid = [['a'], ['b'], ['c|d', 'e\nf', 3]];
  const { rows, corner } = sliced(grid, 'C4:B3');
  expect(gridToMarkdown(rows, 9, corner)).toBe('|  | B | C |\n| --- | --- | --- |\n| 3 | e f | 3 |');
  expect(sliced(grid, 'all').rows).toBe(grid);
  expect(gridToMarkdown([[]])).toBe('(the sheet is empty)');
});

it('sums a column up without the row of its totals, whichever mark its decimals have', () => {
  const [summary] = delimitedParts('Item;Price\nTea;1,75\nCoffee;1.002,50\nTotal:;1.004,25', 'Prices', false);
  expect(summary?.markdown).toContain('| Price | 3 | number | min 1.75, max 1,002.5, sum 1,004.25 |');
});

it('tells from when to when the dates of a column are, however they are written', () => {
  const spanOf = (...dates: string[]) => {
    const [summary] = delimitedParts(
      ['Date;Paid', ...dates.map((date) => `${date};1`)].join('\n'),
      'Bank',
      false,
    );
    return summary?.markdown.match(/\| date \| (.*) \|/)?.[1];
  };
  const days = Array.from({ length: 10 }, (_, day) => `${20 - day}/11/2025`);
  expect(spanOf('03/01/2026', ...days, 'Total')).toBe('11/11/2025 to 03/01/2026');
  expect(spanOf('1/3/26', '12/28/25', '2/1/26')).toBe('12/28/25 to 2/1/26');
  expect(spanOf('2026-01-03', '2025-12-28 10:30')).toBe('2025-12-28 10:30 to 2026-01-03');
});

it('names the numbers and dates that are texts, where a sum leaves them out or a column has real ones', () => {
  const grid = [
    ['Zip', 'Fee', 'Open'],
    ['02139', 60, '12'],
    ['02140', '45.50', '7'],
    ['02141', '£30', 'no'],
  ];
  expect(textNumbersNote(grid, ['SUM(C2:C3)'], { column: 1, row: 1 })).toBe(
    'Numbers stored as text, which no sum counts: B3:B4, C2:C3.',
  );
  const days = [['Day', 'Paid'], ['2026-03-01', '1/3/2026'], ['02/03/2026', '2/3/2026'], ['٣/٣/٢٠٢٦']];
  expect(textNumbersNote(days, [], { column: 1, row: 1 })).toBe(
    'Dates stored as text, which sorting and formulas take for words: A3:A4.',
  );
});

it('knows the days of a CSV file by those that are written like them', () => {
  const rows = [
    'Booked,Paid,Sent,Part',
    '01/02/2026,1/2/2026 9:05,3.4.2026,1/2/2026',
    '13/02/2026,2/28/2026 14:00,,1-2',
  ];
  expect(rowsForWorkbook(rows.join('\n'), false).slice(1)).toEqual([
    ['2026-02-01', '2026-01-02 9:05', '3.4.2026', '1/2/2026'],
    ['2026-02-13', '2026-02-28 14:00', '', '1-2'],
  ]);
});
