// Tells the line breaks that a writer meant, as in an address, from those of a text that was broken to fit a width.
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { textOf, textsIn } from './spans.ts';

/** No program that breaks running text into lines makes them as short as this. */
const LEAST_WIDTH = 55;
const FIRST_WORD = /^\s*(\S*)/;

/** A break was meant where the next word would have had room in the line. */
function settled(runs: readonly InlineRun[], width: number): InlineRun[] {
  const lines = textOf(runs).split('\n');
  let line = 0;
  const settle = (run: InlineRun): InlineRun => {
    if ('c' in run) return { ...run, c: run.c.map(settle) };
    if (run.t !== 'br') return run;
    const before = lines[line++] ?? '';
    const nextWord = FIRST_WORD.exec(lines[line] ?? '')?.[1] ?? '';
    const isMeant = !run.soft || before.length + 1 + nextWord.length <= width;
    return isMeant ? { t: 'br' } : { t: 'text', v: ' ' };
  };
  return runs.map(settle);
}

export function settleLineBreaks(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const lines = textsIn(blocks).flatMap((runs) => textOf(runs).split('\n'));
  const width = lines.reduce((widest, line) => Math.max(widest, line.length), LEAST_WIDTH);
  const settleBlock = (block: MarkdownBlock): MarkdownBlock => {
    switch (block.type) {
      case 'p':
      case 'h':
        return { ...block, c: settled(block.c, width) };
      case 'quote':
        return { ...block, blocks: block.blocks.map(settleBlock) };
      case 'list':
        return { ...block, items: block.items.map((item) => item.map(settleBlock)) };
      default:
        return block;
    }
  };
  return blocks.map(settleBlock);
}
