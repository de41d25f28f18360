// Whether a text is read from line to line, as a speech is, or taken in at a glance, as a notice or a certificate.
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { textOf } from '../text/spans.ts';

/** In characters. A longer one goes on in a second line of its page. */
const ONE_LINE = 70;
/** A certificate may have a sentence or two on what it is for. */
const MOST_IN_NOTICE = 400;

export function isProse(blocks: readonly MarkdownBlock[]): boolean {
  const lines = blocks.flatMap((block) => (block.type === 'p' ? textOf(block.c).split('\n') : []));
  const long = lines.filter((line) => line.length > ONE_LINE);
  return long.join('').length > MOST_IN_NOTICE;
}
