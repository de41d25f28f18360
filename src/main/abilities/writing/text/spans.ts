// The text of a paragraph as the writers take it: a flat list, each piece with all marks that hold for it.
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import { IN_GROUPS } from '../../../../shared/language/number-order.ts';
import type { HighlightColor } from '../../../../shared/markdown/highlight.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { HIDDEN, unhidden } from './dialect.ts';
import { formulaText, readFormula, withoutLastSign, type Formula } from './formula.ts';

interface Marks {
  bold?: true;
  italic?: true;
  struck?: true;
  underlined?: true;
  /** Above the line, as in "m²", or below it. */
  script?: 'raised' | 'lowered';
  code?: true;
  href?: string;
  highlight?: HighlightColor;
  /** Where its picture lies. The text stands in for one that cannot be shown. */
  picture?: string;
  /** That of the picture, as it was asked for. */
  width?: string;
}

export interface InlineSpan extends Marks {
  /** Never empty. A line break is one in the document. */
  text: string;
  /** What the text says in one line. */
  formula?: Formula;
}

const MARK_OF = { strong: { bold: true }, em: { italic: true }, del: { struck: true } } as const;

/** The width stands behind the words: "Logo|120" or "Plan|50%". */
function pictureWords(alt: string): Pick<InlineSpan, 'text' | 'width'> {
  const [, words = alt, width] = /^([^]*?)\|\s*([\d.]+\s*(?:%|px|cm|mm|in|pt)?)\s*$/.exec(alt) ?? [];
  return { text: words.trim() || 'image', ...(width && { width }) };
}

/** A box to tick belongs to the word behind it, as in "☐ Yes  ☐ No", and several stand together. */
const besideTheirWords = (text: string) =>
  text.replace(/(?<![☐□ ]) +(?=[☐□])/g, '\u2003').replace(/(?<=[☐□]) +/g, '\u00A0');

function flatSpans(runs: readonly InlineRun[], marks: Marks = {}): InlineSpan[] {
  return runs.flatMap((run): InlineSpan[] => {
    switch (run.t) {
      case 'text':
        return [{ text: besideTheirWords(run.v), ...marks }];
      case 'br':
        return [{ text: '\n', ...marks }];
      case 'code':
        return [{ text: run.v, ...marks, code: true }];
      case 'image':
        return [{ ...pictureWords(run.alt), ...marks, italic: true, picture: run.src }];
      case 'link':
        return flatSpans(run.c, { ...marks, href: run.href });
      case 'mark':
        return flatSpans(run.c, { ...marks, highlight: run.color });
      default:
        return flatSpans(run.c, { ...marks, ...MARK_OF[run.t] });
    }
  });
}

/** The tags that have no Markdown, and those that models write all the same. */
const TAGS: ReadonlyMap<string, Marks> = new Map<string, Marks>([
  ['sup', { script: 'raised' }],
  ['sub', { script: 'lowered' }],
  ['u', { underlined: true }],
  ['ins', { underlined: true }],
  ['b', { bold: true }],
  ['strong', { bold: true }],
  ['i', { italic: true }],
  ['em', { italic: true }],
  ['s', { struck: true }],
  ['del', { struck: true }],
  ['mark', { highlight: 'yellow' }],
  ['kbd', { code: true }],
]);
const TAG = new RegExp(String.raw`(</?(?:${[...TAGS.keys()].join('|')})>)`, 'i');

/** The spans with their tags read. One that is opened and never closed stays text, as it is what the text speaks of. */
function withTags(spans: readonly InlineSpan[]): InlineSpan[] {
  if (!spans.some(({ text }) => TAG.test(text))) return [...spans];
  const pieces = spans.flatMap((span): InlineSpan[] =>
    span.code || span.picture !== undefined
      ? [span]
      : span.text.split(TAG).flatMap((text) => (text ? [{ ...span, text }] : [])),
  );
  const nameOf = ({ text, code }: InlineSpan) =>
    code ? '' : (/^<\/?(\w+)>$/.exec(text)?.[1]?.toLowerCase() ?? '');
  const marks: { from: number; to: number; mark: Marks }[] = [];
  const open: { name: string; at: number }[] = [];
  for (const [at, piece] of pieces.entries()) {
    const name = nameOf(piece);
    const mark = TAGS.get(name);
    if (!mark) continue;
    if (!piece.text.startsWith('</')) {
      open.push({ name, at });
      continue;
    }
    const opened = open.findLastIndex((each) => each.name === name);
    if (opened >= 0) marks.push({ from: open[opened]?.at ?? 0, to: at, mark });
    open.length = opened >= 0 ? opened : open.length;
  }
  const read = new Set(marks.flatMap(({ from, to }) => [from, to]));
  return pieces.flatMap((piece, at) => {
    if (read.has(at)) return [];
    const own = marks.filter(({ from, to }) => from < at && at < to);
    return [Object.assign({}, piece, ...own.map(({ mark }) => mark))];
  });
}

function withFormulas(spans: readonly InlineSpan[]): InlineSpan[] {
  return spans.flatMap((span): InlineSpan[] =>
    span.text.split(HIDDEN).flatMap((text, at): InlineSpan[] => {
      if (at % 2 === 0) return text ? [{ ...span, text }] : [];
      const { formula, rest } = withoutLastSign(readFormula(unhidden(text)));
      const spans = [
        { ...span, text: formulaText(formula), formula },
        { ...span, text: rest },
      ];
      return spans.filter((each) => each.text);
    }),
  );
}

export function spansOf(runs: readonly InlineRun[]): InlineSpan[] {
  return withFormulas(withTags(flatSpans(runs)));
}

export function textOf(runs: readonly InlineRun[]): string {
  return spansOf(runs)
    .map(({ text }) => text)
    .join('');
}

/** A title in two languages stands on the side of its first one. */
export const firstLineOf = (runs: readonly InlineRun[]) => textOf(runs).split('\n', 1)[0] ?? '';

/** A line of a paragraph, which runs as its own words do. */
export interface SpanLine {
  spans: InlineSpan[];
  rtl: boolean;
}

/** `rtl` is the direction of the paragraph. */
export function linesOf(spans: readonly InlineSpan[], rtl: boolean): SpanLine[] {
  const lines: InlineSpan[][] = [[]];
  for (const span of spans) {
    if (span.text === '\n') lines.push([]);
    else lines.at(-1)?.push(span);
  }
  return lines.map((line) => ({ spans: line, rtl: runsRtl(line.map(({ text }) => text).join(''), rtl) }));
}

/** Every piece of running text in the blocks, in order. Code has none. */
export function textsIn(blocks: readonly MarkdownBlock[]): InlineRun[][] {
  return blocks.flatMap((block): InlineRun[][] => {
    switch (block.type) {
      case 'p':
      case 'h':
        return [block.c];
      case 'quote':
        return textsIn(block.blocks);
      case 'list':
        return block.items.flatMap(textsIn);
      case 'table':
        return [block.head, ...block.rows].flat();
      default:
        return [];
    }
  });
}

/** The same as one text. */
export const allTextIn = (blocks: readonly MarkdownBlock[]): string => textsIn(blocks).map(textOf).join('\n');

/** A telephone number begins with + or 0, and an account number has more groups, of which one may name the bank. It is read and copied as one. */
export const GROUPED_NUMBER = new RegExp(
  String.raw`(?<![\d\p{L}])(?:\+\d+(?: \(?\d[\d)]*)+|0\d+(?: \d{2,})+|(?:\p{Lu}{2})?\d+(?: \p{Lu}{4})?(?: \d{2,}){2,}|${IN_GROUPS})(?!\d)`,
  'gu',
);

const TASK = /^\[([ xX])\]\s+/;

/** The box of a task, such as "- [x] Done", and its text. Null for any other text. */
export function readTask(runs: readonly InlineRun[]): { box: '☐' | '☑'; runs: InlineRun[] } | null {
  const [first, ...others] = runs;
  const [opening, mark] = first?.t === 'text' ? (TASK.exec(first.v) ?? []) : [];
  if (first?.t !== 'text' || opening === undefined) return null;
  const rest = first.v.slice(opening.length);
  return { box: mark === ' ' ? '☐' : '☑', runs: rest ? [{ t: 'text', v: rest }, ...others] : others };
}
