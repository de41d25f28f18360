// Where a document is to be written on by hand, and what that makes of its paragraphs and tables.
import { sum } from '../../../../shared/basics/numbers.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { SIDE_BY_SIDE } from '../text/dialect.ts';
import { allTextIn, readTask, textOf } from '../text/spans.ts';
import type { DocumentKind } from './kinds.ts';
import { partedPages } from './page-breaks.ts';
import { textRoom, type Sheet } from './paper.ts';
import { isBlank, isToFillIn } from './table-layout.ts';

export const BLANK_LINE = /_{3,}/;
/** With nothing beside it. */
export const ONLY_LINE = /^\s*_{3,}\s*$/;

/** How wide a line to write on is drawn, in the size of its letters, where its place has the room. */
export const lineWidth = (written: string) => written.trim().length / 2;

/** Within a word, as in a file's name, they are signs of it. */
export const LINES_TO_DRAW = /(?<![\p{L}\p{N}])_{3,}(?![\p{L}\p{N}])/gu;

/** Of a wide letter, in its size. */
const LETTER = 0.55;
/** Of a line to write on that has less room than it wants. */
const LEAST_SHARE = 0.25;

/** For more than a word. Nothing tears a shorter one, so a Word file has it as it is written. */
export const LONG_LINE = /(?<![\p{L}\p{N}])_{8,}(?![\p{L}\p{N}])/gu;

const textWidths = (line: string, type: number) =>
  line.split(LONG_LINE).map((text) => text.length * LETTER * type);
const lineWidths = (line: string, type: number) =>
  Array.from(line.matchAll(LONG_LINE), ([written]) => lineWidth(written) * type);

/** The part of their width with which the long lines to write on leave a line of text whole, in letters of this size. 0 where it goes on over several. */
export function shareOfLines(line: string, type: number, room: number): number {
  const share = (room - sum(textWidths(line, type))) / (sum(lineWidths(line, type)) || 1);
  return share < LEAST_SHARE ? 0 : Math.min(1, share);
}

/** Where these lines end, in points. None where the text goes on over several. */
export function endsOfLines(line: string, type: number, room: number): number[] {
  const share = shareOfLines(line, type, room);
  const texts = textWidths(line, type);
  let end = 0;
  return share === 0
    ? []
    : lineWidths(line, type).map((width, at) => (end += (texts[at] ?? 0) + width * share));
}

/** In paragraphs of their own, where `begins` says so of a line and those above it. */
export function linesApart(
  block: Extract<MarkdownBlock, { type: 'p' }>,
  begins: (line: InlineRun[], above: InlineRun[]) => boolean,
): MarkdownBlock[] {
  const lines: InlineRun[][] = [[]];
  for (const run of block.c) {
    if (run.t === 'br') lines.push([]);
    else lines.at(-1)?.push(run);
  }
  const paragraphs: InlineRun[][] = [];
  for (const line of lines) {
    const last = paragraphs.at(-1);
    if (last && !begins(line, last)) last.push({ t: 'br' }, ...line);
    else paragraphs.push(line);
  }
  return paragraphs.length === 1 ? [block] : paragraphs.map((c) => ({ type: 'p', c }));
}

/** Each line to write on begins a paragraph, and so has room of its own. A name right below it stays there. */
export function withLinesApart(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  return blocks.flatMap((block): MarkdownBlock[] => {
    if (block.type === 'quote') return [{ ...block, blocks: withLinesApart(block.blocks) }];
    if (block.type === 'list') return [{ ...block, items: block.items.map(withLinesApart) }];
    return block.type === 'p' ? linesApart(block, (line) => BLANK_LINE.test(textOf(line))) : [block];
  });
}

/** A line with nothing before it is signed on, or takes a whole sentence. */
export const writingRoom = (text: string): 'sign' | 'write' | '' =>
  /^\s*_{4,}/.test(text) ? 'sign' : BLANK_LINE.test(text) ? 'write' : '';

const isToWriteOn = (block: MarkdownBlock | undefined) =>
  block?.type === 'p' && writingRoom(textOf(block.c)) === 'sign';

/** One that is read at a glance has at most so many rows below its head. */
export const ROWS_AT_A_GLANCE = 8;

/** No page's end parts such a table, nor what leads into it. */
export const isWhole = (block: MarkdownBlock | undefined) =>
  block?.type === 'table' && block.rows.length <= ROWS_AT_A_GLANCE;

/** Whether it stays with the paragraph above it: lines to write on with what they are the answer to, and a table with what leads into it. */
export const staysBelow = (block: MarkdownBlock | undefined) => isToWriteOn(block) || isWhole(block);

/** Blocks that no page's end parts, with the heading above them. Others stand alone. */
export function withTheirLines(blocks: readonly MarkdownBlock[]): MarkdownBlock[][] {
  const groups: MarkdownBlock[][] = [];
  for (const [at, block] of blocks.entries()) {
    const last = groups.at(-1);
    const above = blocks[at - 1]?.type;
    const isUnderHeading = above === 'h' && staysBelow(blocks[at + 1]);
    const isUnderText = isToWriteOn(block) || (isWhole(block) && (above === 'p' || above === 'h'));
    if (last && (isUnderText || isUnderHeading)) last.push(block);
    else groups.push([block]);
  }
  return groups;
}

/** The least height of a row to write in, in points. */
export const LEAST_ROW = 25;

/** More would tear the lines of a form apart. */
const MOST_ABOVE = 10;

/** Room for a pen above a line to write on, in points. It gets half of what the rows of its paper have more than they need. */
export const aboveLine = (room: 'write' | 'sign', { writingRow }: { writingRow: number }) =>
  ({ write: 6, sign: 22 })[room] + Math.min(MOST_ABOVE, (writingRow - LEAST_ROW) / 2);

type Table = Extract<MarkdownBlock, { type: 'table' }>;

/** With room to write beside a name in every row, the first one is a row like the others. */
function isForm(texts: readonly string[], rows: Table['rows']): boolean {
  const isOpen = (column: number) => rows.every((cells) => !textOf(cells[column] ?? []).trim());
  return texts[0] !== '' && texts.some((text, column) => !text && isOpen(column));
}

/** A first row without words names no columns. It is empty, or has lines to sign on. */
export function rowsOf({ head, rows }: Table): { head?: Table['head']; rows: Table['rows'] } {
  const texts = head.map((cell) => textOf(cell).trim());
  if (isForm(texts, rows)) return { rows: [head, ...rows] };
  if (texts.some((text) => !isBlank(text))) return { head, rows };
  const isRow = rows.length === 0 || texts.some((text) => text && text !== SIDE_BY_SIDE);
  return { rows: isRow ? [head, ...rows] : rows };
}

export function tableTexts({ head, rows }: Table): string[][] {
  return [head, ...rows].map((row) => row.map(textOf));
}

const FEWEST_STRIPS = 3;

/** The same cell again and again, in a single row, is for strips to tear off. */
export function stripsIn(table: Table): Table['head'] | null {
  const { head, rows } = rowsOf(table);
  const [cells = [], ...others] = [...(head ? [head] : []), ...rows];
  const [first = '', ...texts] = cells.map((cell) => textOf(cell).trim());
  const isRepeated = texts.length + 1 >= FEWEST_STRIPS && texts.every((text) => text === first);
  return others.length === 0 && isRepeated && !isBlank(first) ? cells : null;
}

/** Without strips to tear off, which are none to their reader. */
export const tablesIn = (blocks: readonly MarkdownBlock[]) =>
  blocks.filter((block) => block.type === 'table').filter((table) => !stripsIn(table));

/** "10 x 15 cm" */
const SIZE = /^([\d.]+) *[x×] *([\d.]+) *(cm|mm)$/i;
/** One as in a passport, and in a notice a print that lies on its side. */
const USUAL_PHOTO = { notice: '15 x 10 cm', other: '35 x 45 mm' };
const POINTS = { cm: 28.35, mm: 2.835 };

export interface PhotoPlace {
  /** In points. */
  width: number;
  height: number;
  /** The text goes on beside it, where that has most of the page's width. A notice is a single column. */
  isBeside: boolean;
}

const textIn = (table: Table) => tableTexts(table).flat().join('').trim();

/** A single cell with nothing in it but perhaps its size is the place for a photo. */
export const isPhoto = (table: Table) =>
  table.head.length === 1 && (!textIn(table) || SIZE.test(textIn(table)));

export function photoIn(table: Table, draft: Sheet & { kind: DocumentKind }): PhotoPlace | null {
  if (!isPhoto(table)) return null;
  const usual = USUAL_PHOTO[draft.kind === 'notice' ? 'notice' : 'other'];
  const [, across, down, unit] = SIZE.exec(textIn(table) || usual) ?? [];
  const points = (side = '') => Math.round(Number(side) * POINTS[unit?.toLowerCase() === 'cm' ? 'cm' : 'mm']);
  const room = textRoom(draft).width;
  const width = Math.min(points(across), room);
  return { width, height: points(down), isBeside: draft.kind !== 'notice' && width < room / 2 };
}

/** What a table's lines are for: to be read along, to write between, or nothing, as around signatures. */
export function linesOf(table: Table): 'usual' | 'form' | 'bare' {
  const texts = tableTexts(table);
  if (texts.some((row) => row.some((cell) => BLANK_LINE.test(cell)) && row.every(isBlank))) return 'bare';
  if (texts[0]?.every((cell) => cell === SIDE_BY_SIDE)) return 'bare';
  return isToFillIn(texts) ? 'form' : 'usual';
}

/** A row with nothing in it that is the only one is to be signed in, or takes a longer answer. */
export const isToSignIn = (rows: Table['rows']) =>
  rows.length === 1 && rows.every((cells) => cells.every((cell) => !textOf(cell).trim()));

/** Whether a page is there to be written in, as of a worksheet or a form. What is read counts by its blocks, items and rows. */
function isPageForPen(page: readonly MarkdownBlock[]): boolean {
  const placeOf = (block: MarkdownBlock | undefined) => {
    if (block?.type !== 'p') return 'read';
    if (BLANK_LINE.test(textOf(block.c))) return 'write';
    return readTask(block.c) || /^\s*[☐□]/.test(textOf(block.c)) ? 'tick' : 'read';
  };
  const places = page.flatMap((block) => {
    if (block.type === 'p') return placeOf(block);
    // A question has its line to write on below it.
    if (block.type === 'list')
      return block.items.map((item) => (item.some(isToWriteOn) ? 'write' : placeOf(item[0])));
    if (block.type !== 'table') return [];
    return rowsOf(block).rows.map(() => (linesOf(block) === 'form' ? 'write' : 'read'));
  });
  // What is only ticked may be read on a screen.
  return places.includes('write') && places.filter((place) => place === 'read').length < places.length / 2;
}

/** Slips such as receipts are made alike, each with its line to sign, so the lines between them are there to cut along. */
export function isCutUp(body: readonly MarkdownBlock[]): boolean {
  const ends = [...body.flatMap(({ type }, at) => (type === 'hr' ? at : [])), body.length];
  const slips = ends.map((end, at) => body.slice(at === 0 ? 0 : (ends[at - 1] ?? 0) + 1, end));
  const kindOf = (slip: readonly MarkdownBlock[]) =>
    slip.map((block) => `${block.type} ${runsRtl(allTextIn([block]), false)}`).join();
  const isSigned = (slip: readonly MarkdownBlock[]) =>
    slip.some((block) => BLANK_LINE.test(allTextIn([block])));
  return slips.length > 1 && slips.every((slip) => isSigned(slip) && kindOf(slip) === kindOf(slips[0] ?? []));
}

/** The answers may stand on a page of their own. */
export const isForPen = ({ kind, body }: { kind: DocumentKind; body: readonly MarkdownBlock[] }): boolean =>
  kind !== 'letter' && kind !== 'cv' && partedPages(body).some(isPageForPen);
