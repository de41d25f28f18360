import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { movedFormula, withStoredResults } from './calculate.ts';
import { createWorkbook } from './create.ts';
import { editWorkbook } from './edit.ts';
import { readWorkbook } from './read.ts';

const HOURS = [
  ['Day', 'Hours', 'Pay'],
  ['Mon', 7.5, '=B2*25.1'],
  ['007', 3, '=B3*25.1'],
  ['Total', '=SUM(B2:B3)', '=SUM(C2:C3)'],
];
const rowsOf = (bytes: Buffer, sheet?: string) => readWorkbook(bytes, sheet).sheet.rows;

it('stores what formulas give, and keeps it right when a cell changes', async () => {
  const more = [
    ['=Hours!C4/3', '=IF(Hours!B4>10,"much","little")', '=Hours!B4>10', '=1/0', '=TEXT(1,"0.0")&" <b>"'],
  ];
  const book = await withStoredResults(
    createWorkbook([
      { name: 'Hours', rows: HOURS },
      { name: 'It’s & more', rows: more },
    ]),
  );
  expect(rowsOf(book).map((row) => row.slice(1))).toEqual([
    ['Hours', 'Pay'],
    [7.5, 188.25],
    [3, 3 * 25.1],
    [10.5, 188.25 + 3 * 25.1],
  ]);
  expect(rowsOf(book, 'It’s & more')).toEqual([[(188.25 + 3 * 25.1) / 3, 'much', true, null, '1.0 <b>']]);

  const edited = await withStoredResults(editWorkbook(book, 'Hours', [{ ref: 'B2', value: 1 }]).bytes);
  expect(rowsOf(edited)[3]?.slice(1)).toEqual([4, 25.1 + 3 * 25.1]);
  expect(rowsOf(edited, 'It’s & more')[0]?.[1]).toBe('little');
  expect(readWorkbook(edited).outOfDate).toBe(false);
});

it.each(['=IFERROR(GETPIVOTDATA(A1),5)', '=SUM([1]Sheet1!A1)'])(
  'stores nothing where it cannot be certain: %s',
  async (formula) => {
    const book = createWorkbook([{ name: 'A', rows: [[1], [formula], ['=A1+1']] }]);
    expect(await withStoredResults(book)).toBe(book);
    const edited = await withStoredResults(editWorkbook(book, 'A', [{ ref: 'A1', value: 2 }]).bytes);
    expect(readWorkbook(edited).outOfDate).toBe(true);
  },
);

it('takes no time for cells that do not end', async () => {
  const parts = readArchive(createWorkbook([{ name: 'A', rows: [['=1+1']] }]));
  const path = 'xl/worksheets/sheet1.xml';
  const xml = String(findPart(parts, path)).replace(
    '</sheetData>',
    `${'<c r="B1">'.repeat(100_000)}</sheetData>`,
  );
  const book = await withStoredResults(writeArchive(putPart(parts, path, Buffer.from(xml))));
  expect(rowsOf(book)[0]?.[0]).toBe(2);
}, 10_000);

it('reads a formula that is written once for several cells', async () => {
  expect(movedFormula(`B2*$C$1+LOG10(B2)&"B2"&'B2'!B2`, 'D2', 'E4')).toBe(`C4*$C$1+LOG10(C4)&"B2"&'B2'!C4`);
  const parts = readArchive(createWorkbook([{ name: 'A', rows: [[1], [2, '=A2*2'], [3, '=A3*2']] }]));
  const path = 'xl/worksheets/sheet1.xml';
  const xml = String(findPart(parts, path))
    .replace('<f>A2*2</f>', '<f t="shared" ref="B2:B3" si="0">A2*2</f><v>9</v>')
    .replace('<f>A3*2</f>', '<f t="shared" si="0"/><v>9</v>');
  const book = await withStoredResults(writeArchive(putPart(parts, path, Buffer.from(xml))));
  expect(rowsOf(book)).toEqual([
    [1, null],
    [2, 4],
    [3, 6],
  ]);
});
