// On which side a document begins, and its lists and tables, where Arabic stands beside another language.
import { isRtl } from '../../../../shared/language/direction.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { allTextIn, textOf, textsIn } from '../text/spans.ts';
import { linesApart } from './by-hand.ts';
import { partedPages } from './page-breaks.ts';

type Table = Extract<MarkdownBlock, { type: 'table' }>;

const hasLetters = (text: string) => /\p{L}/u.test(text);
const textsOf = ({ head, rows }: Table) => [head, ...rows].map((row) => row.map(textOf));

/** A table begins in the language that most of its columns are named in, or else in that of the first. */
function tableRunsRtl(table: Table, around: boolean): boolean {
  const [names = []] = textsOf(table).flatMap((row) =>
    row.some(hasLetters) ? [row.filter(hasLetters)] : [],
  );
  const fromRight = names.filter((name) => runsRtl(name, false)).length;
  if (fromRight * 2 !== names.length) return fromRight * 2 > names.length;
  return runsRtl(names[0] ?? '', around);
}

/**
 * Whether a document runs from right to left: as at least half of its blocks do, however long each of them is. So an Arabic
 * worksheet does too, though most of its letters are those of its English exercises.
 */
export function paperRunsRtl(blocks: readonly MarkdownBlock[]): boolean {
  const directions = partedPages(blocks)
    .flat()
    .flatMap((block) => {
      const text = allTextIn([block]);
      if (!hasLetters(text)) return [];
      return block.type === 'table' ? tableRunsRtl(block, false) : runsRtl(text, false);
    });
  return directions.length > 0 && directions.filter(Boolean).length * 2 >= directions.length;
}

/** Of a paper in two languages, at least so much is in each. */
const SHARE_OF_LANGUAGE = 1 / 3;

/** Whether as much of it runs the other way as in a paper that says everything twice. */
export function isInBoth(blocks: readonly MarkdownBlock[], rtl: boolean): boolean {
  const texts = textsIn(blocks).map(textOf).filter(hasLetters);
  const others = texts.filter((text) => runsRtl(text, rtl) !== rtl).length;
  return others > 0 && others >= texts.length * SHARE_OF_LANGUAGE;
}

/**
 * What says the same once more in the other direction is a paragraph of its own, on its own side. Where lines take turns, as in
 * a dialogue, all stay on one.
 */
export function withSidesApart(blocks: readonly MarkdownBlock[]): MarkdownBlock[] {
  const isOther = (line: InlineRun[], above: InlineRun[]) => {
    const rtl = runsRtl(textOf(above), false);
    return runsRtl(textOf(line), rtl) !== rtl;
  };
  return blocks.flatMap((block) => {
    const parts = block.type === 'p' ? linesApart(block, isOther) : [];
    return parts.length === 2 ? parts : [block];
  });
}

/**
 * Whether each list and table runs from right to left. In an Arabic document a list goes on like the text above it: "C++" and
 * ".NET" stand at the right below an Arabic heading, and a German list at the left below a German sentence. `head` is what
 * stands above the blocks.
 */
export function directionsOf(
  blocks: readonly MarkdownBlock[],
  head: readonly (readonly InlineRun[])[],
  rtl: boolean,
): Map<MarkdownBlock, boolean> {
  const directions = new Map<MarkdownBlock, boolean>();
  let around = head.reduce((before, runs) => runsRtl(textOf(runs), before), rtl);
  for (const block of blocks) {
    if (block.type === 'h' || block.type === 'p') around = runsRtl(textOf(block.c), around);
    else if (block.type === 'table') directions.set(block, tableRunsRtl(block, around));
    else if (block.type === 'list') {
      const text = allTextIn([block]);
      directions.set(block, (rtl && around) || runsRtl(text, false));
    }
  }
  return directions;
}

/** The columns of a table that end where others begin: as the writer wished, or since all of them runs the other way. */
export function columnsAtEnd(table: Table, rtl: boolean): boolean[] {
  const texts = textsOf(table);
  return table.head.map((_, column) => {
    const [name = '', ...cells] = texts.map((row) => row[column] ?? '');
    const isOther =
      hasLetters(name) && [name, ...cells.filter(hasLetters)].every((text) => isRtl(text) !== rtl);
    return table.right?.[column] === true || isOther;
  });
}
