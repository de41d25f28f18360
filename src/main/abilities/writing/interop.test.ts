// What other programs make of the files that we write, and we of theirs.
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { findPart, readArchive } from '../../core/archive/read-zip.ts';
import { createWorkbook } from '../documents/workbook/new/create.ts';
import { editWorkbook } from '../documents/workbook/edit.ts';
import { markdownToDocx } from './word/docx.ts';

const host = useFakeHost();

// Debian's own Python, which has the libraries.
const python = (script: string, ...args: string[]) =>
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', script, ...args], { encoding: 'utf8' });

const READ = `
import sys, json, docx, openpyxl
document = docx.Document(sys.argv[1])
cells = [[cell.text for cell in row.cells] for table in document.tables for row in table.rows]
sheet = openpyxl.load_workbook(sys.argv[2]).worksheets[0]
print(json.dumps([cells, [[cell.value for cell in row] for row in sheet.iter_rows()]]))`;

const MAKE = `
import sys, openpyxl
from openpyxl.chart import BarChart, Reference
from openpyxl.styles import Font
book = openpyxl.Workbook()
sheet = book.active
for row in range(1, 4):
    sheet.append([row, "=A%d*2" % row])
sheet["A1"].font = Font(bold=True)
chart = BarChart()
chart.add_data(Reference(sheet, min_col=1, min_row=1, max_row=3))
sheet.add_chart(chart, "D2")
book.save(sys.argv[1])`;

it('are read by other programs, and keep what those wrote', { timeout: 300_000 }, async () => {
  const folder = host().app.paths.temp;
  const inFolder = (name: string) => join(folder, name);
  const text =
    '# Title\n\n3. three\n4. four\n\n> [!TIP] Save.\n\n| Name | Price |\n|---|---|\n| Tea | 4 |\n\n1. one';
  writeFileSync(inFolder('a.docx'), markdownToDocx(text));
  const rows = [
    ['Item', 'Price'],
    ['007', 420.5],
    [true, '=B2*2'],
  ];
  writeFileSync(inFolder('b.xlsx'), await createWorkbook([{ name: 'Q & A', rows }]));
  const read: unknown = JSON.parse(python(READ, inFolder('a.docx'), inFolder('b.xlsx')));
  const table = [
    ['Name', 'Price'],
    ['Tea', '4'],
  ];
  expect(read).toEqual([table, rows]);

  python(MAKE, inFolder('c.xlsx'));
  const foreign = readFileSync(inFolder('c.xlsx'));
  const { bytes } = await editWorkbook(foreign, '', [{ ref: 'A1', value: 50 }]);
  writeFileSync(inFolder('c.xlsx'), bytes);
  const changed = readArchive(foreign).flatMap(({ name, data }) =>
    findPart(readArchive(bytes), name)?.equals(data) ? [] : [name],
  );
  expect(changed.toSorted()).toEqual(['xl/worksheets/sheet1.xml']);

  const profile = `-env:UserInstallation=file://${inFolder('office')}`;
  const convert = (format: string, ...names: string[]) =>
    execFileSync(
      'soffice',
      [profile, '--headless', '--convert-to', format, '--outdir', folder, ...names.map(inFolder)],
      { stdio: 'ignore' },
    );
  convert('csv', 'b.xlsx', 'c.xlsx');
  convert('pdf', 'a.docx');
  expect(readFileSync(inFolder('b.csv'), 'utf8')).toBe('Item,Price\n007,420.5\nTRUE,841\n');
  expect(readFileSync(inFolder('c.csv'), 'utf8')).toBe('50,100\n2,4\n3,6\n');
  const page = execFileSync('pdftotext', ['-layout', inFolder('a.pdf'), '-'], { encoding: 'utf8' });
  expect(page.match(/\d\. \w+/g)).toEqual(['3. three', '4. four', '1. one']);
});
