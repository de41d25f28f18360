// Markdown as plain text, and the direction in which a text is written.
import { pictureWords } from './links.ts';
import type { InlineRun, MarkdownBlock } from './nodes.ts';
import { parseMarkdown } from './parse.ts';

const RIGHT_TO_LEFT_SCRIPTS = String.raw`\p{sc=Arabic}\p{sc=Hebrew}\p{sc=Syriac}\p{sc=Thaana}`;
/** A mark can stand in for the letter, before a name that an Arabic text opens with. */
const FIRST_STRONG_LETTER = new RegExp(String.raw`([\u200f${RIGHT_TO_LEFT_SCRIPTS}])|\p{L}`, 'u');

/** What becomes of a link. */
type LinkText = (words: string, href: string) => string;

const wordsOnly: LinkText = (words) => words;
const withAddress: LinkText = (words, href) =>
  href.replace(/^mailto:/, '') === words ? words : `${words} (${href})`;

function inlineText(runs: readonly InlineRun[], linkText: LinkText): string {
  const texts = runs.map((run) => {
    if (run.t === 'br') return '\n';
    if ('v' in run) return run.v;
    if (run.t === 'image') return inlineText([pictureWords(run)], linkText);
    const words = inlineText(run.c, linkText);
    return run.t === 'link' ? linkText(words, run.href) : words;
  });
  return texts.join('');
}

function blocksText(blocks: readonly MarkdownBlock[], prefix: string, linkText: LinkText): string[] {
  const inline = (runs: readonly InlineRun[]) => inlineText(runs, linkText);
  return blocks.flatMap((block) => {
    switch (block.type) {
      case 'p':
      case 'h':
        return [prefix + inline(block.c).replaceAll('\n', `\n${prefix}`)];
      case 'code':
        return [block.text];
      case 'hr':
        return [];
      case 'quote':
        return blocksText(block.blocks, prefix, linkText);
      case 'table':
        return [block.head, ...block.rows].map((cells) => prefix + cells.map(inline).join('\t'));
      case 'list':
        return block.items.flatMap((item, index) => {
          const marker = block.ordered ? `${block.start + index}. ` : '- ';
          const [first = '', ...rest] = blocksText(item, `${prefix}  `, linkText);
          return [prefix + marker + first.trimStart(), ...rest];
        });
    }
  });
}

export function blockText(block: MarkdownBlock, linkText = wordsOnly): string {
  return blocksText([block], '', linkText).join('\n');
}

function plainText(text: string | null | undefined, linkText: LinkText): string {
  return parseMarkdown(text)
    .map((block) => blockText(block, linkText))
    .join('\n\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function markdownToPlain(text: string | null | undefined): string {
  return plainText(text, wordsOnly);
}

/** For a chat, which shows a text as it stands: a link keeps its address. */
export function markdownToMessage(text: string): string {
  return plainText(text, withAddress);
}

export function textDirection(text: string | null | undefined): 'ltr' | 'rtl' {
  return FIRST_STRONG_LETTER.exec(text ?? '')?.[1] ? 'rtl' : 'ltr';
}

/** The paragraphs one after the other. One that runs the other way than the first keeps its marks at its own ends. */
export function inOneLine(text: string): string {
  const [first = '', ...others] = text.split(/\s*\n\s*/).filter(Boolean);
  const isolated = (line: string) =>
    textDirection(line) === textDirection(first) ? line : `\u2068${line}\u2069`;
  return [first, ...others.map(isolated)].join(' ');
}
