// The text of a paragraph as the writers take it: a flat list, each piece with all marks that hold for it.
import type { HighlightColor } from '../../../../shared/markdown/highlight.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';

interface Marks {
  bold?: true;
  italic?: true;
  struck?: true;
  code?: true;
  href?: string;
  highlight?: HighlightColor;
  /** Where its picture lies. The text stands in for one that cannot be shown. */
  picture?: string;
}

export interface InlineSpan extends Marks {
  /** Never empty. A line break is one in the document. */
  text: string;
}

const MARK_OF = { strong: { bold: true }, em: { italic: true }, del: { struck: true } } as const;

export function spansOf(runs: readonly InlineRun[], marks: Marks = {}): InlineSpan[] {
  return runs.flatMap((run): InlineSpan[] => {
    switch (run.t) {
      case 'text':
        return [{ text: run.v, ...marks }];
      case 'br':
        return [{ text: '\n', ...marks }];
      case 'code':
        return [{ text: run.v, ...marks, code: true }];
      case 'image':
        return [{ text: run.alt, ...marks, italic: true, picture: run.src }];
      case 'link':
        return spansOf(run.c, { ...marks, href: run.href });
      case 'mark':
        return spansOf(run.c, { ...marks, highlight: run.color });
      default:
        return spansOf(run.c, { ...marks, ...MARK_OF[run.t] });
    }
  });
}

export function textOf(runs: readonly InlineRun[]): string {
  return spansOf(runs)
    .map(({ text }) => text)
    .join('');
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

const TASK = /^\[([ xX])\]\s+/;

/** The box of a task, such as "- [x] Done", and its text. Null for any other text. */
export function readTask(runs: readonly InlineRun[]): { box: '☐' | '☑'; runs: InlineRun[] } | null {
  const [first, ...others] = runs;
  const [opening, mark] = first?.t === 'text' ? (TASK.exec(first.v) ?? []) : [];
  if (first?.t !== 'text' || opening === undefined) return null;
  const rest = first.v.slice(opening.length);
  return { box: mark === ' ' ? '☐' : '☑', runs: rest ? [{ t: 'text', v: rest }, ...others] : others };
}
