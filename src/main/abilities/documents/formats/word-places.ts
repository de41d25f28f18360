// Finds the paragraph of a Word document, or the row of one of its tables, that is named by its words.
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { toRef } from '../workbook/references.ts';
import { partText } from './document-package.ts';
import { valueOf, WordNumbers } from './word-numbers.ts';
import { spansOf, textOfAll, type Span } from './xml.ts';

/** A piece of the document's XML. */
export interface Place extends Span {
  /** What it says: one text, or those of its cells. */
  texts: string[];
}

export interface TableRow extends Place {
  /** Its place in its table, from 0. */
  index: number;
  /** The one below it. */
  next?: TableRow;
}

export const wordsOf = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{M}\p{N}]+/gu, ' ')
    .trim();

/**
 * The place that says just these words, or else the one that has them among others. Marks do not count, so it may be
 * named as it is shown: "§ 4 Deposit", or "| Cut | 27.00 |". Throws where no place has them, or several.
 */
export function placeWith<Found extends Place>(places: readonly Found[], text: string): Found {
  const words = wordsOf(text);
  const says = places.filter(({ texts }) => texts.some((each) => wordsOf(each) === words));
  const holds = places.filter(({ texts }) => ` ${wordsOf(texts.join(' '))} `.includes(` ${words} `));
  const [found, second] = says.length > 0 ? says : holds;
  if (!words || !found) throw new Error(`"${text}" is nowhere in that document's own text`);
  if (second) throw new Error(`"${text}" stands there more than once: give more of the line that you mean`);
  return found;
}

const BREAK = /<w:(?:tab|br|cr)\b[^<>]*\/>/g;
const textOf = (xml: string, lineBreak = ' ') =>
  textOfAll(
    xml.replace(BREAK, (written) => `<w:t>${written.startsWith('<w:tab') ? '\t' : lineBreak}</w:t>`),
    'w:t',
  );

const textOfCell = (cell: string, lineBreak = ' ') =>
  Array.from(spansOf(cell, 'w:p'), ({ start, end }) => textOf(cell.slice(start, end), lineBreak)).join(
    lineBreak,
  );

/** Each also under the number that Word writes before it. */
export function paragraphPlaces(xml: string, parts: readonly ArchivePart[]): (Place & { number: string })[] {
  const numbers = new WordNumbers(partText(parts, 'word/numbering.xml'), partText(parts, 'word/styles.xml'));
  return Array.from(spansOf(xml, 'w:p'), (span) => {
    const own = xml.slice(span.start, span.end);
    const place = { list: valueOf(own, 'w:numId'), level: valueOf(own, 'w:ilvl') };
    const number = numbers.next(place, valueOf(own, 'w:pStyle') ?? '');
    const text = textOf(own);
    return { ...span, number, texts: number ? [text, `${number} ${text}`] : [text] };
  });
}

export function tableRows(xml: string): TableRow[] {
  return Array.from(spansOf(xml, 'w:tbl')).flatMap((table) => {
    const inside = xml.slice(table.start, table.end);
    const rows: TableRow[] = Array.from(spansOf(inside, 'w:tr'), ({ start, end }, index) => {
      const row = inside.slice(start, end);
      const texts = Array.from(spansOf(row, 'w:tc'), (cell) => textOfCell(row.slice(cell.start, cell.end)));
      return { start: table.start + start, end: table.start + end, texts, index };
    });
    return rows.map((row, index) => ({ ...row, next: rows[index + 1] }));
  });
}

export interface TableCell {
  /** The number of its table, from 1. */
  table: number;
  row: number;
  column: number;
}

const numberIn = (xml: string, name: string) => Number(valueOf(xml, name)) || 0;

/** The cells of each table, by the columns that they stand in: a joined one fills several. */
function tableCells(xml: string): (Place & TableCell)[] {
  return Array.from(spansOf(xml, 'w:tbl')).flatMap((span, index) => {
    const inside = xml.slice(span.start, span.end);
    return Array.from(spansOf(inside, 'w:tr')).flatMap((row, down) => {
      const cells = inside.slice(row.start, row.end);
      let column = 1 + numberIn(/^(?:(?!<w:tc[ >])[^])*/.exec(cells)?.[0] ?? '', 'w:gridBefore');
      return Array.from(spansOf(cells, 'w:tc')).flatMap(({ start, end }) => {
        const cell = cells.slice(start, end);
        const look = /<w:tcPr>[^]*?<\/w:tcPr>/.exec(cell)?.[0] ?? '';
        const place = { table: index + 1, row: down + 1, column };
        column += Math.max(1, numberIn(look, 'w:gridSpan'));
        // One that only carries on the cell above is none of its own.
        if (/<w:vMerge(?![^<>]*"restart")/.test(look)) return [];
        const from = span.start + row.start;
        return [{ ...place, start: from + start, end: from + end, texts: [textOfCell(cell, '\n')] }];
      });
    });
  });
}

export function cellAt(xml: string, { table, row, column }: TableCell): Span {
  const found = tableCells(xml).find(
    (cell) => cell.table === table && cell.row === row && cell.column === column,
  );
  if (!found) throw new Error(`table ${table} has no cell ${toRef(column, row)}`);
  return found;
}

/** What each table says, row by row. */
export function tablesIn(xml: string): string[][][] {
  const tables: string[][][] = [];
  for (const { table, row, column, texts } of tableCells(xml)) {
    const rows = (tables[table - 1] ??= []);
    while (rows.length < row) rows.push([]);
    const cells = rows[row - 1] ?? [];
    while (cells.length < column - 1) cells.push('');
    cells.push(texts.join('\n'));
  }
  return tables.filter(Boolean);
}
