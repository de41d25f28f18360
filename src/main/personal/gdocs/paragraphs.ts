// Markdown as the paragraphs of a Google Doc. All positions count UTF-16 units, as Google Docs does.
import { widthOfRows } from '../../../shared/basics/numbers.ts';
import { type CalloutKind, readCallout } from '../../../shared/documents/callouts.ts';
import { chartRows, readChart } from '../../../shared/documents/chart.ts';
import type { HighlightColor } from '../../../shared/markdown/highlight.ts';
import { pictureWords } from '../../../shared/markdown/links.ts';
import type { InlineRun, MarkdownBlock } from '../../../shared/markdown/nodes.ts';
import { parseMarkdown } from '../../../shared/markdown/parse.ts';
import { cutAtBlank } from '../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';

const MAX_TABLE_ROWS = 200;
const MAX_TABLE_COLUMNS = 20;
/** Stands where a table will be. */
const TABLE_PLACEHOLDER = ' ';
const DEEPEST_LIST = 8;
const MAX_TITLE_LENGTH = 80;
const EARLIEST_TITLE_CUT = 40;
/** Google Docs drops these itself, and every later position would be wrong. */
const UNSAFE = /[\u0000-\u0008\u000C-\u001F\uE000-\uF8FF]/g;
/** A line break within a paragraph. */
const LINE_BREAK = '\v';

type NamedStyle = 'NORMAL_TEXT' | 'HEADING_1' | 'HEADING_2' | 'HEADING_3' | 'HEADING_4' | 'TITLE';

const HEADINGS = ['HEADING_1', 'HEADING_2', 'HEADING_3', 'HEADING_4'] as const;

type Mark =
  | { mark: 'bold' | 'italic' | 'strike' | 'code' }
  | { mark: 'link'; href: string }
  | { mark: 'highlight'; color: HighlightColor };

/** `to` is exclusive. */
export type StyleSpan = Mark & { from: number; to: number };

export interface DocsCell {
  text: string;
  spans: StyleSpan[];
}

export interface DocsParagraph extends DocsCell {
  style: NamedStyle;
  list?: { id: number; ordered: boolean; depth: number };
  quote?: boolean;
  code?: boolean;
  callout?: CalloutKind;
  table?: DocsCell[][];
}

interface Context {
  /** One for the whole conversion. */
  progress: { lists: number; wasCut: boolean };
  list?: DocsParagraph['list'];
  quote?: boolean;
}

function docSafe(text: string): string {
  return text.replace(/\r\n?/g, '\n').replace(UNSAFE, '');
}

const SIMPLE_MARKS = { strong: 'bold', em: 'italic', del: 'strike' } as const;

function markOf(run: Exclude<InlineRun, { t: 'text' | 'code' | 'br' | 'image' }>): Mark {
  if (run.t === 'link') return { mark: 'link', href: run.href };
  if (run.t === 'mark') return { mark: 'highlight', color: run.color };
  return { mark: SIMPLE_MARKS[run.t] };
}

/** Appends runs to a text, with a span for each mark that is around them. */
function flatten(runs: readonly InlineRun[], holder: DocsCell, marks: readonly Mark[]): void {
  for (const run of runs) {
    if (run.t === 'br') {
      if (holder.text && !holder.text.endsWith(LINE_BREAK)) holder.text += LINE_BREAK;
    } else if (run.t === 'text' || run.t === 'code') {
      const text = docSafe(run.v).replace(/[\n\t\v]/g, ' ');
      if (!text) continue;
      const from = holder.text.length;
      holder.text += text;
      const active: readonly Mark[] = run.t === 'code' ? [...marks, { mark: 'code' }] : marks;
      holder.spans.push(...active.map((mark) => ({ ...mark, from, to: holder.text.length })));
    } else if (run.t === 'image') flatten([pictureWords(run)], holder, marks);
    else flatten(run.c, holder, [...marks, markOf(run)]);
  }
}

function cellOf(runs: readonly InlineRun[], marks: readonly Mark[] = []): DocsCell {
  const cell: DocsCell = { text: '', spans: [] };
  flatten(runs, cell, marks);
  return { ...cell, text: cell.text.replaceAll(LINE_BREAK, ' ') };
}

function extrasOf({ list, quote }: Context): Pick<DocsParagraph, 'list' | 'quote'> {
  return { ...(list && { list }), ...(quote && { quote }) };
}

function inlinePara(
  runs: readonly InlineRun[],
  style: NamedStyle,
  extras: Partial<DocsParagraph>,
): DocsParagraph[] {
  const holder: DocsCell = { text: '', spans: [] };
  flatten(runs, holder, []);
  const text = holder.text.replace(/\v+$/, '');
  if (!text.trim()) return [];
  const spans = holder.spans
    .map((span) => ({ ...span, to: Math.min(span.to, text.length) }))
    .filter(({ from, to }) => from < to);
  return [{ text, spans, style, ...extras }];
}

/** A line that is bold from end to end. */
function boldLine(text: string, extras: Partial<DocsParagraph> = {}): DocsParagraph {
  return { text, spans: [{ mark: 'bold', from: 0, to: text.length }], style: 'NORMAL_TEXT', ...extras };
}

function tablePara(table: DocsCell[][]): DocsParagraph {
  return { text: TABLE_PLACEHOLDER, spans: [], style: 'NORMAL_TEXT', table };
}

function chartParas(text: string): DocsParagraph[] | null {
  const chart = readChart(text);
  if (!chart) return null;
  const cells = (row: readonly string[]) => row.map((cell) => ({ text: docSafe(cell), spans: [] }));
  const title = docSafe(chart.title);
  return [
    ...(title.trim() ? [boldLine(title)] : []),
    tablePara([['', '', ''], ...chartRows(chart)].map(cells)),
    ...chart.notes.flatMap((note) => inlinePara([{ t: 'text', v: note }], 'NORMAL_TEXT', {})),
  ];
}

function codeParas({ lang, text }: MarkdownBlock & { type: 'code' }, context: Context): DocsParagraph[] {
  const isChart = lang.toLowerCase() === 'chart' && !context.list && !context.quote;
  const chart = isChart ? chartParas(text) : null;
  if (chart) return chart;
  const lines = docSafe(text)
    .split('\n')
    .filter((line) => line.trim());
  return lines.map((line) => ({
    text: line.replaceAll('\t', '    '),
    spans: [],
    style: 'NORMAL_TEXT',
    code: true,
    ...extrasOf(context),
  }));
}

function calloutParas(blocks: readonly MarkdownBlock[], context: Context): DocsParagraph[] | null {
  const callout = context.list ? null : readCallout(blocks);
  if (!callout) return null;
  const body = blocksToParas(callout.blocks, context);
  return [boldLine(callout.label), ...body].map((para) => ({ ...para, callout: callout.kind }));
}

const isBlankRow = (row: readonly DocsCell[]) => row.every(({ text }) => !text.trim());

/** The cells that are kept of a table. What is beyond its limits counts as cut only if it says something. */
function tableCells(table: readonly InlineRun[][][], { progress }: Context): DocsCell[][] {
  const all = table.map((row) => row.map((cell) => cellOf(cell)));
  const kept = all.slice(0, MAX_TABLE_ROWS).map((row) => row.slice(0, MAX_TABLE_COLUMNS));
  const dropped = [...all.slice(MAX_TABLE_ROWS), ...all.map((row) => row.slice(MAX_TABLE_COLUMNS))];
  if (!dropped.every(isBlankRow)) progress.wasCut = true;
  const width = widthOfRows(kept);
  return kept
    .filter((row, index) => index === 0 || !isBlankRow(row))
    .map((row) => [...row, ...Array.from({ length: width - row.length }, () => ({ text: '', spans: [] }))]);
}

function tableParas({ head, rows }: MarkdownBlock & { type: 'table' }, context: Context): DocsParagraph[] {
  if (!context.list && !context.quote) {
    const cells = tableCells([head, ...rows], context);
    return cells.every(isBlankRow) ? [] : [tablePara(cells)];
  }
  return [head, ...rows].flatMap((row, index) => {
    const line: DocsCell = { text: '', spans: [] };
    row.forEach((cell, column) => {
      if (column > 0) line.text += ' | ';
      flatten(cell, line, index === 0 ? [{ mark: 'bold' }] : []);
    });
    const text = line.text.replaceAll(LINE_BREAK, ' ');
    if (!text.replaceAll('|', '').trim()) return [];
    return [{ ...line, text, style: 'NORMAL_TEXT' as const, ...extrasOf(context) }];
  });
}

/** A list within a list goes on with its bullets, one level in. */
function listParas({ ordered, items }: MarkdownBlock & { type: 'list' }, context: Context): DocsParagraph[] {
  const { list: outer, progress } = context;
  const list = outer
    ? { ...outer, depth: Math.min(DEEPEST_LIST, outer.depth + 1) }
    : { id: ++progress.lists, ordered, depth: 0 };
  return items.flatMap((item) => blocksToParas(item, { ...context, list }));
}

function blocksToParas(blocks: readonly MarkdownBlock[], context: Context): DocsParagraph[] {
  return blocks.flatMap((block): DocsParagraph[] => {
    switch (block.type) {
      case 'p':
        return inlinePara(block.c, 'NORMAL_TEXT', extrasOf(context));
      case 'h': {
        const heading = HEADINGS[Math.min(block.level, HEADINGS.length) - 1] ?? 'NORMAL_TEXT';
        return inlinePara(block.c, context.list ? 'NORMAL_TEXT' : heading, extrasOf(context));
      }
      case 'code':
        return codeParas(block, context);
      case 'quote':
        return (
          calloutParas(block.blocks, context) ?? blocksToParas(block.blocks, { ...context, quote: true })
        );
      case 'table':
        return tableParas(block, context);
      case 'list':
        return listParas(block, context);
      case 'hr':
        return [];
    }
  });
}

/** `wasCut` when a table held more than a document takes. */
export function docParagraphs(markdown: string): { paragraphs: DocsParagraph[]; wasCut: boolean } {
  const progress = { lists: 0, wasCut: false };
  const paragraphs = blocksToParas(parseMarkdown(docSafe(markdown)), { progress });
  return { paragraphs, wasCut: progress.wasCut };
}

/** A document's title: its first heading, else its first line. */
export function titleFor(markdown: string, fallback: string): string {
  const { paragraphs } = docParagraphs(markdown);
  const source = paragraphs.find(({ style }) => style !== 'NORMAL_TEXT') ?? paragraphs[0];
  const title = collapseSpaces(source?.text.split(LINE_BREAK)[0] ?? '');
  if (!title) return fallback;
  if (title.length <= MAX_TITLE_LENGTH) return title;
  return `${cutAtBlank(title, MAX_TITLE_LENGTH, EARLIEST_TITLE_CUT).trim()}…`;
}
