// Tells the line breaks that a writer meant, as in an address, from those of a text that was broken to fit a width.
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { textOf, textsIn } from './spans.ts';

/** No program that breaks running text into lines makes them as short as this. */
const LEAST_WIDTH = 55;
/** One long line may just as well end an address. */
const LEAST_FULL_LINES = 2;

/** No program broke a line that is there to be written on. */
const TO_WRITE_ON = /_{3,}/;

const linesOf = (runs: readonly InlineRun[]) => textOf(runs).split('\n');

/** How many breaks stand where the next word had no room left in the line. */
function fullLines(lines: readonly string[], width: number): number {
  return lines.slice(1).filter((next, before) => {
    const [word = ''] = next.trim().split(/\s/, 1);
    const line = lines[before] ?? '';
    return line.length + 1 + word.length > width && !TO_WRITE_ON.test(line + next);
  }).length;
}

/** The width that all of the text was broken to, as by an editor or a mail program. Infinite where it was not. */
function brokenTo(texts: readonly InlineRun[][]): number {
  const lines = texts.map(linesOf);
  const width = Math.max(LEAST_WIDTH, ...lines.flat().map((line) => line.length));
  const full = sum(lines.map((each) => fullLines(each, width)));
  const all = sum(lines.map((each) => each.length - 1));
  return full >= LEAST_FULL_LINES && full * 2 > all ? width : Infinity;
}

/** In a text that was broken to a width, a break was meant where the next word would have had room in the line. */
function settled(runs: readonly InlineRun[], width: number): InlineRun[] {
  const lines = linesOf(runs);
  let line = 0;
  const settle = (run: InlineRun): InlineRun => {
    if ('c' in run) return { ...run, c: run.c.map(settle) };
    if (run.t !== 'br') return run;
    const isMeant = !run.soft || fullLines(lines.slice(line, line + 2), width) === 0;
    line++;
    return isMeant ? { t: 'br' } : { t: 'text', v: ' ' };
  };
  return runs.map(settle);
}

export function settleLineBreaks(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const width = brokenTo(textsIn(blocks));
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
