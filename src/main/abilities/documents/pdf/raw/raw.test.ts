import { deflateSync } from 'node:zlib';
import { describe, expect, it } from 'vitest';
import { useFakeHost } from '../../../../../../test/support/fake-host/use-fake-host.ts';
import { putFile } from '../../../../../../test/support/agent/files.ts';
import { makePdf, pdfOfStreams, qpdf } from '../../../../../../test/support/agent/pdf.ts';
import { CUSTOM_ENCODING } from '../../extracted-text.ts';
import { encodePng } from '../../pictures/png.ts';
import { readPdfBytes } from '../pdfjs.ts';
import { extractImage, findImages } from './images.ts';
import { plainPdfText } from './plain-reader.ts';
import { replaceImage } from './replace-image.ts';
import { scannedPages } from './scanned-pages.ts';

const host = useFakeHost();

describe('the plain reader', () => {
  it.each([
    ['', '/F1 9 Tf 7 70 Td (Hello) Tj 0 -14 Td (W\\157rld \\(1\\)) Tj', 'Hello\nWorld (1)'],
    ['', "[(Hel) -20 (lo) -250 <576f726c64>] TJ (next) '", 'Hello World\nnext'],
    ['/Filter [/ASCIIHexDecode /FlateDecode]', `${deflateSync('(packed) Tj').toString('hex')}>`, 'packed'],
    ['/Filter /ASCII85Decode', '-qJ&$+B3(~>', 'Hi'],
    ['/Filter /LZWDecode', '(lost) Tj', ''],
  ])('reads %s %s', (filter, content, text) => {
    expect(plainPdfText(pdfOfStreams(['/Subtype /Image', '(no) Tj'], [filter, content])).text).toBe(text);
  });

  it("maps codes through a font's map, and knows nonsense without one", () => {
    const cmap =
      'beginbfchar <0001> <0627> endbfchar beginbfrange <0003> <0005> <0041> <0006> <0007> [<0078> <00790079>] endbfrange';
    const pdf = pdfOfStreams(['', cmap], ['', '/F1 9 Tf <0001000300050007> Tj']);
    const font = '3 0 obj << /Type /Font /ToUnicode 1 0 R >> endobj << /Font << /F1 3 0 R >> >>';
    expect(plainPdfText(Buffer.concat([pdf, Buffer.from(font)])).text).toBe('اACyy');
    expect(plainPdfText(pdf).empty).toBe(CUSTOM_ENCODING);
  });
});

describe('scanned pages', () => {
  const scan = (dictionary: string, data: Buffer) =>
    scannedPages(pdfOfStreams([`/Subtype /Image /Width 400 ${dictionary}`, data]));
  const predicted = Buffer.concat([Buffer.of(1), Buffer.alloc(400, 3), Buffer.of(4), Buffer.alloc(400)]);

  it.each([
    ['/Height 1 /BitsPerComponent 1 /Decode [1 0]', Buffer.alloc(50, 0x80), [0, 255, 255]],
    ['/Height 1 /ColorSpace /DeviceCMYK', Buffer.alloc(1600, Buffer.of(255, 0, 0, 0)), [0, 255, 255]],
    [
      '/Height 2 /Filter /FlateDecode /DecodeParms << /Predictor 15 >>',
      deflateSync(predicted).subarray(0, -4),
      [3, 6, 9],
    ],
  ])('decodes %s', (dictionary, data, start) =>
    expect([...scan(dictionary, data).pages[0]!.data.subarray(0, 3)]).toEqual(start),
  );

  it.each([
    ['/Height 99999999 /BitsPerComponent 1', 'pictures too large to show'],
    ['/Height 9999 /ColorSpace /DeviceCMYK', 'pixels in a colour space this cannot read'],
    ['/Height 1 /Filter /FlateDecode', 'a Flate stream that would not inflate'],
  ])('gives a reason for %s', (dictionary, reason) =>
    expect(scan(dictionary, Buffer.alloc(9, 1))).toEqual({ pages: [], unsupported: [reason] }),
  );
});

it.each([false, true])(
  'takes a picture out and replaces it twice (cross-reference stream: %s)',
  async (asStream) => {
    const png = encodePng(Buffer.from(Array.from({ length: 4 * 2 * 3 }, (_, byte) => byte * 10)), 4, 2, 3);
    const original = await makePdf(async (pdf) => pdf.addPage().drawImage(await pdf.embedPng(png)), asStream);
    const image = findImages(original)[0]!;
    expect(extractImage(original, image)).toEqual({ ext: 'png', bytes: png });
    expect(() => replaceImage(original, image, png)).toThrow('not a JPEG');

    const jpeg = await (await host().images.decode(png))!.toJpeg(90);
    const replaced = replaceImage(replaceImage(original, image, jpeg), image, jpeg);
    qpdf('--check', putFile('replaced.pdf', replaced));
    expect(replaced.subarray(0, original.length)).toEqual(original);
    expect(findImages(replaced).map((found) => extractImage(replaced, found))).toEqual([
      { ext: 'jpg', bytes: jpeg },
    ]);
    expect((await readPdfBytes(original)).pages).toMatchObject([{ scanned: true, chars: 0 }]);
  },
);
