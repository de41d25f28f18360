import { execFileSync } from 'node:child_process';
import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook } from '../edit.ts';
import { readWorkbook } from '../read.ts';
import { showSheet } from '../show.ts';
import { swapOf } from './swapped-cells.ts';

const SHEET = 'xl/worksheets/sheet1.xml';
const rows = [
  ['What we spent'],
  [],
  ['Thing', 'Planned', 'Spent', 'Left'],
  ['Rent', 900, 950, '=B4-C4'],
  ['Food', 400, 320, '=B5-C5'],
  ['Total', '=SUM(B4:B5)', '=SUM(C4:C5)', '=B6-C6'],
];

async function swapped(places: string[][], change = (xml: string) => xml) {
  const made = readArchive(await createWorkbook([{ name: 'A', rows }]));
  const sheet = change(String(findPart(made, SHEET)));
  const book = writeArchive(putPart(made, SHEET, Buffer.from(sheet)));
  const { bytes } = await editWorkbook(book, 'A', [], { swaps: places.map(swapOf) });
  const { sheet: read, cells } = readWorkbook(bytes);
  const formulas = Object.fromEntries(cells.flatMap(({ ref, formula }) => (formula ? [[ref, formula]] : [])));
  return { rows: read.rows, formulas, xml: String(findPart(readArchive(bytes), SHEET)) };
}

it('swaps whole columns from their headings down, with what is made of them', async () => {
  const withLinks = (xml: string) =>
    xml
      .replace(
        /<cols>.*<\/cols>/,
        '<cols><col min="1" max="2" width="30"/><col min="3" max="9" width="11"/></cols>',
      )
      .replace('<pageSetup', '<hyperlinks><hyperlink ref="C5" location="x"/></hyperlinks><pageSetup');
  const { rows: now, formulas, xml } = await swapped([['A', 'C']], withLinks);
  expect(now).toEqual([
    ['What we spent', null, null, null],
    [null, null, null, null],
    ['Spent', 'Planned', 'Thing', 'Left'],
    [950, 900, 'Rent', -50],
    [320, 400, 'Food', 80],
    [1270, 1300, 'Total', 30],
  ]);
  expect(formulas).toMatchObject({ A6: 'SUM(A4:A5)', D4: 'B4-A4' });
  expect(xml).toContain('<hyperlink ref="A5"');
  expect(xml).toContain(
    '<col min="1" max="1" width="11"/><col min="2" max="2" width="30"/><col min="3" max="3" width="30"/>',
  );
});

it('swaps single cells, whose rows then count with what stands in them', async () => {
  const { rows: now, formulas } = await swapped([
    ['B4', 'B5'],
    ['C4', 'C9'],
  ]);
  expect(now.slice(3)).toEqual([
    ['Rent', 400, null, 400],
    ['Food', 900, 320, 580],
    ['Total', 1300, 320, 980],
    [null, null, null, null],
    [null, null, null, null],
    [null, null, 950, null],
  ]);
  expect(formulas).toMatchObject({ D4: 'B4-C4', C6: 'SUM(C4:C5)' });
});

it('names what it cannot swap', async () => {
  expect(() => swapOf(['B3', 'C3:C4'])).toThrow('two places of the same size');
  await expect(swapped([['B4:C4', 'C4:D4']])).rejects.toThrow('lie over each other');
  const joined = (xml: string) =>
    xml.replace('</sheetData>', '</sheetData><mergeCells count="1"><mergeCell ref="B5:C5"/></mergeCells>');
  await expect(swapped([['C', 'D']], joined)).rejects.toThrow('B5:C5 are joined');
  expect((await swapped([['B', 'C']], joined)).rows[4]).toEqual(['Food', 400, 320, 80]);
});

const ROTA = `
import io, sys, openpyxl
from openpyxl.comments import Comment
from openpyxl.styles import Border, Font, PatternFill, Side
from openpyxl.worksheet.table import Table
book = openpyxl.Workbook()
sheet = book.active
for row in [["Day", "Early", "Late"], ["Mon", "Anna", "Ben"], ["Tue", "Carl", "Dora"]]:
    sheet.append(row)
sheet["B2"].fill = PatternFill("solid", fgColor="FFC7CE")
sheet["B2"].border = Border(left=Side(style="thick"))
sheet["B2"].comment = Comment("Asked to change", "Mia")
sheet["C3"].font = Font(color="FF0000")
sheet.add_table(Table(displayName="Rota", ref="A1:C3"))
made = io.BytesIO()
book.save(made)
sys.stdout.buffer.write(made.getvalue())`;

it("moves colours, notes and a table's columns along, and shows them to the agent", async () => {
  const rota = execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', ROTA]);
  const area = { file: '', range: '', maxRows: 9 };
  expect(showSheet(rota, area).marks).toBe(
    'Colours: light red B2; red text C3\n\nNotes: B2 "Asked to change"',
  );
  const swaps = [swapOf(['B2', 'C3']), swapOf(['B', 'C'])];
  const { bytes } = await editWorkbook(rota, '', [], { swaps });
  expect(showSheet(bytes, area)).toMatchObject({
    marks: 'Colours: red text C2; light red B3\n\nNotes: B3 "Asked to change"',
    table: expect.stringMatching(/Day \| Late \| Early[^]*Mon \| Ben \| Dora[^]*Tue \| Anna \| Carl/),
  });
  const parts = readArchive(bytes);
  expect(String(findPart(parts, 'xl/tables/table1.xml'))).toMatch(/"Day".*"Late".*"Early"/);
  await expect(editWorkbook(rota, '', [], { swaps: [swapOf(['C', 'E'])] })).rejects.toThrow(
    'would lose a heading',
  );
});
