// Replaces one picture of a PDF by appending an update, so that the rest of the file stays byte for byte as it was.
import { jpegInfo } from '../../pictures/picture-size.ts';
import type { PdfImage } from './images.ts';
import { dictionaryAt, dictNumber, dictValue, OBJECT_HEADER } from './objects.ts';

const TAIL_BYTES = 2048;
const XREF_ROW_BYTES = 7;

interface TrailerFacts {
  /** The offset of the newest cross-reference section. */
  startxref: number;
  /** That section is a stream, not a table. */
  stream: boolean;
  size: number;
  root: string;
  info: string | null;
  id: string | null;
}

function trailerDictionary(text: string, startxref: number): { dict: string; stream: boolean } {
  const opening = text.slice(startxref, startxref + 64);
  if (/^\s*xref/.test(opening)) {
    const trailer = text.indexOf('trailer', startxref);
    if (trailer < 0) throw new Error("this PDF's cross-reference has no trailer");
    return { dict: dictionaryAt(text, trailer + 'trailer'.length)?.dict ?? '', stream: false };
  }
  const header = new RegExp(String.raw`^\s*${OBJECT_HEADER}`).exec(opening)?.[0];
  if (!header) throw new Error("this PDF's cross-reference is not where the file says it is");
  const dict = dictionaryAt(text, startxref + header.length)?.dict ?? '';
  if (!/\/Type\s*\/XRef/.test(dict)) throw new Error("this PDF's cross-reference could not be read");
  return { dict, stream: true };
}

function trailerFacts(bytes: Buffer): TrailerFacts {
  const text = bytes.toString('latin1');
  const stated = [...text.slice(-TAIL_BYTES).matchAll(/startxref\s+(\d+)/g)].at(-1);
  if (!stated) throw new Error('this PDF has no cross-reference to update (it may be damaged)');
  const startxref = Number(stated[1]);
  const { dict, stream } = trailerDictionary(text, startxref);
  const size = dictNumber(dict, 'Size', 0);
  const root = dictValue(dict, 'Root');
  if (!size || !root) throw new Error("this PDF's trailer has no catalogue");
  // An update that is not encrypted like the rest would make the whole file unreadable.
  if (dictValue(dict, 'Encrypt'))
    throw new Error('this PDF is encrypted, so its pictures cannot be replaced');
  return { startxref, stream, size, root, info: dictValue(dict, 'Info'), id: dictValue(dict, 'ID') };
}

function lines(...content: (string | number | Buffer)[]): Buffer {
  return Buffer.concat(
    content.flatMap((line) => [
      Buffer.isBuffer(line) ? line : Buffer.from(String(line), 'latin1'),
      Buffer.from('\n'),
    ]),
  );
}

function carriedOver({ root, info, id, startxref }: TrailerFacts): string {
  return `/Root ${root}${info ? ` /Info ${info}` : ''}${id ? ` /ID ${id}` : ''} /Prev ${startxref}`;
}

function xrefTable({ obj, gen }: PdfImage, facts: TrailerFacts, imageAt: number): Buffer {
  const entry = `${String(imageAt).padStart(10, '0')} ${String(gen).padStart(5, '0')} n `;
  return lines(
    'xref',
    `${obj} 1`,
    entry,
    'trailer',
    `<< /Size ${Math.max(facts.size, obj + 1)} ${carriedOver(facts)} >>`,
  );
}

function xrefRow(offset: number, generation: number): Buffer {
  const row = Buffer.alloc(XREF_ROW_BYTES);
  row.writeUInt8(1);
  row.writeUInt32BE(offset, 1);
  row.writeUInt16BE(generation, 5);
  return row;
}

function xrefStream({ obj, gen }: PdfImage, facts: TrailerFacts, imageAt: number, xrefAt: number): Buffer {
  const own = facts.size;
  const rows = Buffer.concat([xrefRow(imageAt, gen), xrefRow(xrefAt, 0)]);
  const dict = `<< /Type /XRef /Size ${own + 1} /W [1 4 2] /Index [${obj} 1 ${own} 1] ${carriedOver(facts)} /Length ${rows.length} >>`;
  return lines(`${own} 0 obj`, dict, 'stream', rows, 'endstream', 'endobj');
}

/** The whole new file. Throws a sentence when it cannot be made. */
export function replaceImage(bytes: Buffer, image: PdfImage, jpeg: Buffer): Buffer {
  const info = jpegInfo(jpeg);
  if (!info) throw new Error('the new picture is not a JPEG');
  if (info.components !== 1 && info.components !== 3)
    throw new Error('the new picture must be a colour or grayscale JPEG, not CMYK');
  const facts = trailerFacts(bytes);

  const original = bytes.toString('latin1', bytes.length - 1) === '\n' ? bytes : lines(bytes);
  const colorSpace = info.components === 1 ? '/DeviceGray' : '/DeviceRGB';
  const dict = `<< /Type /XObject /Subtype /Image /Width ${info.width} /Height ${info.height} /ColorSpace ${colorSpace} /BitsPerComponent 8 /Filter /DCTDecode /Length ${jpeg.length} >>`;
  const object = lines(`${image.obj} ${image.gen} obj`, dict, 'stream', jpeg, 'endstream', 'endobj');
  const xrefAt = original.length + object.length;
  const xref = facts.stream
    ? xrefStream(image, facts, original.length, xrefAt)
    : xrefTable(image, facts, original.length);
  return Buffer.concat([original, object, xref, lines('startxref', xrefAt, '%%EOF')]);
}
