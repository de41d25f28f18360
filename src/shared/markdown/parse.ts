// The one Markdown reader of the program, for what models and users write. No text makes it fail.
import { parseInline } from './inline.ts';
import {
  fenceOf,
  headingOf,
  indentOf,
  isBlank,
  isRule,
  isTableSeparator,
  listMarker,
  outdent,
  quotedText,
  splitRow,
  type ListMarker,
} from './lines.ts';
import type { MarkdownBlock } from './nodes.ts';

const DEEPEST_HEADING = 4;
/** Past this depth, quote and list markers are plain text. */
const DEEPEST_NESTING = 6;

interface Place {
  lines: readonly string[];
  index: number;
  line: string;
  depth: number;
}

/** A block that begins at the place, and the index of the first line after it. */
type BlockRule = (place: Place) => { block: MarkdownBlock; next: number } | null;

/** The index of the first line from `from` on that does not pass `test`. */
function skipWhile(lines: readonly string[], from: number, test: (line: string) => boolean): number {
  let index = from;
  while (index < lines.length && test(lines[index] ?? '')) index++;
  return index;
}

const readFence: BlockRule = ({ lines, index, line }) => {
  const fence = fenceOf(line);
  if (!fence) return null;
  const end = skipWhile(lines, index + 1, (inner) => {
    const closing = fenceOf(inner);
    return closing?.marker !== fence.marker || closing.lang !== '';
  });
  return {
    block: { type: 'code', lang: fence.lang, text: lines.slice(index + 1, end).join('\n') },
    next: end + 1,
  };
};

const readHeading: BlockRule = ({ index, line }) => {
  const heading = headingOf(line);
  if (!heading) return null;
  const level = Math.min(heading.level, DEEPEST_HEADING);
  return { block: { type: 'h', level, c: parseInline(heading.text) }, next: index + 1 };
};

const readRule: BlockRule = ({ index, line }) =>
  isRule(line) ? { block: { type: 'hr' }, next: index + 1 } : null;

const readQuote: BlockRule = ({ lines, index, depth }) => {
  const next = skipWhile(lines, index, (line) => quotedText(line) !== null);
  if (next === index) return null;
  const rests = lines.slice(index, next).map((line) => quotedText(line) ?? '');
  const blocks = depth > DEEPEST_NESTING ? [paragraphOf(rests)] : parseLines(rests, depth + 1);
  return { block: { type: 'quote', blocks }, next };
};

const readTable: BlockRule = ({ lines, index, line }) => {
  if (!line.includes('|') || !isTableSeparator(lines[index + 1] ?? '')) return null;
  const cellsOf = (row: string) => splitRow(row).map((cell) => parseInline(cell));
  const next = skipWhile(lines, index + 2, (row) => row.includes('|'));
  return {
    block: { type: 'table', head: cellsOf(line), rows: lines.slice(index + 2, next).map(cellsOf) },
    next,
  };
};

function isSibling(marker: ListMarker | null, first: ListMarker): marker is ListMarker {
  return marker?.indent === first.indent && marker.ordered === first.ordered;
}

/** An unindented line that runs on from the line before it. */
function isLazyContinuation(line: string): boolean {
  return !listMarker(line) && !headingOf(line) && !fenceOf(line) && quotedText(line) === null;
}

/** Takes away the indent that all lines after the first share. */
function dedent([first = '', ...rest]: string[]): string[] {
  const shared = rest.reduce(
    (least, line) => (isBlank(line) ? least : Math.min(least, indentOf(line))),
    Infinity,
  );
  return [first, ...rest.map((line) => outdent(line, shared))];
}

const readList: BlockRule = ({ lines, index, line: firstLine, depth }) => {
  const first = depth <= DEEPEST_NESTING ? listMarker(firstLine) : null;
  if (!first) return null;
  let item = [first.text];
  const items = [item];
  let next = index + 1;
  for (;;) {
    const filled = skipWhile(lines, next, isBlank);
    const line = lines[filled];
    if (line === undefined) break;
    const marker = listMarker(line);
    const isDeeper = indentOf(line) > first.indent;
    if (!isSibling(marker, first) && !isDeeper && (filled > next || !isLazyContinuation(line))) break;
    for (; next < filled; next++) item.push('');
    if (isSibling(marker, first)) items.push((item = [marker.text]));
    else item.push(isDeeper ? outdent(line, first.indent + 2) : line.trim());
    next++;
  }
  const parsed = items.map((itemLines) => parseLines(dedent(itemLines), depth + 1));
  return { block: { type: 'list', ordered: first.ordered, start: first.start, items: parsed }, next };
};

/** The first rule that applies takes the line. Each interrupts a running paragraph. */
const BLOCK_RULES = [readFence, readHeading, readRule, readQuote, readTable, readList];

function readBlock(place: Place): ReturnType<BlockRule> {
  for (const rule of BLOCK_RULES) {
    const found = rule(place);
    if (found) return found;
  }
  return null;
}

function paragraphOf(lines: readonly string[]): MarkdownBlock {
  return { type: 'p', c: parseInline(lines.join('\n')) };
}

function parseLines(lines: readonly string[], depth: number): MarkdownBlock[] {
  const blocks: MarkdownBlock[] = [];
  const paragraph: string[] = [];
  const flush = () => {
    if (paragraph.length > 0) blocks.push(paragraphOf(paragraph.splice(0)));
  };
  let index = 0;
  while (index < lines.length) {
    const line = lines[index] ?? '';
    const found = isBlank(line) ? null : readBlock({ lines, index, line, depth });
    if (found || isBlank(line)) flush();
    else paragraph.push(line.trim());
    if (found) blocks.push(found.block);
    index = found?.next ?? index + 1;
  }
  flush();
  return blocks;
}

export function parseMarkdown(text: string | null | undefined): MarkdownBlock[] {
  return parseLines((text ?? '').split(/\r\n?|\n/), 0);
}
