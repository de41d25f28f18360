// The pages that a writer parted from each other.
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { PAGE_BREAK } from '../text/dialect.ts';
import { textOf } from '../text/spans.ts';

const isPageBreak = (block: MarkdownBlock) => block.type === 'p' && textOf(block.c).trim() === PAGE_BREAK;

/** Without the breaks between them. */
export function partedPages(body: readonly MarkdownBlock[]): MarkdownBlock[][] {
  const pages: MarkdownBlock[][] = [[]];
  for (const block of body) {
    if (isPageBreak(block)) pages.push([]);
    else pages.at(-1)?.push(block);
  }
  return pages;
}
