// Small PDFs made to order.
import { PDFDocument, PDFName, PDFString } from '@cantoo/pdf-lib';
import { execFileSync } from 'node:child_process';

export async function makePdf(
  build: (pdf: PDFDocument) => unknown,
  useObjectStreams = false,
): Promise<Buffer> {
  const pdf = await PDFDocument.create();
  await build(pdf);
  return Buffer.from(await pdf.save({ useObjectStreams }));
}

export function textPdf(pages: number, linesPerPage = 1): Promise<Buffer> {
  return makePdf((pdf) => {
    for (let page = 1; page <= pages; page++) {
      const text = `This is page ${page} of the report, and it has a line of text on it.\n`.repeat(
        linesPerPage,
      );
      pdf.addPage().drawText(text, { x: 50, y: 800, size: 10, lineHeight: 14 });
    }
  });
}

/** As Chinese programs write them: in a font that is not embedded, whose characters the reader must know itself. With the encoding "Identity-H" nobody can. */
export function chinesePdf(gbk: string, encoding = 'GBK-EUC-H'): Promise<Buffer> {
  return makePdf((pdf) => {
    const font = {
      Type: 'Font',
      Subtype: 'Type0',
      BaseFont: 'STSong-Light',
      Encoding: encoding,
      DescendantFonts: [
        {
          Type: 'Font',
          Subtype: 'CIDFontType0',
          BaseFont: 'STSong-Light',
          CIDSystemInfo: { Registry: PDFString.of('Adobe'), Ordering: PDFString.of('GB1'), Supplement: 2 },
        },
      ],
    };
    const { node } = pdf.addPage();
    node.setFontDictionary(PDFName.of('F1'), pdf.context.register(pdf.context.obj(font)));
    const text = pdf.context.stream(`BT /F1 12 Tf 50 700 Td <${gbk}> Tj ET`);
    node.addContentStream(pdf.context.register(text));
  });
}

/** Bare stream objects, for the readers that need no structure around them. */
export function pdfOfStreams(...streams: [dictionary: string, data: Buffer | string][]): Buffer {
  const objects = streams.flatMap(([dictionary, data], index) => [
    `${index + 1} 0 obj\n<< ${dictionary} /Length ${data.length} >>\nstream\n`,
    data,
    '\nendstream\nendobj\n',
  ]);
  return Buffer.concat(['%PDF-1.4\n', ...objects].map((piece) => Buffer.from(piece)));
}

/** Throws on a fault, and on a warning too. */
export function qpdf(...args: string[]): void {
  execFileSync('qpdf', args);
}
