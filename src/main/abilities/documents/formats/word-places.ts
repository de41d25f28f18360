// Finds the paragraph of a Word document, or the row of one of its tables, that is named by its words.
import { findPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { WordNumbers } from './word-numbers.ts';
import { attribute, elementsOf, spansOf, textOfAll, type Span } from './xml.ts';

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

const wordsOf = (text: string) =>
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
const textOf = (xml: string) => textOfAll(xml.replace(BREAK, '<w:t> </w:t>'), 'w:t');

const valueOf = (xml: string, name: string) => {
  const [found] = elementsOf(xml, name);
  return found && attribute(found, 'w:val');
};

/** Each also under the number that Word writes before it. */
export function paragraphPlaces(xml: string, parts: readonly ArchivePart[]): Place[] {
  const read = (name: string) => findPart(parts, name)?.toString() ?? '';
  const numbers = new WordNumbers(read('word/numbering.xml'), read('word/styles.xml'));
  return Array.from(spansOf(xml, 'w:p'), (span) => {
    const own = xml.slice(span.start, span.end);
    const place = { list: valueOf(own, 'w:numId'), level: valueOf(own, 'w:ilvl') };
    const number = numbers.next(place, valueOf(own, 'w:pStyle') ?? '');
    const text = textOf(own);
    return { ...span, texts: number ? [text, `${number} ${text}`] : [text] };
  });
}

export function tableRows(xml: string): TableRow[] {
  return Array.from(spansOf(xml, 'w:tbl')).flatMap((table) => {
    const inside = xml.slice(table.start, table.end);
    const rows: TableRow[] = Array.from(spansOf(inside, 'w:tr'), ({ start, end }, index) => {
      const row = inside.slice(start, end);
      const texts = Array.from(spansOf(row, 'w:tc'), (cell) => textOf(row.slice(cell.start, cell.end)));
      return { start: table.start + start, end: table.start + end, texts, index };
    });
    return rows.map((row, index) => ({ ...row, next: rows[index + 1] }));
  });
}
