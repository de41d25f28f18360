// A line that begins with a number is not always a list: "21. Januar 2027" is a date.
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';

/** A list begins with 1, has more than a line, or counts on from one before it. */
export function withLoneNumbers(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  let next = 1;
  return blocks.flatMap((block) => {
    if (block.type !== 'list' || !block.ordered) return block;
    const { start, items } = block;
    const [[first, ...more] = []] = items;
    const isLone = items.length === 1 && more.length === 0 && start > 1 && start !== next;
    if (!isLone || first?.type !== 'p') {
      next = start + items.length;
      return block;
    }
    return { ...first, c: [{ t: 'text', v: `${start}. ` }, ...first.c] };
  });
}
