// A page's runs of text as Markdown: paragraphs, headings, list items and tables. Distances are in line heights.
import { sum } from '../../../../shared/basics/numbers.ts';
import { escapeCell, heading, markdownTable } from '../extracted-text.ts';
import { medianHeight, toLines, type Line, type PdfTextItem } from './lines.ts';
import { textsOn } from './texts.ts';

const COLUMN_GAP = 1.5;
const MAX_COLUMNS = 12;
const MAX_ROW_DISTANCE = 3;
const HEADING = { minor: 1.25, major: 1.7, maxChars: 120 };
const PARAGRAPH_DISTANCE = 1.8;
const BULLET = /^[•●▪◦‣]\s+/;
const LIST_ITEM = /^(?:[•●▪◦‣*-]|\d{1,3}[.)])\s/;
/** Letters only: "2019- 2020" is a range, not a broken word. */
const BROKEN_WORD = /(?<=\p{L})- (?=\p{L})/gu;

export interface PageLayout {
  markdown: string;
  tables: number;
  /** Other than white space. */
  chars: number;
}

export function inkedChars(text: string): number {
  return text.replace(/\s/g, '').length;
}

/** Where the columns of some lines begin. */
function anchorsOf(lines: readonly Line[], gap: number): number[] {
  const anchors: number[] = [];
  for (const x of lines
    .flatMap(({ cells }) => cells.map((cell) => cell.x))
    .sort((first, second) => first - second)) {
    if (x - (anchors.at(-1) ?? -Infinity) > gap) anchors.push(x);
  }
  return anchors;
}

function isTable(rows: readonly Line[], anchors: readonly number[]): boolean {
  const fitsRows = rows.some(({ cells }) => anchors.length <= cells.length + 1);
  return rows.length >= 2 && anchors.length >= 2 && anchors.length <= MAX_COLUMNS && fitsRows;
}

/** The lines from `start` on that have several cells and follow each other closely. */
function rowsFrom(lines: readonly Line[], start: number): Line[] {
  const rows: Line[] = [];
  for (let line = lines[start]; line && line.cells.length >= 2; line = lines[start + rows.length]) {
    const above = rows.at(-1);
    if (above && above.y - line.y >= MAX_ROW_DISTANCE * above.height) break;
    rows.push(line);
  }
  return rows;
}

function tableMarkdown(rows: readonly Line[], anchors: readonly number[]): string {
  function columnsOf({ cells }: Line): string[] {
    const columns = anchors.map((): string[] => []);
    for (const { x, text } of cells) {
      const distances = anchors.map((anchor) => Math.abs(anchor - x));
      columns[distances.indexOf(Math.min(...distances))]?.push(escapeCell(text));
    }
    return columns.map((texts) => texts.join(' '));
  }
  return markdownTable(rows.map(columnsOf), anchors.length);
}

/** A heading or a list item; null for a line of a paragraph. */
function ownBlock(text: string, relativeHeight: number): string | null {
  if (relativeHeight > HEADING.minor && text.length < HEADING.maxChars)
    return heading(relativeHeight > HEADING.major ? 1 : 2, text);
  return LIST_ITEM.test(text) ? text.replace(BULLET, '- ') : null;
}

function blocksOf(lines: readonly Line[], usualHeight: number): { blocks: string[]; tables: number } {
  const blocks: string[] = [];
  let paragraph: string[] = [];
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
    const anchors = anchorsOf(rows, COLUMN_GAP * usualHeight);
    if (isTable(rows, anchors)) {
      closeParagraph(tableMarkdown(rows, anchors));
      tables++;
      tableEnd = index + rows.length;
      continue;
    }
    const text = (line.rightToLeft ? line.cells.toReversed() : line.cells)
      .map((cell) => cell.text)
      .join('  ');
    const block = ownBlock(text, line.height / usualHeight);
    const above = lines[index - 1];
    const standsApart = above && above.y - line.y > PARAGRAPH_DISTANCE * Math.max(above.height, line.height);
    if (block || standsApart) closeParagraph(block);
    if (!block) paragraph.push(text);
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
