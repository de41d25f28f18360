// An answer on a page as Markdown, with its headings, lists and bold words.
import { squeeze } from '../elements/dom.ts';

/** No part of what was written. */
const CONTROLS = 'button, [role=button], svg, style, script, [aria-hidden=true], .visually-hidden, .sr-only';
const BLOCK = 'p, div, section, article, blockquote, ul, ol, li, pre, table, hr, h1, h2, h3, h4, h5, h6';

function wrapped(mark: string, text: string): string {
  const words = text.trim();
  if (!words) return text;
  const [before = '', after = ''] = [/^\s*/.exec(text)?.[0], /\s*$/.exec(text)?.[0]];
  return `${before}${mark}${words}${mark}${after}`;
}

function inlineText(node: Node): string {
  if (node instanceof Text) return node.data.replace(/\s+/g, ' ');
  if (!(node instanceof Element) || node.matches(CONTROLS)) return '';
  if (node.matches('br')) return '\n';
  const text = Array.from(node.childNodes, inlineText).join('');
  if (node.matches('strong, b')) return wrapped('**', text);
  return node.matches('code') ? wrapped('`', text) : text;
}

function listLines(list: Element): string {
  const items = Array.from(list.children).filter((item) => item.matches('li'));
  return items
    .map((item, at) => {
      const mark = list.matches('ol') ? `${at + 1}. ` : '- ';
      const text = blocksOf(item).join('\n');
      return mark + text.replaceAll('\n', '\n  ');
    })
    .join('\n');
}

function tableLines(table: Element): string {
  const rows = Array.from(table.querySelectorAll('tr'), (row) =>
    Array.from(row.children, (cell) => squeeze(inlineText(cell))).join(' | '),
  );
  return rows.map((row) => `| ${row} |`).join('\n');
}

function blockText(element: Element): string {
  if (element.matches(CONTROLS) || element.matches('hr')) return '';
  const level = /^h([1-6])$/.exec(element.localName)?.[1];
  if (level) return `${'#'.repeat(Number(level))} ${squeeze(element.textContent)}`;
  if (element.matches('ul, ol')) return listLines(element);
  if (element.matches('table')) return tableLines(element);
  if (element.matches('pre')) {
    const code = element.querySelector('code') ?? element;
    return `\`\`\`\n${(code.textContent ?? '').trimEnd()}\n\`\`\``;
  }
  return blocksOf(element).join('\n\n');
}

/** The text between two blocks becomes a block of its own. */
function blocksOf(parent: Element): string[] {
  const blocks: string[] = [];
  let line = '';
  function endLine(): void {
    blocks.push(line.replace(/[^\S\n]*\n[^\S\n]*/g, '\n').trim());
    line = '';
  }
  for (const node of parent.childNodes) {
    const isBlock = node instanceof Element && (node.matches(BLOCK) || node.querySelector(BLOCK) !== null);
    if (!isBlock) {
      line += inlineText(node);
      continue;
    }
    endLine();
    blocks.push(blockText(node));
  }
  endLine();
  return blocks.filter(Boolean);
}

export function toMarkdown(answer: Element): string {
  return blocksOf(answer).join('\n\n');
}
