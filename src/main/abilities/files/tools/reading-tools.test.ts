import { readFileSync, utimesSync, writeFileSync } from 'node:fs';
import { PDFName } from '@cantoo/pdf-lib';
import { afterEach, describe, expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { callFileTool, inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { chinesePdf, makePdf, textPdf } from '../../../../../test/support/agent/pdf.ts';
import { ffmpeg } from '../../../../../test/support/video/ffmpeg.ts';
import { setOcrRunner } from '../../documents/ocr/windows-ocr.ts';
import { encodePng } from '../../documents/pictures/png.ts';
import { stopDocuments } from '../../documents/register.ts';
import { readFile } from '../browsing/read.ts';

const host = useFakeHost();
afterEach(() => (setOcrRunner(), stopDocuments()));

const answer = async (tool: string, args: Record<string, unknown>) =>
  (await callFileTool(`files.${tool}`, args)).text;

it('reads a short file whole and a long one by outline, chunk and question', async () => {
  expect(await answer('read', { path: putFile('a.txt', 'hi') })).toBe(`${inHome('a.txt')} (2 B)\n\nhi`);
  expect(await answer('read', { path: putFile('a.bin', 'a\0') })).toContain('binary data');
  const path = putFile('long.txt', `${'a line of no great interest\n'.repeat(400)}The rent is 900.`);
  expect(await answer('read', { path })).toMatch(
    /401 lines, 9 pages, 3 chunks[^]*chunk 3 of 3 · lines 285-401 · pages 6-9 — .*The rent is 900/,
  );
  expect(await answer('chunk', { path, chunk: 2.6 })).toMatch(/The rent is 900\.$/);
  expect(await answer('chunk', { path, chunk: 0 })).toContain('has 3 chunks; there is no chunk 0');
  expect(await answer('find', { path, question: 'what is the rent?' })).toContain('(matched rent)');
  expect(await answer('find', { path, question: 'zebra' })).toContain('Nothing in it mentions "zebra".');
  expect((await readFile(path, 8000, { strict: false })).text).toMatch(/…\(truncated\)$/);
});

it('reads a document through its text, converted once, and saves it as Markdown', async () => {
  const path = putFile(
    'Plans.2024/report.DOCX',
    readFileSync(new URL('../../documents/fixtures/report.docx', import.meta.url)),
  );
  expect(await answer('read', { path })).toContain(`${path} — docx, read as text\n\n# Annual report`);
  expect(await answer('read', { path })).toContain('converted, read as text');
  expect(await answer('markdown', { path })).toContain('Converted');
  expect(readFileSync(inHome('Plans.2024/report.md'), 'utf8')).toContain('# Annual report');
});

it('gives a web page with its scripts where it fits, and the length of a PDF each time', async () => {
  const script = '<script>const questions = ["How high is it?"]</script>';
  const page = putFile('quiz/index.html', `<h1>Quiz night</h1>${script}`);
  expect(await answer('read', { path: page })).toMatch(
    /html, read as text\n\n# Quiz night\n\nAs it is written:\n<h1>/,
  );
  expect(await answer('read', { path: putFile('app.html', `<div></div>${script}`) })).toContain(script);
  const long = putFile('long.html', `<p>Hello</p>${script.repeat(200)}`);
  expect(await answer('read', { path: long })).toMatch(
    /Hello\n\n\(With "maxChars": \d+ you get it as it is written/,
  );

  const paper = putFile('paper.pdf', await textPdf(2));
  const first = await answer('read', { path: paper });
  expect(first).toMatch(/pdf, 2 parts, read as text, 2 pages\n\n\[page 1\]\n[^[]+\n\n\[page 2\]\n/);
  expect(await answer('read', { path: paper })).toContain('converted, read as text, 2 pages');
});

it.each([
  ['utf-16le', Buffer.from('\uFEFFالاسم\tCity', 'utf16le'), 'الاسم\tCity'],
  ['windows-1256', Buffer.from('Name;\xC7\xE1\xC7\xD3\xE3', 'latin1'), 'Name;الاسم'],
  ['windows-1252', Buffer.from('Viele Grüße, coração', 'latin1'), 'Viele Grüße, coração'],
])('reads text that was saved as %s', async (encoding, bytes, text) => {
  const path = putFile('a.csv', bytes);
  expect(await answer('read', { path })).toBe(`${path} — ${encoding}, read as text\n\n${text}`);
  const found = await answer('find', { path, question: text.slice(0, 5) });
  expect([found.startsWith(`${path} — `), found.includes(text)]).toEqual([true, true]);
});

it('lists newest first, and searches names and contents', async () => {
  utimesSync(putFile('d/Invoice-1.txt', 'one\r\nTotal due\ntotal'), 0, new Date(2025, 2, 7, 14, 5));
  for (const name of ['d/sub/invoice-2.bin', 'd/node_modules/invoice.js']) putFile(name, '\0');
  expect(await answer('list', { path: '~/d' })).toMatch(
    /\[dir\] {2}sub[^]*\n {7}Invoice-1\.txt {2}\(20 B, 2025-03-07 14:05\)$/,
  );
  expect(await answer('search', { query: 'INVOICE' })).toContain('2 matches');
  expect(await answer('search', { query: 'inv*.txt' })).toContain('1 match ');
  expect(await answer('search', { query: 'sub' })).toMatch(/sub {2}\(in it: invoice-2\.bin\)$/);
  putFile('d/فاتورة الإيجار.pdf', '\0');
  expect(await answer('search', { query: 'فاتوره الايجار' })).toContain('1 match ');
});

it('finds files by what they say, and tells what it could not search', async () => {
  const inside = (query: string) => answer('search', { folder: '~/d', query, inside: true });
  putFile('d/bill.txt', 'one\r\nTotal due\ntotal');
  putFile('d/photo.jpg', '\0');
  putFile('d/passwords.txt', 'total: hunter2');
  const report = new URL('../../documents/fixtures/report.pdf', import.meta.url);
  const paper = putFile('d/report.pdf', readFileSync(report));
  const before = await inside('total');
  expect(before).toMatch(
    /^1 file of 1 under .*:\n.*bill\.txt:2: Total due\nNot searched: 1 document .*\(report\.pdf\)/,
  );
  expect(before).toContain('1 file without text; 1 file that cannot be shown.');
  const [, word = ''] = /\n\n[^]*?(\p{L}{6,})/u.exec(await answer('read', { path: paper })) ?? [];
  expect(await inside(word)).toContain(`${paper}: `);
});

it("names the user's own files first, and none of Dorvane's", async () => {
  const names = ['AppData/Roaming/Dorvane/rent.log', 'AppData/Local/Other/rent.log', 'Documents/rent.txt'];
  const [own, other, mine] = names.map((name) => putFile(name));
  Object.assign(host().app.paths, { userData: inHome('AppData/Roaming/Dorvane') });
  const found = async (folder: string) =>
    (await answer('search', { folder, query: 'rent' })).split('\n').slice(1);
  expect(await found('~')).toEqual([mine, other].map((path) => expect.stringContaining(path!)));
  expect(await found('~/AppData/Roaming/Dorvane')).toEqual([expect.stringContaining(own!)]);
});

it('tells when a photo or a clip was taken, whatever the date of its file', async () => {
  const entries = [
    ['II*\0\b\0\0\0', '\x01\0', 'i\x87\x04\0\x01\0\0\0\x1a\0\0\0', '\0\0\0\0'],
    ['\x01\0', '\x03\x90\x02\0\x14\0\0\0\x2c\0\0\0', '\0\0\0\0', '2026:08:14 10:02:33\0'],
  ];
  putFile('d/IMG_1.jpg', Buffer.from(`\xff\xd8\xff\xe1\0\x48Exif\0\0${entries.flat().join('')}`, 'latin1'));
  putFile('d/IMG_2.jpg', 'II*\0 cut');
  const taken = ['-metadata', 'date=2026-08-15T01:30:00+0800'];
  ffmpeg('-f', 'lavfi', '-i', 'color=s=64x36:d=1', ...taken, putFile('d/IMG_3.mov'));
  const listed = await answer('list', { path: '~/d' });
  expect(listed).toMatch(/IMG_3\.mov {2}\([\d.]+ KB, [\d-]+ [\d:]+, taken 2026-08-15 01:30\)/);
  expect(listed).toMatch(/IMG_1\.jpg {2}\(76 B, [\d-]+ [\d:]+, taken 2026-08-14 10:02\)/);
  expect(listed).toMatch(/IMG_2\.jpg {2}\(8 B, [\d-]+ [\d:]+\)/);
});

it('shows a picture scaled down, and does not decode one that asks for billions of pixels', async () => {
  const png = encodePng(Buffer.alloc(2000 * 1500), 2000, 1500, 1);
  expect(await callFileTool('files.image', { path: putFile('a.png', png) })).toMatchObject({
    text: expect.stringContaining('2000x1500, shown at 1280x960'),
    images: [{ dataUrl: expect.stringMatching(/^data:image\/jpeg/) }],
  });
  expect(await answer('image', { path: putFile('b.png', png.fill(0x7f, 16, 24)) })).toContain(
    'too many pixels',
  );
  expect(await answer('image', { path: putFile('c.png', 'no picture') })).toContain('could not be decoded');
});

it('ranks fresh screenshots by their folder, and stale ones last', async () => {
  const hoursOld = {
    'Pictures/Screenshots/stale.png': 24,
    'Desktop/image.png': 1,
    'Pictures/Screenshots/a.png': 2,
    'Desktop/IMG_1.png': 0,
  };
  for (const [name, hours] of Object.entries(hoursOld))
    utimesSync(putFile(name), 0, Date.now() / 1000 - hours * 3600);
  expect((await answer('screenshots', {})).match(/\w+\.png — [^,]+/g)).toEqual([
    'a.png — 2 hours ago',
    'image.png — 1 hour ago',
    'stale.png — 1 day ago',
  ]);
});

it('finds the newest screenshot in a folder full of them', async () => {
  for (let number = 1; number <= 1000; number++)
    utimesSync(putFile(`Pictures/Screenshots/Screenshot (${number}).png`), 0, number);
  expect(await answer('screenshots', { limit: 1 })).toContain('Screenshot (1000).png');
});

describe('a scanned PDF', () => {
  /** Black and white, as office scanners store their pages. */
  const scan = async (pages: number) =>
    putFile(
      'scan.pdf',
      await makePdf((pdf) => {
        for (let page = 1; page <= pages; page++) {
          const rows = { K: -1, Columns: 800, Rows: 8 };
          const filter = { Filter: 'CCITTFaxDecode', DecodeParms: rows, ColorSpace: 'DeviceGray' };
          const size = { Width: 800, Height: 8, BitsPerComponent: 1 };
          // Eight lines that are white like the one above them, and the end.
          const picture = pdf.context.stream(Buffer.of(0xff, 0, 0x10, 1), {
            Type: 'XObject',
            Subtype: 'Image',
            ...size,
            ...filter,
          });
          const { node } = pdf.addPage([400, 400]);
          node.setXObject(PDFName.of('Scan'), pdf.context.register(picture));
          node.addContentStream(pdf.context.register(pdf.context.stream('400 0 0 200 0 0 cm /Scan Do')));
        }
      }),
    );

  it('is read by OCR where there is any', async () => {
    const read = {
      ok: true,
      pageCount: 40,
      pages: { page: 1, text: 'The words that were on the first page' },
    };
    setOcrRunner(async ({ DV_OCR_OUT }) => writeFileSync(DV_OCR_OUT!, `\uFEFF${JSON.stringify(read)}`));
    expect(await answer('read', { path: await scan(1) })).toMatch(/pages 1-1 of 40[^]*\[page 1\]\nThe words/);
  });

  it('is otherwise shown as pictures, with how to see the rest', async () => {
    const { text, images } = await callFileTool('files.read', { path: await scan(8) });
    expect(images?.length).toBe(6);
    expect(text).toMatch(/6 of 8, in order.*image\.markup \{ "pdf": …, "page": 7 \}/);
    const unreadable = putFile('odd.pdf', await chinesePdf('00410013'.repeat(20), 'Identity-H'));
    expect(await answer('read', { path: unreadable })).toContain('1 of 1, in order');
    putFile('cut.pdf', 'Not a PDF');
    expect(await answer('read', { path: inHome('cut.pdf') })).toContain('could not be drawn');
  });
});
