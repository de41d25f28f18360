import { execFileSync } from 'node:child_process';
import { expect, it } from 'vitest';
import { findPart, putPart, readArchive } from '../../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../../core/archive/zip.ts';
import { createWorkbook } from '../new/create.ts';
import { editWorkbook } from '../edit.ts';
import { readWorkbook } from '../read.ts';
import { showSheet } from '../show.ts';
import { parseRange, type CellRange } from '../references.ts';

const SHEET = 'xl/worksheets/sheet1.xml';
const areaOf = (text: string): CellRange => parseRange(text) ?? expect.unreachable();
const by = (column: number, isDescending = false) => [{ column, isDescending }];

it('sorts rows whole, and what is made of them stays right', async () => {
  const rows = [
    ['Dog', 'Minutes', 'Price', 'Beside'],
    ['Rex', 60, '=B2*2', 'one'],
    ['Ada', 30, '=B3*2', 'two'],
    ['Bo', 45, '=B4*2', 'three'],
    ['Total', '=SUM(B2:B4)', '=SUM(C2:C4)'],
    ['Rex costs', '=C2'],
  ];
  const made = readArchive(await createWorkbook([{ name: 'Walks', rows }]));
  const xml = String(findPart(made, SHEET))
    .replace('<row r="2">', '<row r="2" ht="40" customHeight="1">')
    .replace('</sheetData>', '</sheetData><mergeCells count="1"><mergeCell ref="A5:A5"/></mergeCells>')
    .replace('<pageSetup', '<hyperlinks><hyperlink ref="A3" location="x"/></hyperlinks><pageSetup');
  const book = writeArchive(putPart(made, SHEET, Buffer.from(xml)));

  const { bytes } = await editWorkbook(book, 'Walks', [], { sort: { range: areaOf('A2:C4'), by: by(2) } });
  expect(readWorkbook(bytes).sheet.rows.slice(1)).toEqual([
    ['Ada', 30, 60, 'one'],
    ['Bo', 45, 90, 'two'],
    ['Rex', 60, 120, 'three'],
    ['Total', 135, 270, null],
    ['Rex costs', 120, null, null],
  ]);
  const sorted = String(findPart(readArchive(bytes), SHEET));
  expect(sorted).toContain('<hyperlink ref="A2"');
  expect(sorted).toContain('<f>C4</f>');

  const whole = await editWorkbook(book, 'Walks', [], { sort: { range: areaOf('A2:D4'), by: by(1, true) } });
  expect(
    readWorkbook(whole.bytes)
      .sheet.rows.slice(1, 4)
      .map(([name]) => name),
  ).toEqual(['Rex', 'Bo', 'Ada']);
  const again = await editWorkbook(whole.bytes, 'Walks', [], { sort: { range: areaOf('A2:D4'), by: by(1) } });
  expect(String(findPart(readArchive(again.bytes), SHEET))).toContain('<row r="4" ht="40" customHeight="1">');
});

it('refuses to sort what counts with the row above, or is joined over several', async () => {
  const rows = [
    ['Paid', 'Balance'],
    [5, '=A2'],
    [3, '=B2+A3'],
  ];
  const sort = { range: areaOf('A2:B3'), by: by(1) };
  const book = await createWorkbook([{ name: 'A', rows }]);
  await expect(editWorkbook(book, 'A', [], { sort })).rejects.toThrow(
    'B3 counts with other rows of the list (B2)',
  );
  const parts = readArchive(await createWorkbook([{ name: 'A', rows: [['a'], [2, 1], [1, 1]] }]));
  const xml = String(findPart(parts, SHEET)).replace(
    '</sheetData>',
    '</sheetData><mergeCells count="1"><mergeCell ref="B2:B3"/></mergeCells>',
  );
  const joined = writeArchive(putPart(parts, SHEET, Buffer.from(xml)));
  await expect(editWorkbook(joined, 'A', [], { sort })).rejects.toThrow('B2:B3 are joined over several rows');
});

const ROTA = `
import io, sys, openpyxl
from openpyxl.comments import Comment
from openpyxl.styles import Font, PatternFill
book = openpyxl.Workbook()
sheet = book.active
for row in [["Day", "Early", "Late"], ["Tue", "Anna", "Ben"], ["Mon", "Carl", "Dora"]]:
    sheet.append(row)
sheet["B2"].fill = PatternFill("solid", fgColor="FFC7CE")
sheet["B2"].comment = Comment("Asked to change", "Mia")
sheet["C3"].font = Font(color="FF0000")
sheet.row_dimensions[3].hidden = sheet.column_dimensions["B"].hidden = True
made = io.BytesIO()
book.save(made)
sys.stdout.buffer.write(made.getvalue())`;

it('moves colours, notes and hidden rows along, and shows them to the agent', async () => {
  const rota = execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', ROTA]);
  const area = { file: '', range: '', maxRows: 9 };
  expect(showSheet(rota, area).marks).toBe(
    'Colours: #FFC7CE B2; #FF0000 text C3\n\nNotes: B2 "Asked to change"\n\nHidden from the person: rows 3 and columns B',
  );
  const { bytes } = await editWorkbook(rota, '', [], { sort: { range: areaOf('A2:C3'), by: by(1) } });
  expect(showSheet(bytes, area).marks).toBe(
    'Colours: #FF0000 text C2; #FFC7CE B3\n\nNotes: B3 "Asked to change"\n\nHidden from the person: rows 2 and columns B',
  );
});
