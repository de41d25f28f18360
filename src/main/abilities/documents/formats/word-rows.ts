// Adds rows to a table of a Word document's own file.
import { findPart, putPart } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { lookOf, paragraphXml } from './word-append.ts';
import { MAIN_TEXT, partsToChange } from './word-edit.ts';
import { placeWith, tableRows, type TableRow } from './word-places.ts';
import { spansOf } from './xml.ts';

export interface RowsToAdd {
  rows: readonly (readonly string[])[];
  /** Words of the row that they come after. */
  after: string;
}

/** Tracked changes, and the mark of a row that each page repeats, belong to one row alone. */
const OF_ITS_ROW =
  /<w:(trPrChange|tcPrChange)\b[^]*?<\/w:\1>|<w:(?:ins|del|cellIns|cellDel|tblHeader)\b[^<>]*\/>/g;
const ROW_LOOK = /^<w:tr(?:\s[^<>]*)?>((?:<w:tblPrEx>[^]*?<\/w:tblPrEx>)?(?:<w:trPr>[^]*?<\/w:trPr>)?)/;
const CELL_LOOK = /^<w:tc(?:\s[^<>]*)?>(<w:tcPr>[^]*?<\/w:tcPr>)/;
/** Of a cell that goes over several rows. */
const JOINED = /<w:vMerge\b[^<>]*\/>/;

const partsOf = (xml: string, name: string) =>
  Array.from(spansOf(xml, name), ({ start, end }) => xml.slice(start, end));

function cellLike(cell: string, text: string): string {
  const look = CELL_LOOK.exec(cell)?.[1] ?? '';
  if (text && JOINED.test(look))
    throw new Error(`"${text}" would stand in a cell that goes over several rows: leave that one empty`);
  const [first = ''] = partsOf(cell, 'w:p');
  return `<w:tc>${look.replace(JOINED, '<w:vMerge/>')}${paragraphXml({ text }, lookOf(first))}</w:tc>`;
}

function rowLike(row: string, texts: readonly string[]): string {
  const own = row.replace(OF_ITS_ROW, '');
  const cells = partsOf(own, 'w:tc');
  if (texts.length > cells.length) throw new Error(`that row has only ${cells.length} cells`);
  const written = cells.map((cell, index) => cellLike(cell, texts[index] ?? ''));
  return `<w:tr>${ROW_LOOK.exec(own)?.[1] ?? ''}${written.join('')}</w:tr>`;
}

/** Below a table's first row, which names its columns, a row looks like those that follow. */
const model = (row: TableRow) =>
  row.index === 0 && row.next?.texts.length === row.texts.length ? row.next : row;

/** Writes no file. Throws a reason that the model can act on. */
export function addRowsToDocx(bytes: Buffer, { rows, after }: RowsToAdd): Buffer {
  const parts = partsToChange(bytes);
  const xml = findPart(parts, MAIN_TEXT)?.toString() ?? '';
  const above = placeWith(tableRows(xml), after);
  const { start, end } = model(above);
  const written = rows.map((texts) => rowLike(xml.slice(start, end), texts));
  const changed = xml.slice(0, above.end) + written.join('') + xml.slice(above.end);
  return writeArchive(putPart(parts, MAIN_TEXT, Buffer.from(changed)));
}
