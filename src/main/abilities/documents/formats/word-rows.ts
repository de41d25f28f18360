// Adds rows to a table of a Word document's own file.
import { groundOf, withGround } from './cell-ground.ts';
import { lookOf, paragraphXml } from './word-append.ts';
import { withMainText } from './word-edit.ts';
import { placeWith, tableRows, type TableRow } from './word-places.ts';
import { spansOf, spliced, textOfAll } from './xml.ts';

export interface RowsToAdd {
  rows: readonly (readonly string[])[];
  /** Words of the row that they come after. */
  after?: string;
  /** In its place: words of the row that they come before. */
  before?: string;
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

/** A colour or a strike may say something of one row alone, such as a guest who declined. What the rows beside it share is their look. */
const INK = /<w:(?:color|dstrike|highlight|shd|strike)\b[^<>]*\/>/g;
const ROWS_BESIDE = 3;

const lookIn = (cell: string) => CELL_LOOK.exec(cell)?.[1] ?? '';
const inkIn = (cell: string) => [...new Set(partsOf(cell, 'w:p').join('').match(INK))].toSorted().join('');

/** `beside` are the cells of other rows in its column. */
function withSharedLook(cell: string, beside: readonly string[]): string {
  const isShared = (lookOf: (of: string) => string) =>
    beside.every((other) => lookOf(other) === lookOf(cell));
  const own = isShared((each) => groundOf(lookIn(each)))
    ? cell
    : cell.replace(lookIn(cell), (look) => withGround(look, ''));
  return isShared(inkIn) ? own : own.replace(/<w:p[ >][^]*/, (text) => text.replace(INK, ''));
}

function cellLike(cell: string, text: string): string {
  const look = lookIn(cell);
  if (text && JOINED.test(look))
    throw new Error(`"${text}" would stand in a cell that goes over several rows: leave that one empty`);
  const all = partsOf(cell, 'w:p');
  const filled = all.filter((paragraph) => textOfAll(paragraph, 'w:t').trim());
  const looks = (filled.length > 0 ? filled : all.slice(0, 1)).map(lookOf);
  // Where the cell has a line for each thing, such as a job and its points, so has the new one.
  const lines = looks.length > 1 ? text.split(/\r?\n|\v/) : [text];
  const last = looks.length - 1;
  const written = lines.map((line, at) => {
    const isEnd = at > 0 && at === lines.length - 1;
    const like = looks[isEnd ? last : Math.min(at, Math.max(1, last - 1))];
    return paragraphXml({ text: line }, like ?? lookOf(''));
  });
  return `<w:tc>${look.replace(JOINED, '<w:vMerge/>')}${written.join('')}</w:tc>`;
}

function rowLike(row: string, texts: readonly string[], beside: readonly string[]): string {
  const own = row.replace(OF_ITS_ROW, '');
  const others = beside.map((each) => partsOf(each, 'w:tc'));
  const cells = partsOf(own, 'w:tc').map((cell, column) =>
    withSharedLook(
      cell,
      others.flatMap((each) => each[column] ?? []),
    ),
  );
  if (texts.length > cells.length) throw new Error(`that row has only ${cells.length} cells`);
  const written = cells.map((cell, index) => cellLike(cell, texts[index] ?? ''));
  return `<w:tr>${ROW_LOOK.exec(own)?.[1] ?? ''}${written.join('')}</w:tr>`;
}

/** In how many columns both have words, or neither has. */
const likeness = ({ texts }: TableRow, added: readonly string[]) =>
  texts.filter((text, column) => Boolean(text.trim()) === Boolean(added[column]?.trim())).length;

/** Below a row that names the columns, or what follows, a row looks like those that follow: they have words where it has some. */
function model(row: TableRow, added: readonly string[]): TableRow {
  const { index, next, texts } = row;
  if (!next || next.texts.length < Math.max(texts.length, added.length)) return row;
  return index === 0 || likeness(next, added) > likeness(row, added) ? next : row;
}

/** The ground of each cell. */
const fillsOf = (row: string) =>
  partsOf(row, 'w:tc').map((cell) => groundOf(CELL_LOOK.exec(cell)?.[1] ?? ''));

function withFills(row: string, fills: readonly string[]): string {
  let cell = 0;
  return row.replace(/<w:tcPr>[^]*?<\/w:tcPr>/g, (look) => withGround(look, fills[cell++] ?? ''));
}

/** Rows that take turns, such as white and grey, go on doing so. */
function takingTurns(above: readonly string[], added: readonly string[], below: readonly string[]): string[] {
  const rows = [...added, ...below];
  // The first row names the columns. Right below it, those that follow tell.
  const known = above.length > 1 ? above.slice(1) : below.slice(0, 2);
  const [third, second, own] = [-3, -2, -1].map((at) => known.at(at)).map((row) => row && fillsOf(row));
  const next = below[0] && fillsOf(below[0]);
  const other = next || second;
  const isOther = (fills: unknown) => String(fills) === String(other);
  const isOnce = third && String(third) !== String(own);
  if (!own || !other || isOnce || isOther(own) || (second && !isOther(second))) return rows;
  const turns = [other, own];
  const end = below.findIndex((row, index) => String(fillsOf(row)) !== String(turns[index % 2]));
  const last = added.length + (end < 0 ? below.length : end);
  return rows.map((row, index) => (index < last ? withFills(row, turns[index % 2] ?? []) : row));
}

/** Writes no file. Throws a reason that the model can act on. */
export function addRowsToDocx(bytes: Buffer, { rows, after = '', before }: RowsToAdd): Buffer {
  return withMainText(bytes, (xml) => {
    const all = tableRows(xml);
    const named = placeWith(all, before || after);
    const { start, end } = before ? named : model(named, rows[0] ?? []);
    const first = all.indexOf(named) - named.index;
    const place = all.indexOf(named) + (before ? 0 : 1);
    const next = all.findIndex(({ index }, at) => at > first && index === 0);
    const rowsBelow = all.slice(place, next < 0 ? undefined : next);
    const rowsAbove = all.slice(first, place).map((row) => xml.slice(row.start, row.end));
    const from = place > first ? (all[place - 1]?.end ?? named.start) : named.start;
    const beside = [
      ...rowsAbove.slice(1).toReversed(),
      ...rowsBelow.map((row) => xml.slice(row.start, row.end)),
    ];
    const written = rows.map((texts) => rowLike(xml.slice(start, end), texts, beside.slice(0, ROWS_BESIDE)));
    // With what stands between them.
    const below = rowsBelow.map((row, at) => xml.slice(rowsBelow[at - 1]?.end ?? from, row.end));
    const text = takingTurns(rowsAbove, written, below).join('');
    return spliced(xml, [{ start: from, end: rowsBelow.at(-1)?.end ?? from, text }]);
  });
}
