// Changes whole cells of the tables in a Word document's own file.
import { groundOf, withGround } from './cell-ground.ts';
import { lookOf, paragraphXml } from './word-append.ts';
import { replaceInPart, withMainText } from './word-edit.ts';
import { withoutLeftovers } from './word-leftovers.ts';
import { cellAt, type TableCell } from './word-places.ts';
import { type Span, spansOf, spliced, textOfAll } from './xml.ts';

export interface CellsToSwap {
  cell: TableCell;
  other: TableCell;
}

/** The traits of a cell are its first element. */
function partsOf(cell: string) {
  const [, open = '', look = '', content = ''] =
    /^(<w:tc(?:\s[^<>]*)?>)(<w:tcPr>[^]*?<\/w:tcPr>|<w:tcPr\/>)?([^]*)$/.exec(cell) ?? [];
  return { open, look: look.startsWith('<w:tcPr>') ? look : '<w:tcPr></w:tcPr>', content };
}

function filledLike(cell: string, model: string): string {
  const [own, other] = [partsOf(cell), partsOf(model)];
  return own.open + withGround(own.look, groundOf(other.look)) + other.content;
}

/**
 * What they say changes places, with its look and its ground. Their size and their borders belong to the place. Writes no
 * file. Throws a reason that the model can act on.
 */
export function swapCellsInDocx(bytes: Buffer, { cell, other }: CellsToSwap): Buffer {
  return withMainText(bytes, (xml) => {
    const [first, second] = [cellAt(xml, cell), cellAt(xml, other)];
    if (first.start === second.start) throw new Error('give two different cells');
    const [one, two] = [xml.slice(first.start, first.end), xml.slice(second.start, second.end)];
    return spliced(xml, [
      { ...first, text: filledLike(one, two) },
      { ...second, text: filledLike(two, one) },
    ]);
  });
}

export interface CellToFill {
  cell: TableCell;
  text: string;
}

const ALL = /^[^]+$/gu;
const MARK_LOOK = /<w:pPr>(?:(?!<\/w:pPr>)[^])*?(<w:rPr>[^]*?<\/w:rPr>)/;
const EMPTY_PARAGRAPH = /<w:p(?:\s[^<>]*)?\/>/;

/** In an empty cell, with the look that a person's typing would have. */
function typedInto(xml: string, cell: Span, text: string): string {
  const inside = xml.slice(cell.start, cell.end);
  const [first] = spansOf(inside, 'w:p');
  const paragraph = first ? inside.slice(first.start, first.end) : (EMPTY_PARAGRAPH.exec(inside)?.[0] ?? '');
  const look = lookOf(paragraph);
  const mark = MARK_LOOK.exec(look.paragraph)?.[1];
  const runs = mark ? [mark] : look.runs;
  const written = text.split(/(?:\r?\n){2,}/).map((each) => paragraphXml({ text: each }, { ...look, runs }));
  return spliced(xml, [{ ...cell, text: inside.replace(paragraph, () => written.join('')) }]);
}

/** Each line takes the place, and the look, of one that stood there. */
function linesFor(text: string, count: number): string[] {
  if (count < 2) return [text];
  const lines = text.split(/(?:\r?\n)+/);
  return [...lines.slice(0, count - 1), lines.slice(count - 1).join('\n\n')];
}

/** Gives a cell another text. Words that stay keep their look. */
export function fillCellInDocx(bytes: Buffer, { cell, text }: CellToFill): Buffer {
  return withMainText(bytes, (xml) => {
    const place = cellAt(xml, cell);
    if (xml.slice(place.start, place.end).includes('<w:tbl>'))
      throw new Error('that cell holds a table of its own: change its words with "find" and "replace"');
    const filled = Array.from(spansOf(xml.slice(place.start, place.end), 'w:p'), ({ start, end }) => ({
      start: place.start + start,
      end: place.start + end,
    })).filter(({ start, end }) => textOfAll(xml.slice(start, end), 'w:t').trim());
    const lines = linesFor(text, filled.length);
    const changed =
      filled.length > 0
        ? // From the end, since that moves nothing above it.
          filled.reduceRight(
            (written, paragraph, at) => replaceInPart(written, ALL, lines[at] ?? '', paragraph).xml,
            xml,
          )
        : typedInto(xml, place, text);
    return withoutLeftovers(xml, changed);
  });
}
