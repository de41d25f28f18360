// Markdown as plain text, and the direction in which a text is written.
import type { InlineRun, MarkdownBlock } from './nodes.ts';
import { parseMarkdown } from './parse.ts';

const RIGHT_TO_LEFT_SCRIPTS = String.raw`\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}\p{sc=Thaana}`;
const FIRST_STRONG_LETTER = new RegExp(String.raw`([${RIGHT_TO_LEFT_SCRIPTS}])|\p{L}`, 'u');

function inlineText(runs: readonly InlineRun[]): string {
  return runs.map((run) => (run.t === 'br' ? '\n' : 'v' in run ? run.v : inlineText(run.c))).join('');
}

function blocksText(blocks: readonly MarkdownBlock[], prefix: string): string[] {
  return blocks.flatMap((block) => {
    switch (block.type) {
      case 'p':
      case 'h':
        return [prefix + inlineText(block.c).replaceAll('\n', `\n${prefix}`)];
      case 'code':
        return [block.text];
      case 'hr':
        return [];
      case 'quote':
        return blocksText(block.blocks, prefix);
      case 'table':
        return [block.head, ...block.rows].map((cells) => prefix + cells.map(inlineText).join('\t'));
      case 'list':
        return block.items.flatMap((item, index) => {
          const marker = block.ordered ? `${block.start + index}. ` : '- ';
          const [first = '', ...rest] = blocksText(item, `${prefix}  `);
          return [prefix + marker + first.trimStart(), ...rest];
        });
    }
  });
}

export function blockText(block: MarkdownBlock): string {
  return blocksText([block], '').join('\n');
}

export function markdownToPlain(text: string | null | undefined): string {
  return parseMarkdown(text)
    .map(blockText)
    .join('\n\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function textDirection(text: string | null | undefined): 'ltr' | 'rtl' {
  return FIRST_STRONG_LETTER.exec(text ?? '')?.[1] ? 'rtl' : 'ltr';
}
