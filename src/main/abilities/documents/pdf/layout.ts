// A page's runs of text as Markdown: paragraphs, headings, list items and tables. Distances are in line heights.
import { sum } from '../../../../shared/basics/numbers.ts';
import { escapeCell, heading, markdownTable } from '../extracted-text.ts';
import { medianHeight, toLines, type Extent, type Line, type PdfTextItem } from './lines.ts';
import { textsOn } from './texts.ts';

const MAX_COLUMNS = 12;
const MAX_ROW_DISTANCE = 3;
const HEADING = { minor: 1.25, major: 1.7, maxChars: 120 };
const PARAGRAPH_DISTANCE = 1.8;
/** Word takes most of them from fonts of its own, whose signs begin at U+F000. */
const BULLET = /^[•●▪◦‣\uF000-\uF0FF]\s+/;
const LIST_ITEM = /^(?:[•●▪◦‣\uF000-\uF0FF*-]|\d{1,3}[.)])\s/;
/** Any sign, "(a)", "iv.", "2)" and "4.1" where they stand by themselves. */
const MARKER = /^(?:[^\p{L}\p{N}]|\(?(?:\d{1,3}|[a-z]|[ivx]{1,5})[.)]|\d{1,3}(?:\.\d{1,3})+\.?)$/iu;
/** Letters only: "2019- 2020" is a range, not a broken word. */
const BROKEN_WORD = /(?<=\p{L})[-\u00AD\u2010] (?=\p{L})/gu;

export interface PageLayout {
  markdown: string;
  tables: number;
  /** Other than white space. */
  chars: number;
}

export function inkedChars(text: string): number {
  return text.replace(/\s/g, '').length;
}

const areAbove = (one: Extent, other: Extent) => one.x < other.end && other.x < one.end;

const gapOf = (one: Extent, other: Extent) => Math.max(0, other.x - one.end, one.x - other.end);

/** A heading in the middle of a wide column stands above none of its cells. It belongs to the nearest column without one. */
function withHeadings(columns: readonly Extent[], [head, ...body]: readonly Line[]): Extent[] {
  const named = [...columns];
  for (const heading of head?.cells ?? []) {
    const at = named.findIndex((column) => areAbove(column, heading));
    const own = named[at];
    if (
      !own ||
      /\d/.test(heading.text) ||
      body.some(({ cells }) => cells.some((cell) => areAbove(cell, own)))
    )
      continue;
    const [nearest] = [named[at - 1], named[at + 1]]
      .filter((column) => column !== undefined)
      .filter((column) => !head?.cells.some((cell) => areAbove(cell, column)))
      .toSorted((one, other) => gapOf(one, own) - gapOf(other, own));
    if (!nearest) continue;
    const both = { x: Math.min(nearest.x, own.x), end: Math.max(nearest.end, own.end) };
    named.splice(Math.min(at, named.indexOf(nearest)), 2, both);
  }
  return named;
}

/** From the left. A cell that stands over the gap between two others, such as a heading of both, is in no column. */
function cellsInColumns(rows: readonly Line[]): Extent[] {
  const cells = rows.flatMap((row) => row.cells.map(({ x, end }) => ({ x, end, isGap: false })));
  const gaps = rows.flatMap((row) =>
    row.cells.slice(1).map(({ x }, index) => ({ x: row.cells[index]?.end ?? x, end: x, isGap: true })),
  );
  let nextGapEnd = Infinity;
  const inColumns: Extent[] = [];
  for (const { isGap, ...extent } of [...cells, ...gaps].sort((one, other) => other.x - one.x)) {
    if (isGap) nextGapEnd = Math.min(nextGapEnd, extent.end);
    else if (extent.end <= nextGapEnd) inColumns.push(extent);
  }
  return inColumns.reverse();
}

/** What stands above each other is a column, however it is aligned. */
function columnsOf(rows: readonly Line[]): Extent[] {
  const columns: Extent[] = [];
  for (const { x, end } of cellsInColumns(rows)) {
    const last = columns.at(-1);
    if (last && x < last.end) last.end = Math.max(last.end, end);
    else columns.push({ x, end });
  }
  return withHeadings(columns, rows);
}

function isTable(rows: readonly Line[], columns: readonly Extent[]): boolean {
  const fitsRows = rows.some(({ cells }) => columns.length <= cells.length + 1);
  return rows.length >= 2 && columns.length >= 2 && columns.length <= MAX_COLUMNS && fitsRows;
}

const textsIn = ({ cells, rightToLeft }: Line) =>
  (rightToLeft ? cells.toReversed() : cells).map(({ text }) => text);

/** A list item or a clause whose number stands far from it. That is no table of two columns. */
function itemOn(line: Line): string | null {
  const [marker = '', text = '', ...more] = textsIn(line);
  return more.length === 0 && MARKER.test(marker) && /\p{L}/u.test(text) ? `${marker} ${text}` : null;
}

const standsApart = (line: Line, above: Line) =>
  above.y - line.y > PARAGRAPH_DISTANCE * Math.max(above.height, line.height);

const isRow = ({ cells }: Line) => cells.length > 1;

/** A cell's text may take lines of its own, above or below those of its row. A paragraph is under several cells. */
function isPartOf(row: Line, line: Line, above: Line, below?: Line): boolean {
  const isNear = !standsApart(line, above) || (below && isRow(below) && !standsApart(below, line));
  const [cell] = line.cells;
  return Boolean(isNear) && row.cells.filter((other) => cell && areAbove(other, cell)).length <= 1;
}

/** The lines from `start` on that follow each other closely and have several cells, with what is part of a cell between them. */
function rowsFrom(lines: readonly Line[], start: number): Line[] {
  const rows: Line[] = [];
  let end = 0;
  for (const [index, line] of lines.slice(start).entries()) {
    const [row, above, below] = [rows[end - 1], rows.at(-1), lines[start + index + 1]];
    const isNear = !above || above.y - line.y < MAX_ROW_DISTANCE * above.height;
    if (!isNear || line.cells.length > MAX_COLUMNS || itemOn(line)) break;
    if (!isRow(line) && !(row && above && isPartOf(row, line, above, below))) break;
    rows.push(line);
    if (isRow(line)) end = rows.length;
  }
  return rows.slice(0, end);
}

/** The first column of an Arabic table stands at its right. */
function tableMarkdown(rows: readonly Line[], fromLeft: readonly Extent[]): string {
  const isFromRight = rows.filter(({ rightToLeft }) => rightToLeft).length > rows.length / 2;
  const columns = isFromRight ? fromLeft.toReversed() : fromLeft;
  function textsOf({ cells }: Line): string[] {
    const texts = columns.map((): string[] => []);
    for (const { x, end, text } of cells) {
      const distances = columns.map((column) => gapOf(column, { x, end }));
      texts[distances.indexOf(Math.min(...distances))]?.push(escapeCell(text));
    }
    return texts.map((inColumn) => inColumn.join(' '));
  }
  return markdownTable(rows.map(textsOf), columns.length);
}

function headingOn(text: string, relativeHeight: number): string | null {
  if (relativeHeight <= HEADING.minor || text.length >= HEADING.maxChars) return null;
  return heading(relativeHeight > HEADING.major ? 1 : 2, text);
}

/** From where the line begins, which is at its right when it reads from there. */
function extentOf({ cells, rightToLeft }: Line): Extent {
  const [x, end] = [cells[0]?.x ?? 0, cells.at(-1)?.end ?? 0];
  return rightToLeft ? { x: -end, end: -x } : { x, end };
}

/** An item of a list goes on where a line is indented and its first word had no room on the line above. */
function goesOn(item: Line, above: Line, line: Line): boolean {
  const { x, end } = extentOf(line);
  const text = textsIn(line).join(' ');
  const [firstWord = ''] = text.split(' ', 1);
  const neededWidth = ((end - x) * firstWord.length) / text.length + line.height;
  return x > extentOf(item).x + line.height / 2 && extentOf(above).end + neededWidth > end;
}

function blocksOf(lines: readonly Line[], usualHeight: number): { blocks: string[]; tables: number } {
  const blocks: string[] = [];
  let paragraph: string[] = [];
  let item: Line | null = null;
  let tables = 0;
  function closeParagraph(next?: string | null): void {
    if (paragraph.length > 0) blocks.push(paragraph.join(' ').replace(BROKEN_WORD, ''));
    paragraph = [];
    if (next) blocks.push(next);
  }

  let tableEnd = 0;
  for (const [index, line] of lines.entries()) {
    if (index < tableEnd) continue;
    const rows = rowsFrom(lines, index);
    const columns = columnsOf(rows);
    if (isTable(rows, columns)) {
      closeParagraph(tableMarkdown(rows, columns));
      tables++;
      tableEnd = index + rows.length;
      continue;
    }
    const marked = itemOn(line);
    const text = marked ?? textsIn(line).join('  ');
    const title = headingOn(text, line.height / usualHeight);
    const isItem = marked !== null || LIST_ITEM.test(text);
    const above = lines[index - 1];
    const isApart = above && (standsApart(line, above) || (item && !goesOn(item, above, line)));
    if (title || isItem || isApart) {
      closeParagraph(title);
      item = isItem ? line : null;
    }
    if (!title) paragraph.push(text.replace(BULLET, '- '));
  }
  closeParagraph();
  return { blocks, tables };
}

export function layoutPage(items: readonly PdfTextItem[]): PageLayout {
  const texts = textsOn(items).map(toLines);
  const lines = texts.flat();
  const usualHeight = medianHeight(lines.map(({ height }) => height));
  const written = texts.map((text) => blocksOf(text, usualHeight));
  return {
    markdown: written.flatMap(({ blocks }) => blocks).join('\n\n'),
    tables: sum(written.map(({ tables }) => tables)),
    chars: sum(lines.flatMap(({ cells }) => cells.map(({ text }) => inkedChars(text)))),
  };
}
