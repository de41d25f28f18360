// What the tools do with the file itself where there is no Office, and what other programs find in it.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync } from 'node:fs';
import { afterEach, expect, it, test } from 'vitest';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { toolContext } from '../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { ToolContext } from '../../agent/tools/tool.ts';
import { stopDocuments } from '../documents/register.ts';
import { createWorkbook } from '../documents/workbook/new/create.ts';
import { stopWriting } from '../writing/register.ts';
import { officeToolSpecs } from './tools.ts';

useFakeHost({ os: 'linux' });
afterEach(() => {
  stopWriting();
  return stopDocuments();
});

async function call(name: string, args: UnknownRecord, context: Partial<ToolContext> = {}) {
  const tool = officeToolSpecs.find((each) => each.name === name)!;
  return tool.run(args, toolContext({ confirmFile: async () => true, ...context }));
}

// Debian's own Python, which has the libraries.
const python = (script: string, ...args: string[]): unknown =>
  JSON.parse(execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', script, ...args], { encoding: 'utf8' }));

const PARAGRAPHS = `
import sys, json, docx
def list_of(paragraph):
    found = paragraph._p.xpath("w:pPr/w:numPr/w:numId/@w:val")
    return int(found[0]) if found else False
document = docx.Document(sys.argv[1])
print(json.dumps([[p.style.name, p.text, list_of(p)] for p in document.paragraphs]))`;
const CELLS = `
import sys, json, openpyxl
book = openpyxl.load_workbook(sys.argv[1])
print(json.dumps([[[cell.value for cell in row] for row in sheet.iter_rows()] for sheet in book]))`;

it('creates a Word document that says exactly what it was given', async () => {
  const texts = ['Plan *A*', 'First # steps', '1. Buy 2 * 3 [x]_y_', 'Pay a == b == c', '- `last`\nline'];
  const styles = ['Title', 'Heading 2', 'List Number', 'List Number', undefined];
  const paragraphs = texts.map((text, index) => ({ text, style: styles[index], bold: index === 4 }));
  const path = inHome('plan.docx');
  const made = await call('office.word', { action: 'create', path, paragraphs });
  expect(made).toMatchObject({
    text: 'Word is only on Windows, so Dorvane built plan.docx itself and read it back: all 5 paragraph(s) are in it.',
    file: { name: 'plan.docx' },
    readBack: { claim: '5 paragraph(s) are in plan.docx, read back from the file' },
  });
  // The two numbered ones belong to one list.
  const numbered = [false, false, 2, 2, false];
  const looks = ['Title', 'Heading 2', 'List Number', 'List Number', 'Normal'];
  const expected = texts.map((text, index) => [looks[index], text, numbered[index]]);
  expect(python(PARAGRAPHS, path)).toEqual(expect.arrayContaining(expected));
  expect((await call('office.word', { path })).text).toMatch(
    /^plan\.docx \(\d+ words, read from the file; Word is only on/,
  );
  expect((await call('office.word', { action: 'create', path, text: 'a' })).text).toContain(
    'already exists, and Word is',
  );
  expect((await call('office.word', { action: 'format', path, find: 'a' })).text).toContain(
    'say what to change: bold',
  );
});

const REPLACED = `
import sys, json, docx
document = docx.Document(sys.argv[1])
print(json.dumps([[[run.text, bool(run.bold)] for run in p.runs] for p in document.paragraphs]
  + [document.sections[0].header.paragraphs[0].text]))`;
const LEASE = `
import sys, docx
document = docx.Document()
rent = document.add_paragraph("The rent is ")
rent.add_run("90").bold = True
rent.add_run("0 eu").bold = True
rent.add_run("ros a month, due on the 1st.")
document.add_paragraph("Nora’s rent is 900 EUROS & no more.")
document.sections[0].header.paragraphs[0].text = "900 euros"
document.save(sys.argv[1])`;

it('names the longer words that a replaced one was a part of', async () => {
  const path = inHome('letter.docx');
  const text = 'Dear Anna, Ann comes. سيصل أحمد، فاكتب لأحمد.';
  await call('office.word', { action: 'create', path, paragraphs: [{ text }] });
  const replace = async (find: string, by: string) =>
    (await call('office.word', { action: 'replace', path, find, replace: by })).text;
  expect(await replace('Ann', 'Sara')).toContain('mend those that read wrong: "Saraa". The previous');
  expect(await replace('أحمد', 'خالد')).toContain('"لخالد"');
  expect(await replace('comes', 'goes')).not.toContain('longer words');
  expect(await replace('Sara goes', 'sara Goes')).not.toContain('other letters');
});

it('replaces and adds text in a Word document, and leaves its look', async () => {
  const path = inHome('lease.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', LEASE, path]);
  const before = readFileSync(path);
  const replace = (find: string, by: string, more: UnknownRecord = {}) =>
    call('office.word', { action: 'replace', path, find, replace: by, ...more });
  expect((await replace('901 euros', 'x')).text).toContain('was not in the document, so nothing');
  expect(readFileSync(path).equals(before)).toBe(true);
  expect((await replace('900 euros', '950 <euros>')).text).toMatch(
    /"900 euros" was replaced 2 time\(s\), and its look and all else stayed\. "900 euros" also stands there 1 time\(s\) in other letters.*copied to/,
  );
  expect((await replace("nora's rent", 'It')).ok).toBe(true);
  expect(python(REPLACED, path)).toEqual([
    [
      ['The rent is ', false],
      ['950', true],
      [' <euros>', true],
      [' a month, due on the 1st.', false],
    ],
    [['It is 900 EUROS & no more.', false]],
    '950 <euros>',
  ]);

  const paragraphs = [
    { text: 'Pets <are> welcome.' },
    { text: 'Signed', style: 'Heading 1' },
    { text: 'تم' },
  ];
  expect((await call('office.word', { action: 'append', path, paragraphs })).text).toContain(
    '3 paragraph(s) were added at the end, and its look',
  );
  expect(python(PARAGRAPHS, path)).toEqual([
    expect.anything(),
    expect.anything(),
    ['Normal', 'Pets <are> welcome.', false],
    ['Heading 1', 'Signed', false],
    ['Normal', 'تم', false],
  ]);
  const unknown = { action: 'append', path, paragraphs: [{ text: 'a', style: 'Fancy' }] };
  expect((await call('office.word', unknown)).text).toContain('has no style "Fancy"');
  const declines = { confirmFile: async () => false };
  const asked = { action: 'replace', path, find: 'It', replace: 'x' };
  expect((await call('office.word', asked, declines)).text).toContain('declined');
});

const TRACKED = `
import sys, docx
document = docx.Document()
document.add_paragraph("Payment is due in 30 days.")
tracking = document.settings.element.makeelement(docx.oxml.ns.qn("w:trackRevisions"), {})
document.settings.element.insert(0, tracking)
document.save(sys.argv[1])`;

it('says that a change is not marked in a document that tracks changes', async () => {
  const path = inHome('contract.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', TRACKED, path]);
  const args = { action: 'replace', path, find: '30', replace: '45' };
  expect((await call('office.word', args)).text).toContain('tracks changes, and this one is not marked');
});

const PACKING = `
import sys, docx
document = docx.Document()
document.add_heading("Packing list", 1)
for point in ["Sleeping bag", "Mat"]: document.add_paragraph(point, style="List Bullet")
document.save(sys.argv[1])`;

it('goes on with a list, in its middle and at its end, and with text below a heading', async () => {
  const path = inHome('packing.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', PACKING, path]);
  const change = (args: UnknownRecord) => call('office.word', { path, ...args });
  await change({ action: 'replace', find: 'Sleeping bag', replace: 'Sleeping bag\n\nTorch' });
  await change({ action: 'append', paragraphs: ['Tent', 'Radio'] });
  // The point goes with its text.
  await change({ action: 'replace', find: 'Radio', replace: '' });
  const clothes = [{ text: 'Clothes', style: 'Heading 1' }, 'Socks'];
  await change({ action: 'append', after: 'Tent', paragraphs: clothes });
  await change({ action: 'append', paragraphs: [{ text: 'Food', style: 'Heading 1' }] });
  await change({ action: 'append', paragraphs: ['Bread'] });
  expect(python(PARAGRAPHS, path)).toEqual([
    ['Heading 1', 'Packing list', false],
    ...['Sleeping bag', 'Torch', 'Mat', 'Tent'].map((point) => ['List Bullet', point, false]),
    ['Heading 1', 'Clothes', false],
    ['Normal', 'Socks', false],
    ['Heading 1', 'Food', false],
    ['Normal', 'Bread', false],
  ]);
});

const PRICES = `
import sys, docx
from docx.enum.text import WD_ALIGN_PARAGRAPH
document = docx.Document()
for title, text in [("Deposit", "The deposit is 600 euros."), ("Keys", "There are two keys.")]:
    document.add_paragraph(title, style="List Number")
    document.add_paragraph(text, style="List Bullet")
table = document.add_table(0, 3)
for texts in [["", "short", "long"], ["Men"], ["Cut", "27", "34"], ["Beard", "12", "16"], ["Children"], ["Cut", "18", "22"]]:
    cells = table.add_row().cells
    for cell, text in zip(cells, texts):
        cell.text = text
        if text.isdigit(): cell.paragraphs[0].alignment = WD_ALIGN_PARAGRAPH.RIGHT
    if len(texts) == 1: cells[0].merge(cells[2])
document.save(sys.argv[1])`;
const ROWS = `
import sys, json, docx
print(json.dumps([[[cell.text, str(cell.paragraphs[0].alignment)[:5]] for cell in row.cells] for row in docx.Document(sys.argv[1]).tables[0].rows]))`;

it('adds a clause between others, and rows to a table, with the look of their neighbours', async () => {
  const path = inHome('prices.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', PRICES, path]);
  const change = (args: UnknownRecord) => call('office.word', { path, ...args });
  const paragraphs = [{ text: 'Pets', like: '1. Deposit' }, { text: 'One cat may live here.' }];
  const clause = { action: 'append', after: 'deposit is 600 euros', paragraphs };
  expect((await change(clause)).text).toContain('2 paragraph(s) were added after "deposit is 600 euros"');
  expect(python(PARAGRAPHS, path)).toEqual([
    ['List Number', 'Deposit', false],
    ['List Bullet', 'The deposit is 600 euros.', false],
    ['List Number', 'Pets', false],
    ['List Bullet', 'One cat may live here.', false],
    ['List Number', 'Keys', false],
    ['List Bullet', 'There are two keys.', false],
  ]);

  const row = { action: 'table', rows: [['Beard trim', '19', '24']] };
  expect((await change({ ...row, after: 'Cut' })).text).toContain('stands there more than once');
  expect((await change({ ...row, after: 'Wig' })).text).toContain('is nowhere in that document');
  expect((await change({ ...row, rows: [['a', 'b', 'c', 'd']], after: 'Men' })).text).toContain(
    'has only 1 cells',
  );
  // Below a heading, a row looks like those that follow.
  expect((await change({ ...row, rows: [['Shave', '9', '12']], after: 'Men' })).ok).toBe(true);
  expect((await change({ ...row, after: 'Beard' })).ok).toBe(true);
  expect((await change({ ...row, rows: [['Wash', '9']], after: '| Cut | 18 |' })).ok).toBe(true);
  const right = (text: string) => [text, 'RIGHT'];
  const rows = python(ROWS, path) as unknown[];
  expect(rows[2]).toEqual([['Shave', 'None'], right('9'), right('12')]);
  expect(rows.slice(4, 6)).toEqual([
    [['Beard', 'None'], right('12'), right('16')],
    [['Beard trim', 'None'], right('19'), right('24')],
  ]);
  expect(rows.at(-1)).toEqual([['Wash', 'None'], right('9'), right('')]);
});

const JOBS = `
import sys, docx
document = docx.Document()
table = document.add_table(2, 2)
for row, texts in zip(table.rows, [["2021", "Deputy, Elbe", "Plans lorries", "Cut empty runs"], ["2016", "Dispatcher, Rhenus", "Ships"]]):
    row.cells[0].text = texts[0]
    row.cells[1].paragraphs[0].add_run(texts[1]).bold = True
    for text in texts[2:]: row.cells[1].add_paragraph(text, style="List Bullet")
document.save(sys.argv[1])`;
const JOB_LINES = `
import sys, json, docx
print(json.dumps([[[p.text, p.style.name, bool(p.runs[0].bold)] for p in row.cells[1].paragraphs] for row in docx.Document(sys.argv[1]).tables[0].rows]))`;

it('adds a row on top of a table, whose cell has its lines like the others', async () => {
  const path = inHome('cv.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', JOBS, path]);
  const job = (name: string, ...points: string[]) => [
    [name, 'Normal', true],
    ...points.map((point) => [point, 'List Bullet', false]),
  ];
  const add = (place: UnknownRecord, text: string) =>
    call('office.word', { action: 'table', path, rows: [['2026', text]], ...place });
  const top = await add({ before: 'Deputy, Elbe' }, 'Head, Nordfracht<br>Leads twelve<br>Plans<br>Hires');
  expect(top.text).toContain('1 row(s) were added above "Deputy, Elbe"');
  expect((await add({ after: '2016' }, 'Trainee<br>Learns<br>Sorts')).ok).toBe(true);
  expect(python(JOB_LINES, path)).toEqual([
    job('Head, Nordfracht', 'Leads twelve', 'Plans', 'Hires'),
    job('Deputy, Elbe', 'Plans lorries', 'Cut empty runs'),
    job('Dispatcher, Rhenus', 'Ships'),
    job('Trainee', 'Learns', 'Sorts'),
  ]);
});

const PHOTO = `
import sys, docx, io
from PIL import Image
def photo(colour):
    file = io.BytesIO()
    Image.new("RGB", (20, 20), colour).save(file, "png")
    return file
document = docx.Document()
document.add_paragraph("Passport ").add_run().add_picture(photo("red"))
document.add_paragraph("Dog ").add_run().add_picture(photo("green"))
table = document.add_table(0, 2)
for texts in [["Item", "Price"], ["Bread", "2"], ["Cheese", "5"]]:
    for cell, text in zip(table.add_row().cells, texts): cell.text = text
document.save(sys.argv[1])`;

it('takes out a row of a table, and a picture with its file', async () => {
  const path = inHome('offer.docx');
  mkdirSync(inHome(''), { recursive: true });
  execFileSync('/usr/bin/python3', ['-W', 'ignore', '-c', PHOTO, path]);
  const media = () =>
    execFileSync('unzip', ['-Z1', path, 'word/*'], { encoding: 'utf8' }).match(/media\/.*/g);
  const remove = (args: UnknownRecord) => call('office.word', { action: 'remove', path, ...args });
  expect((await call('office.word', { path })).text).toMatch(
    /Pictures and shapes:\n1\. .*, beside "Passport"\n2\. .*, beside "Dog"$/,
  );
  expect(media()).toHaveLength(2);
  expect((await remove({ picture: 3 })).text).toContain('there is no picture 3: the document has 2');
  expect((await remove({ picture: 1 })).text).toContain('picture 1 is gone');
  expect(media()).toHaveLength(1);
  expect((await remove({ row: 'Bread' })).text).toContain('the row "Bread" is gone');
  const rows = (python(ROWS, path) as [string][][]).map((row) => row.map(([text]) => text));
  expect(rows).toEqual([
    ['Item', 'Price'],
    ['Cheese', '5'],
  ]);
  expect((await remove({ row: 'Bread' })).text).toContain('is nowhere in that document');
  expect((await remove({})).text).toContain('give one of "paragraph"');
});

it('asks nobody about what only a missing program could do', async () => {
  const refusal = (name: string, args: UnknownRecord) =>
    officeToolSpecs.find((each) => each.name === name)!.refuses!(args);
  expect(await refusal('office.word', { action: 'replace' })).toBeNull();
  expect(await refusal('office.word', { action: 'save' })).toContain('Word is only on Windows');
  expect(await refusal('office.excel', { action: 'chart' })).toContain('a chart needs Excel itself');
  expect(await refusal('outlook.mail', { action: 'send' })).toContain('Outlook is not set up');
});

it('creates, fills and reads a workbook, and saves it as CSV', async () => {
  const path = inHome('budget.xlsx');
  const sheets = ['Q3', { name: 'Q4' }];
  expect((await call('office.excel', { action: 'create', path, sheets })).text).toBe(
    'Created budget.xlsx (Excel is only on Windows, so Dorvane built it).',
  );
  const values = [['Name', 'Total'], ['007', '420'], ['Sum']];
  const written = await call('office.excel', { action: 'write', path, range: 'B2', values });
  expect(written.text).toMatch(
    /wrote B2:C4 into the file itself and read it back: every cell matches\. .*copied to/,
  );
  expect(written.readBack?.claim).toBe('B2:C4 in budget.xlsx holds the 5 value(s) written');
  const as = inHome('budget.csv');
  expect((await call('office.excel', { action: 'save', path, as })).text).toBe(`Saved "Q3" as ${as}.`);
  expect(readFileSync(as, 'utf8')).toBe(',,\r\n,Name,Total\r\n,007,420\r\n,Sum,');

  // Beside a short row, cells stay as they are. A result that only Excel can work out is not passed off as empty.
  await call('office.excel', { action: 'write', path, range: 'C4', values: ['=SUM(C3:C3)'] });
  expect(python(CELLS, path)).toEqual([
    [
      [null, null, null],
      [null, 'Name', 'Total'],
      [null, '007', 420],
      [null, 'Sum', '=SUM(C3:C3)'],
    ],
    [],
  ]);
  expect((await call('office.excel', { action: 'save', path, as })).text).toBe(`Saved "Q3" as ${as}.`);
  expect(readFileSync(as, 'utf8')).toContain(',Sum,420');
  await call('office.excel', { action: 'write', path, range: 'C4', values: ['=GETPIVOTDATA(C3)'] });
  expect((await call('office.excel', { action: 'save', path, as })).text).toContain(
    '1 formula(s) in it have not been',
  );
  expect((await call('office.excel', { path, range: 'C3:C3' })).text).toMatch(
    /used range B2:C4 [^]*\| {2}\| C \|[^]*\| 3 \| 420 \|$/,
  );
});

it('takes no formula that goes on through a new row for a fault', async () => {
  const rows = [
    ['In', 'Balance'],
    [5, '=A2'],
    [6, '=B2+A3'],
    [7, '=B3+A4'],
  ];
  const path = putFile('cash.xlsx', await createWorkbook([{ name: 'A', rows }]));
  const values = [[1, null]];
  const written = await call('office.excel', { action: 'write', path, range: 'A4', insert: true, values });
  expect(written).toMatchObject({ ok: true, text: expect.stringContaining('go on: B4 =B3+A4; B5 =B4+A5.') });
});

test.each([
  [{ action: 'chart' }, 'Excel is only on Windows, so a chart needs Excel itself. Say so in the answer'],
  [{ action: 'format' }, 'so cell formatting needs Excel itself'],
  [{ action: 'save', as: '~/b.pdf' }, 'so that needs Excel itself'],
  [{ action: 'save', as: '~/b.ods' }, 'FAILED: save as .xlsx, .csv or .pdf'],
  [{ action: 'create' }, 'a.xlsx already exists.'],
  [{ action: 'create', path: '~/b.xls' }, 'a new workbook that is no .xlsx needs Excel itself'],
  [{ action: 'write', sheet: 'Q9', values: [1] }, 'there is no sheet called "Q9"'],
  [{ action: 'write' }, 'FAILED: give "range" (the top-left cell, like B2)'],
])('refuses %j in plain words', async (args, reason) => {
  const path = putFile('a.xlsx', await createWorkbook([{ name: 'A', rows: [['a']] }]));
  expect((await call('office.excel', { path, ...args })).text).toContain(reason);
});

it('changes nothing that the person declines', async () => {
  const bytes = await createWorkbook([{ name: 'A', rows: [['a']] }]);
  const path = putFile('a.xlsx', bytes);
  const declines = { confirmFile: async () => false };
  expect((await call('office.excel', { action: 'write', path, values: [1] }, declines)).text).toContain(
    'declined',
  );
  expect(readFileSync(path).equals(bytes)).toBe(true);
});
