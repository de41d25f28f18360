import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import { copiedFormula } from './book.ts';
import type { CellValue } from '../cells.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook } from '../edit.ts';
import { readWorkbook } from '../read.ts';

const SHEET = 'xl/worksheets/sheet1.xml';
const HOURS = [
  ['Day', 'Hours', 'Pay'],
  ['Mon', 7.5, '=B2*25.1'],
  ['007', 3, '=B3*25.1'],
  ['Total', '=SUM(B2:B3)', '=SUM(C2:C3)'],
];
const rowsOf = (bytes: Buffer, sheet?: string) => readWorkbook(bytes, sheet).sheet.rows;

/** The workbook as another program might have left it. */
function rewritten(book: Buffer, part: string, change: (xml: string) => string): Buffer {
  const parts = readArchive(book);
  return writeArchive(putPart(parts, part, Buffer.from(change(String(findPart(parts, part))))));
}

const partOf = (book: Buffer, part = SHEET) => String(findPart(readArchive(book), part));

async function edited(book: Buffer, ref: string, value: CellValue): Promise<Buffer> {
  return (await editWorkbook(book, undefined, [{ ref, value }])).bytes;
}

it('stores what formulas give, and keeps it right when a cell changes', async () => {
  const more = [
    ['=Hours!C4/3', '=IF(Hours!B4>10,"much","little")', '=Hours!B4>10', '=1/0', '=TEXT(1,"0.0")&" <b>"'],
  ];
  const book = await createWorkbook([
    { name: 'Hours', rows: HOURS },
    { name: 'It’s & more', rows: more },
  ]);
  expect(rowsOf(book).map((row) => row.slice(1))).toEqual([
    ['Hours', 'Pay'],
    [7.5, 188.25],
    [3, 3 * 25.1],
    [10.5, 188.25 + 3 * 25.1],
  ]);
  expect(rowsOf(book, 'It’s & more')).toEqual([
    [(188.25 + 3 * 25.1) / 3, 'much', true, '#DIV/0!', '1.0 <b>'],
  ]);

  const changed = await edited(book, 'B2', 1);
  expect(rowsOf(changed)[3]?.slice(1)).toEqual([4, 25.1 + 3 * 25.1]);
  expect(rowsOf(changed, 'It’s & more')[0]?.[1]).toBe('little');
});

it('leaves out what it cannot calculate for certain, and whatever takes that', async () => {
  const rows = [
    ['Done'],
    ['=IFERROR(GETPIVOTDATA(A1),5)'],
    ['=A2+1'],
    ['=COUNTIF(A1:A9,"<>Done")'],
    ['=LEN(A1)'],
  ];
  const book = await createWorkbook([{ name: 'A', rows }]);
  expect(rowsOf(book).flat()).toEqual(['Done', null, null, null, 4]);
});

it('works through lists row by row, as a spreadsheet program does', async () => {
  const rows = [
    ['a', 10, '2026-01-05'],
    ['b', 20, '2026-02-05'],
    ['a', 30, '2026-01-09'],
    ['', 'none'],
  ];
  const results: readonly (readonly [formula: string, result: CellValue])[] = [
    ['SUMPRODUCT(--(A1:A3="a"),B1:B3)', 40],
    ['SUMPRODUCT(--(MONTH(C1:C3)=1),B1:B3)+1', 41],
    ['SUMPRODUCT((A1:A4<>"")/COUNTIF(A1:A4,A1:A4&""))', 2],
    ['SUMPRODUCT(--ISNUMBER(B1:B4),ROW(B1:B4))', 6],
    ['MAX(IF(A1:A3="a",B1:B3))', 30],
    ['B1:B3*2', null],
    ['--(B1>5)', 1],
    ['2--3', 5],
    ['COUNTIFS(A1:A4,A1,B1:B4,">10")', 1],
  ];
  const book = await createWorkbook([
    { name: 'A', rows: [...rows, ...results.map(([text]) => [`=${text}`])] },
  ]);
  expect(
    rowsOf(book)
      .slice(rows.length)
      .map(([result]) => result),
  ).toEqual(results.map(([, result]) => result));
  // Without the mark, Excel would compare one row only.
  expect(partOf(book)).toContain('<f t="array" ref="A9">MAX(');
  expect(rowsOf(await edited(book, 'B3', 50)).at(rows.length)?.[0]).toBe(60);
});

it.each([
  ['by a filter', '<autoFilter ref="A1:B4"><filterColumn colId="0"/></autoFilter>', 30.5],
  ['by hand', '', 38],
])('leaves rows out of SUBTOTAL that are hidden %s', async (_, filter, sum) => {
  const book = rewritten(await createWorkbook([{ name: 'Hours', rows: HOURS }]), SHEET, (xml) =>
    xml
      .replace(/<row (?=[^>]*r="2")/, '<row hidden="1" ')
      .replace(/<autoFilter[^>]*>/, '')
      .replace('</sheetData>', `</sheetData>${filter}`),
  );
  const edits = [
    { ref: 'B3', value: 30.5 },
    { ref: 'E1', value: '=SUBTOTAL(9,B2:B3)' },
    { ref: 'F1', value: '=SUBTOTAL(109,B2:B3)' },
  ];
  const { bytes } = await editWorkbook(book, undefined, edits);
  expect(rowsOf(bytes)[0]?.slice(4)).toEqual([sum, 30.5]);
});

it('counts nothing twice where a sum of all blocks leaves out their subtotals', async () => {
  const rows = [[1], [2], ['=SUBTOTAL(9,A1:A2)'], [3], ['=SUBTOTAL(9,A4:A4)'], ['=SUBTOTAL(9,A1:A5)']];
  const book = await edited(await createWorkbook([{ name: 'Plan', rows }]), 'A4', 5);
  expect(rowsOf(book).flat()).toEqual([1, 2, 3, 5, 5, 8]);
});

it('names newer functions in the file as Excel does, and to people without that', async () => {
  const formulas = [
    'IFS(A1>30,"IFS(",TRUE,2)',
    'SUM(FILTER(A1:A1,A1:A1>1))',
    'LET(x,A1*2,x+1)',
    'IF(A1>1,2,3)',
  ];
  const book = await createWorkbook([{ name: 'A', rows: [[36], formulas.map((text) => `=${text}`)] }]);
  expect(Array.from(partOf(book).matchAll(/<f[^>]*>([^<]*)/g), ([, text]) => text)).toEqual([
    '_xlfn.IFS(A1&gt;30,&quot;IFS(&quot;,TRUE,2)',
    'SUM(_xlfn._xlws.FILTER(A1:A1,A1:A1&gt;1))',
    '_xlfn.LET(_xlpm.x,A1*2,_xlpm.x+1)',
    'IF(A1&gt;1,2,3)',
  ]);
  expect(readWorkbook(book).cells.flatMap(({ formula }) => formula ?? [])).toEqual(formulas);
  expect(rowsOf(await edited(book, 'A1', 20))[1]?.[0]).toBe(2);
});

/** The first sheet with "Prices" beside it, as a file that is linked. */
function linked(book: Buffer): Buffer {
  const link =
    '<externalLink><externalBook><sheetNames><sheetName val="Prices"/></sheetNames><sheetDataSet><sheetData sheetId="0"><row r="2"><cell r="B2"><v>4.5</v></cell></row></sheetData></sheetDataSet></externalBook></externalLink>';
  const withLink = rewritten(
    rewritten(book, 'xl/workbook.xml', (xml) =>
      xml.replace(
        '</sheets>',
        '</sheets><externalReferences><externalReference r:id="x"/></externalReferences>',
      ),
    ),
    'xl/_rels/workbook.xml.rels',
    (xml) => xml.replace('</Rel', '<Relationship Id="x" Type="t/externalLink" Target="link1.xml"/></Rel'),
  );
  return writeArchive([...readArchive(withLink), { name: 'xl/link1.xml', data: Buffer.from(link) }]);
}

it('keeps the results of links, lists in braces and cells that are only told of, and says which it cannot', async () => {
  const rows: CellValue[][] = [
    [3, 'paid', "=A1*'[1]Prices'!$B$2", 13.5],
    [1, '', '=SUM(LARGE(A1:A4,{1,2}))', 7],
    [4, 'open', '=INDIRECT("A"&3)+1', 5],
    [2, 5, '=SUMIF(B1:B4,"<>paid",A1:A4)', 7],
    [null, null, '=COUNTIF(B:B,"<>")&TEXT(A1/8,"0.00")&" "&ROUND(A1*0.335,2)', '30.38 1.01'],
    [null, null, '=[1]Prices!B2', 4.5],
    [null, null, '=CUBEVALUE(A1)', 8],
  ];
  const written = rows.map(([number = null, text = null, formula = null]) => [number, text, formula]);
  const stored = rows.map((row) => row[3]);
  const book = rewritten(linked(await createWorkbook([{ name: 'A', rows: written }])), SHEET, (xml) =>
    xml.replace(/<c r="C(\d)"[^<>]*>(<f>.*?<\/f>)(?:<v>[^<]*<\/v>)?/g, (_, row: string, formula: string) => {
      const result = stored[Number(row) - 1];
      return `<c r="C${row}"${typeof result === 'string' ? ' t="str"' : ''}>${formula}<v>${result}</v>`;
    }),
  );
  const elsewhere = await editWorkbook(book, undefined, [{ ref: 'F1', value: 1 }]);
  expect(rowsOf(elsewhere.bytes).map((row) => row[2])).toEqual(stored);
  expect(elsewhere.cautions).toEqual([]);
  const { bytes, cautions } = await editWorkbook(book, undefined, [{ ref: 'A1', value: 9 }]);
  expect(rowsOf(bytes).map((row) => row[2])).toEqual([40.5, 13, 5, 7, '31.13 3.02', 4.5, null]);
  expect(cautions).toEqual([expect.stringContaining(': A!C7.')]);
});

it('touches no formula that a change does not reach, nor the workbook’s settings', async () => {
  const rows = [[1, '=A1*2', 5, '=C1*2'], ['=SUM(A1:C1)']];
  const plain = await createWorkbook([{ name: 'A', rows }]);
  const manual = rewritten(plain, 'xl/workbook.xml', (xml) =>
    xml.replace(/<calcPr[^>]*>/, '<calcPr calcId="191029" calcMode="manual" iterate="1"/>'),
  );
  // Another program came to 99 there, whatever the reason.
  const book = rewritten(manual, SHEET, (xml) => xml.replace('<v>10</v>', '<v>99</v>'));
  const changed = await edited(book, 'A1', 2);
  expect(rowsOf(changed)).toEqual([
    [2, 4, 5, 99],
    [11, null, null, null],
  ]);
  expect(partOf(changed, 'xl/workbook.xml')).toContain(
    '<calcPr calcId="191029" calcMode="manual" iterate="1" fullCalcOnLoad="1"/>',
  );
  expect(partOf(await edited(book, 'F9', 2), 'xl/workbook.xml')).toBe(partOf(book, 'xl/workbook.xml'));
});

it('stores no new result where it did not come to the old one, nor what takes that', async () => {
  const book = rewritten(
    await createWorkbook([{ name: 'A', rows: [[1, '=A1*2', '=B1+1', '=A1+1']] }]),
    SHEET,
    (xml) => xml.replace('<v>2</v>', '<v>7</v>').replace('<v>3</v>', '<v>8</v>'),
  );
  expect(rowsOf(await edited(book, 'A1', 2))).toEqual([[2, null, null, 3]]);
});

it('calculates with names and tables as with the cells that they stand for', async () => {
  const rows = [
    ['Price', 'Gross'],
    [100, '=Sales[[#This Row],[Price]]*Factor'],
    [200, '=Sales[[#This Row],[Price]]*Factor'],
    ['=SUM(Sales[Gross])', 1.5],
  ];
  const book = rewritten(await createWorkbook([{ name: 'A', rows }]), 'xl/workbook.xml', (xml) =>
    xml.replace(
      '</sheets>',
      '</sheets><definedNames><definedName name="Factor">A!$B$4</definedName></definedNames>',
    ),
  );
  const table =
    '<table displayName="Sales" ref="A1:B3"><tableColumns><tableColumn name="Price"/><tableColumn name="Gross"/></tableColumns><x14:table altText="Sales"/></table>';
  const links =
    '<Relationships><Relationship Id="a" Type="http://x/table" Target="../tables/table1.xml"/></Relationships>';
  const whole = writeArchive([
    ...readArchive(book),
    { name: 'xl/tables/table1.xml', data: Buffer.from(table) },
    { name: 'xl/worksheets/_rels/sheet1.xml.rels', data: Buffer.from(links) },
  ]);
  const changed = await edited(whole, 'A2', 10);
  expect(rowsOf(changed).slice(1)).toEqual([
    [10, 15],
    [200, null],
    [315, 1.5],
  ]);
  expect(rowsOf(await edited(changed, 'B4', 2)).slice(1)).toEqual([
    [10, 20],
    [200, 400],
    [420, 2],
  ]);
  expect(rowsOf(await edited(changed, 'A9', 'Checked'))[3]).toEqual([315, 1.5]);
});

it('takes no time for cells that do not end', async () => {
  const book = rewritten(await createWorkbook([{ name: 'A', rows: [[1, '=A1+1']] }]), SHEET, (xml) =>
    xml.replace('</sheetData>', `${'<c r="B1">'.repeat(100_000)}</sheetData>`),
  );
  expect(rowsOf(await edited(book, 'A1', 2))[0]).toEqual([2, 3]);
}, 10_000);

it('reads a formula that is written once for several cells', async () => {
  expect(copiedFormula(`B2*$C$1+LOG10(B2)&"B2"&'B2'!B2`, 'D2', 'E4')).toBe(`C4*$C$1+LOG10(C4)&"B2"&'B2'!C4`);
  expect(copiedFormula('SUM(B:B)/SUM($B:$B)+SUM(2:$3)', 'D2', 'E4')).toBe('SUM(C:C)/SUM($B:$B)+SUM(4:$3)');
  expect(copiedFormula('SUM(Sales[[Q1]:[Q4]])*Sales[Q1]*B2', 'D2', 'D3')).toBe(
    'SUM(Sales[[Q1]:[Q4]])*Sales[Q1]*B3',
  );
  const rows = [[1], [2, '=A2*2'], [3, '=A3*2']];
  const book = rewritten(await createWorkbook([{ name: 'A', rows }]), SHEET, (xml) =>
    xml
      .replace('<f>A2*2</f>', '<f t="shared" ref="B2:B3" si="0">A2*2</f>')
      .replace('<f>A3*2</f>', '<f t="shared" si="0"/>'),
  );
  expect(rowsOf(await edited(book, 'A3', 5))).toEqual([
    [1, null],
    [2, 4],
    [5, 10],
  ]);
});

it('names the results that have become errors with their causes, and gives a long one its room', async () => {
  const rows = [
    ['Item', 'Price', 'Sum'],
    ['Tea', '€4.50', '=B2*2'],
    ['Best', '=INDEX(A1:A2,2)', '=C2+1'],
  ];
  const book = await createWorkbook([{ name: 'A', rows }]);
  expect(rowsOf(book)[2]).toEqual(['Best', 'Tea', 10]);
  const { bytes, cautions } = await editWorkbook(book, undefined, [{ ref: 'B2', value: 'ask' }]);
  expect(cautions.join()).toContain(': C2 is #VALUE! (B2 is the text "ask").');
  const widthOf = (of: Buffer) => Number(/<col min="3" max="3" width="([\d.]+)"/.exec(partOf(of))?.[1]);
  expect(widthOf(bytes)).toBe(widthOf(book));
  expect(widthOf(await edited(book, 'B2', 4_500_000))).toBeGreaterThan(widthOf(book));
});
