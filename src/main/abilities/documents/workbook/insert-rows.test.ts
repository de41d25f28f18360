import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { createWorkbook } from './create.ts';
import { editWorkbook } from './edit.ts';
import { readWorkbook } from './read.ts';

const SHEET = 'xl/worksheets/sheet1.xml';

it('puts a row above a total, which then counts it, and moves what refers to the rows below', async () => {
  const rows = [
    ['Item', 'Price', 'Twice'],
    ['Tea', 3, '=B2*2'],
    ['Rice', 4, '=B3*2'],
    ['Total', '=SUM(B2:B3)', '=SUM(C2:C3)'],
  ];
  const other = [['=Bills!B4&" of B4"', '=SUM(Bills!$B$2:$B$3)/Bills!B3', '=B4']];
  const parts = readArchive(
    await createWorkbook([
      { name: 'Bills', rows },
      { name: 'Other', rows: other },
    ]),
  );
  const xml = String(findPart(parts, SHEET))
    .replace('<f>B2*2</f>', '<f t="shared" ref="C2:C3" si="0">B2*2</f>')
    .replace('<f>B3*2</f>', '<f t="shared" si="0"/>')
    .replace(
      '</sheetData>',
      '</sheetData><mergeCells><mergeCell ref="D2:D3"/><mergeCell ref="A4:A5"/></mergeCells>',
    );
  const book = writeArchive(putPart(parts, SHEET, Buffer.from(xml)));

  const edits = [
    { ref: 'A4', value: 'Salt' },
    { ref: 'B4', value: 5 },
    { ref: 'C4', value: '=B4*2' },
  ];
  const { bytes, applied } = await editWorkbook(book, 'Bills', edits, { first: 4, count: 1 });
  expect(applied[0]).toMatchObject({ from: null, to: 'Salt' });
  expect(
    readWorkbook(bytes)
      .sheet.rows.slice(1)
      .map((row) => row.slice(0, 3)),
  ).toEqual([
    ['Tea', 3, 6],
    ['Rice', 4, 8],
    ['Salt', 5, 10],
    ['Total', 12, 24],
  ]);
  expect(readWorkbook(bytes, 'Other').cells.map(({ formula, value }) => [formula, value])).toEqual([
    ['Bills!B5&" of B4"', '12 of B4'],
    ['SUM(Bills!$B$2:$B$4)/Bills!B3', 3],
    ['B4', 0],
  ]);
  expect(String(findPart(readArchive(bytes), SHEET))).toContain(
    '<mergeCell ref="D2:D3"/><mergeCell ref="A5:A6"/>',
  );
});

it('lets rows that take turns in their look go on doing so', async () => {
  const rows = ['Head', 'a', 'b', 'c', 'd', 'e'].map((text, index) => {
    const style = index === 0 ? 3 : 1 + (index % 2);
    return `<row r="${index + 1}"><c r="A${index + 1}" s="${style}" t="str"><v>${text}</v></c><c r="B${index + 1}" s="${style}"><v>1</v></c></row>`;
  });
  const parts = readArchive(await createWorkbook([{ name: 'A', rows: [['x']] }]));
  const xml = String(findPart(parts, SHEET)).replace(/<row.*<\/row>/, rows.join(''));
  const book = writeArchive(putPart(parts, SHEET, Buffer.from(xml)));
  const edits = [{ ref: 'A6', value: 'new' }];
  const { bytes } = await editWorkbook(book, undefined, edits, { first: 6, count: 1 });
  const looks = String(findPart(readArchive(bytes), SHEET)).matchAll(/r="A\d" s="(\d)"/g);
  expect(Array.from(looks, ([, style]) => style)).toEqual(['3', '2', '1', '2', '1', '2', '1']);
});
