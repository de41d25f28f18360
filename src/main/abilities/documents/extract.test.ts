import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { deflateSync } from 'node:zlib';
import { PDFName } from '@cantoo/pdf-lib';
import { afterEach, describe, expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { chinesePdf, makePdf, pdfOfStreams, qpdf, textPdf } from '../../../../test/support/agent/pdf.ts';
import { powerShellFaults } from '../../../../test/support/processes/powershell-syntax.ts';
import { writeArchive } from '../../core/archive/zip.ts';
import { powershellArgs } from '../../core/process/powershell.ts';
import { extractText } from './extract.ts';
import { ocrPdf, ocrScript, setOcrRunner } from './ocr/windows-ocr.ts';
import { readPdf } from './pdf/read-pdf.ts';
import { stopDocuments } from './register.ts';

const host = useFakeHost();
afterEach(() => (setOcrRunner(), stopDocuments()));

/** Written by LibreOffice. */
const fixture = (kind: string) => join(import.meta.dirname, 'fixtures', `report.${kind}`);
const KINDS = ['docx', 'xlsx', 'pptx', 'odt', 'rtf', 'epub', 'pdf'];

it.each(KINDS)('reads the English and the Arabic of a real %s', async (kind) => {
  const { text } = (await extractText(fixture(kind)))!;
  expect(text).toContain('The fox & the hound signed a contract for the office.');
  expect(text).toContain('وقعت الشركة عقد الإيجار مع Dorvane في عام 2024 لمدة سنة');
});

it('reads a Chinese PDF, whose characters it must look up', async () => {
  const pdf = await chinesePdf('C4E3BAC3CAC0BDE7');
  expect((await extractText(putFile('chinese.pdf', pdf)))?.text).toBe('你好世界');
});

it('reads the two letters in their order that an Arabic font draws as one', async () => {
  const pdf = await makePdf((made) => {
    const streamOf = (text: string) => made.context.register(made.context.stream(text));
    const letters = '1 begincodespacerange <00> <FF> endcodespacerange 1 beginbfchar <41> <FC32> endbfchar';
    const font = { Type: 'Font', Subtype: 'Type1', BaseFont: 'Helvetica', ToUnicode: streamOf(letters) };
    const { node } = made.addPage();
    node.setFontDictionary(PDFName.of('F1'), made.context.register(made.context.obj(font)));
    node.addContentStream(streamOf('BT /F1 12 Tf 50 700 Td (A) Tj ET'));
  });
  expect((await extractText(putFile('arabic.pdf', pdf)))?.text).toBe('في');
});

it('reads the answers of a filled form beside their questions', async () => {
  const pdf = await makePdf((document) => {
    const page = document.addPage();
    for (let row = 1; row <= 5; row++) {
      page.drawText(`Please give the name of child number ${row}`, { x: 40, y: 700 - 30 * row, size: 10 });
      const field = document.getForm().createTextField(`child ${row}`);
      field.setText(`Child ${row}, born in the year 201${row}`);
      field.addToPage(page, { x: 320, y: 696 - 30 * row, width: 240, height: 16 });
    }
  });
  const { text } = (await extractText(putFile('filled.pdf', pdf)))!;
  expect(text).toMatch(/child number 2\W+Child 2, born in the year 2012/);
});

describe('a damaged or hostile file', () => {
  it('gives some text or a reason, wherever it was cut', async () => {
    for (const kind of KINDS) {
      const bytes = readFileSync(fixture(kind));
      for (const share of [0, 0.5, 0.98]) {
        const extracted = await extractText(putFile(`cut.${kind}`, bytes.subarray(0, bytes.length * share)));
        expect(kind === 'rtf' || Boolean(extracted?.text || extracted?.empty), `${kind} ${share}`).toBe(true);
      }
    }
    const pdf = await textPdf(20);
    expect((await extractText(putFile('half.pdf', pdf.subarray(0, pdf.length / 2))))?.text).toContain(
      'This is page 2 of',
    );
  });

  it('is said to be locked when it needs a password', async () => {
    qpdf('--encrypt', 'secret', 'owner', '256', '--', fixture('pdf'), inHome('locked.pdf'));
    expect((await extractText(inHome('locked.pdf')))?.empty?.text).toContain('locked with a password');
    const container = [Buffer.from('d0cf11e0a1b11ae1', 'hex'), Buffer.from('EncryptedPackage', 'utf16le')];
    for (const kind of ['docx', 'xlsx', 'pptx'])
      await expect(extractText(putFile(`locked.${kind}`, Buffer.concat(container)))).rejects.toThrow(
        'locked with a password',
      );
  });

  it('is not inflated without end', { timeout: 60_000 }, async () => {
    const data = Buffer.alloc(300 * 1024 * 1024, '(a) Tj ');
    const docx = writeArchive([{ name: 'word/document.xml', data }]);
    expect((await extractText(putFile('bomb.docx', docx)))?.empty?.text).toContain('may be corrupt');
    const pdf = pdfOfStreams(['/Filter /FlateDecode', deflateSync(data, { level: 1 })]);
    expect((await extractText(putFile('bomb.pdf', pdf)))?.text).toBe('');
  });
});

it('a killed worker fails the reads that were waiting, and no later one', async () => {
  await readPdf(fixture('pdf'));
  const pid = host().workers.spawned[0]!.pid!;
  process.kill(pid, 'SIGSTOP');
  const waiting = [readPdf(fixture('pdf')), readPdf(fixture('pdf'))].map((read) => read.catch(String));
  process.kill(pid, 'SIGKILL');
  expect(await Promise.all(waiting)).toEqual([
    'Error: the PDF reader stopped',
    'Error: the PDF reader stopped',
  ]);
  expect((await readPdf(fixture('pdf'))).pages).toMatchObject([{ source: 'text' }]);
});

describe('OCR', () => {
  it('is asked for the pages without text, within its budget', async () => {
    const pdf = await makePdf((made) => {
      for (let page = 1; page <= 160; page++)
        made.addPage().drawText(page > 70 && page < 100 ? 'A page with words of its own' : '');
    });
    const asked: string[] = [];
    setOcrRunner(async ({ DV_OCR_FIRST: first, DV_OCR_LAST: last, DV_OCR_OUT: out }) => {
      asked.push(`${first}-${last}`);
      if (first === '61') throw new Error('reading the pages took too long');
      writeFileSync(
        out!,
        JSON.stringify({
          ok: true,
          pages: [
            { page: first, text: 'Read' },
            { page: last, text: 'a b c' },
          ],
        }),
      );
    });
    const { pages, ocrPages } = await readPdf(putFile('a.pdf', pdf));
    expect([asked, ocrPages]).toEqual([['1-60', '61-70', '100-149'], 2]);
    expect([0, 59, 70].map((index) => pages[index]?.source)).toEqual(['ocr', 'none', 'text']);
  });

  it('is unsupported away from Windows, and its script parses and fits a command line', async () => {
    expect((await ocrPdf('a.pdf')).error).toBe('unsupported');
    expect(await powerShellFaults(ocrScript())).toEqual([]);
    expect(powershellArgs(ocrScript()).join(' ').length).toBeLessThan(32_000);
  });
});
