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
