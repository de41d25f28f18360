import { PDFBool, PDFDict, PDFHexString, PDFName, PDFString } from '@cantoo/pdf-lib';
import { execFileSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it, onTestFinished } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { callFileTool, inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { makePdf, qpdf } from '../../../../../test/support/agent/pdf.ts';
import { stopDocuments } from '../../documents/register.ts';
import { backupFolder } from '../../../core/files/backup-folder.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

useFakeHost();
afterEach(stopDocuments);

const form = () =>
  makePdf((pdf) => {
    const page = pdf.addPage();
    const fields = pdf.getForm();
    for (const name of ['name', 'city', 'zip']) fields.createTextField(name).addToPage(page);
    fields.getTextField('zip').setMaxLength(5);
    fields.createCheckBox('agree').addToPage(page);
    const size = fields.createRadioGroup('size');
    for (const option of ['S', 'L']) size.addOptionToPage(option, page);
    fields.createButton('go').addToPage('Go', page);
  });

const backups = () =>
  readdirSync(backupFolder(), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => readFileSync(join(entry.parentPath, entry.name)));

it.each(['plain', 'encrypted'])(
  'fills a form (%s) in English and Arabic, and says what it could not',
  async (kind) => {
    const path = putFile('form.pdf', await form());
    if (kind === 'encrypted') qpdf('--encrypt', '', 'owner', '256', '--', '--replace-input', path);
    const fields = { name: 'Ann', city: 'القاهرة', zip: '1234567', agree: 'X', size: 'L', go: 1, nope: 1 };
    const { text } = await callFileTool('pdf.fill', { path, fields });
    expect(text).toMatch(
      /^Filled 4 field\(s\).*pdf\.fields\): nope\. Could not fill: zip \(it takes at most 5 characters, and that text has 7\); go \(not a fillable kind\)\.$/,
    );
    const copy = inHome('form (filled).pdf');
    qpdf('--check', copy);
    expect((await callFileTool('pdf.fields', { path: copy })).text.split('\n').slice(1)).toEqual([
      'text      "name" = "Ann"',
      'text      "city" = "القاهرة"',
      'text      "zip" = "" (at most 5 characters)',
      'checkbox  "agree" = checked',
      'radio     "size" = "L" of ["S","L"]',
      'other     "go"',
    ]);
    const read = (await callFileTool('files.read', { path: copy })).text;
    for (const value of ['Ann', 'القاهرة', '☑']) expect(read).toContain(value);
  },
);

it('draws what it fills in whole, and says what is not seen', async () => {
  const bytes = await makePdf((pdf) => {
    const page = pdf.addPage();
    const add = (name: string) => {
      const field = pdf.getForm().createTextField(name);
      field.addToPage(page, { width: 120, height: 16, y: 40 * pdf.getForm().getFields().length });
      return field;
    };
    for (const name of ['name', 'city', 'long', 'endless']) add(name);
    const [hidden] = add('hidden').acroField.getWidgets();
    hidden!.setFlagTo(2, true);
  }, true);
  const path = putFile('form.pdf', bytes);
  // Its tables of contents are streams, which the copy must not go on to call encrypted.
  qpdf('--encrypt', '', 'owner', '256', '--modify=form', '--', '--replace-input', path);
  const long = 'A sentence that is somewhat longer';
  const fields = { name: 'Łukasz Şahin', city: 'القاهرة', long, endless: `${long}, `.repeat(9), hidden: 'x' };
  const { text } = await callFileTool('pdf.fill', { path, fields });
  expect(text).toMatch(/not seen on the page as given: endless \(it is too long.*\); hidden \(.*\)\.$/);
  const copy = inHome('form (filled).pdf');
  const protection = execFileSync('qpdf', ['--show-encryption', copy], { encoding: 'utf8' });
  expect(protection).toMatch(/modify forms: allowed[^]*modify other: not allowed/);
  const drawn = execFileSync('pdftotext', [copy, '-'], { encoding: 'utf8' });
  for (const value of ['Łukasz Şahin', 'القاهرة', long]) expect(drawn).toContain(value);
  expect((await callFileTool('pdf.fill', { path: copy, fields: { name: 'Ann' } })).ok).toBe(true);
});

it('keeps in sight what stood in a form that leaves its drawing to viewers', async () => {
  const bytes = await makePdf((pdf) => {
    const [page, fields] = [pdf.addPage(), pdf.getForm()];
    for (const name of ['number', 'name']) fields.createTextField(name).addToPage(page);
    // Its picture is drawn by now, and stays empty.
    fields.updateFieldAppearances();
    fields.getTextField('number').acroField.dict.set(PDFName.of('V'), PDFString.of('TSV-00214'));
    fields.acroForm.dict.set(PDFName.of('NeedAppearances'), PDFBool.True);
  });
  const path = putFile('form.pdf', bytes);
  await callFileTool('pdf.fill', { path, fields: { name: 'Ann' } });
  const drawn = execFileSync('pdftotext', [inHome('form (filled).pdf'), '-'], { encoding: 'utf8' });
  expect(drawn).toContain('TSV-00214');
});

it('chooses from a list in any letter case, and nothing that is not on it', async () => {
  const bytes = await makePdf((pdf) => {
    for (const name of ['city', 'country']) {
      const list = pdf.getForm().createDropdown(name);
      list.addOptions(['Cairo', 'Giza']);
      list.addToPage(pdf.addPage());
    }
  });
  const path = putFile('form.pdf', bytes);
  const { text } = await callFileTool('pdf.fill', { path, fields: { city: 'giza', country: 'Egypt' } });
  expect(text).toContain('Could not fill: country ("Egypt" is not one of its choices).');
  expect((await callFileTool('pdf.fields', { path: inHome('form (filled).pdf') })).text).toContain(
    '"city" = ["Giza"]',
  );
});

it('calls fields and choices what people see, whichever way the file writes them', async () => {
  const numbered = (name: string) =>
    name.replace(/[^ -~]/g, (letter) => encodeURIComponent(letter).replaceAll('%', '#'));
  const bytes = await makePdf((pdf) => {
    const [page, fields] = [pdf.addPage(), pdf.getForm()];
    const shift = fields.createRadioGroup('shift');
    const choices = ['صباحاً', 'مساءً'];
    for (const [at, choice] of choices.entries()) shift.addOptionToPage(choice, page, { x: 60 * at });
    for (const [at, widget] of shift.acroField.getWidgets().entries()) {
      const normal = widget.getAppearances()!.normal as PDFDict;
      normal.set(PDFName.of(numbered(choices[at]!)), normal.get(PDFName.of(`${at}`))!);
      normal.delete(PDFName.of(`${at}`));
    }
    const { dict } = shift.acroField;
    dict.delete(PDFName.of('Opt'));
    dict.set(PDFName.of('T'), PDFString.of(numbered('الفترة')));

    const country = fields.createDropdown('country');
    country.addToPage(page, { y: 100 });
    country.acroField.setOptions([
      { value: PDFString.of('DE'), display: PDFString.of('Germany') },
      {
        value: PDFString.of('AT'),
        display: PDFHexString.of(Buffer.from('\uFEFFÖsterreich').toString('hex')),
      },
    ]);
  });
  const path = putFile('form.pdf', bytes);
  const listed = async (file: string) =>
    (await callFileTool('pdf.fields', { path: file })).text.split('\n').slice(1);
  expect(await listed(path)).toEqual([
    'radio     "الفترة" = "" of ["صباحاً","مساءً"]',
    'dropdown  "country" = [] of ["Germany","Österreich"]',
  ]);
  const copy = inHome('form (filled).pdf');
  for (const country of ['österreich', 'AT']) {
    const { text } = await callFileTool('pdf.fill', { path, fields: { الفترة: 'مساءً', country } });
    expect(text).toMatch(/^Filled 2 (?!.*\bnot\b)/i);
    expect(await listed(copy)).toEqual([
      'radio     "الفترة" = "مساءً" of ["صباحاً","مساءً"]',
      'dropdown  "country" = ["Österreich"] of ["Germany","Österreich"]',
    ]);
    const read = (await callFileTool('files.read', { path: copy })).text;
    expect(read).toContain('☑');
    expect(read).toContain('Österreich');
  }
  const byItsNumbers = await callFileTool('pdf.fill', { path, fields: { [numbered('الفترة')]: 'صباحاً' } });
  expect(byItsNumbers.ok).toBe(true);
});

it('saves nothing when nothing was filled, and backs up or asks before it replaces a file', async () => {
  const path = putFile('form.pdf', await form());
  expect((await callFileTool('pdf.fill', { path, fields: { nope: 1 } })).text).toContain(
    'nothing was filled. No field named "nope"',
  );
  expect(existsSync(inHome('form (filled).pdf'))).toBe(false);

  const copy = putFile('form (filled).pdf', await form());
  const before = readFileSync(copy);
  expect((await callFileTool('pdf.fill', { path: copy, fields: { name: 'B' } })).text).toContain(
    `saved ${copy}.`,
  );
  expect(backups()).toEqual([before]);
  const declined = await callFileTool(
    'pdf.fill',
    { path, fields: { name: 'B' }, saveAs: putFile('mine.pdf') },
    { confirmFile: async () => false },
  );
  expect([declined.ok, readFileSync(inHome('mine.pdf'), 'utf8')]).toEqual([false, 'content']);
  const saveAs = dataPath('settings.json');
  const own = await callFileTool('pdf.fill', { path, fields: { name: 'B' }, saveAs });
  expect(own.text).toContain('that Dorvane itself runs on');
});

it('downloads a form, keeping a file of the same name, and refuses what is no PDF', async () => {
  const bytes = await form();
  const { origin, close } = await serveOnLoopback(({ url }, response) =>
    response.end(url === '/page' ? '<html>' : bytes),
  );
  onTestFinished(close);
  const fields = async (path: string) => (await callFileTool('pdf.fields', { path })).text;
  const mine = putFile('Downloads/.._w9.pdf', 'mine');
  for (let time = 0; time < 2; time++)
    expect(await fields(`${origin}/..%2Fw9`)).toContain(`${mine} — 6 field(s).`);
  expect(await fields(`${origin}/100%25%20of%`)).toContain('100%25%20of%.pdf — 6 field(s).');
  expect(backups().map(String)).toEqual(['mine']);
  expect(await fields(`${origin}/page`)).toContain('is not a PDF file');
  expect(await fields(putFile('broken.pdf'))).toContain('FAILED: could not open');
});
