// What there is to read on a web page, as Markdown with its headings, lists, tables and links, and without its
// navigation, scripts and forms. For a document folder, where each page is kept to be cited.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { markdownTable } from '../extracted-text.ts';
import { Elements, withoutComments, withoutTags, withRaisedNumbers } from './elements.ts';
import { decodeHtml } from '../../../core/net/decode-html.ts';

export interface ReadablePage {
  /** The empty text when the page has none. */
  title: string;
  markdown: string;
}

const MIN_CONTENT_CHARS = 400;
/** An item or a cell may hold several paragraphs. */
const LINE_BREAK = /<br(?=[\s/>])[^<>]*>|<\/(?:p|div)\s*>/gi;
/** Around the number of a finished block. No page holds it: it is taken out first. */
const MARK = '\0';
const MARKED = /\0(\d+)\0/;

const TITLE = new Elements('title');
const FIRST_HEADING = new Elements('h1');
const ARTICLE = new Elements('article');
const MAIN = new Elements('main');
const BOLD = new Elements('b', 'strong');
const CODE = new Elements('code');
const LINK = new Elements('a');
const PRE = new Elements('pre');
const TABLE = new Elements('table');
const ROW = new Elements('tr');
const CELL = new Elements('th', 'td');
const HEADING = new Elements('h1', 'h2', 'h3', 'h4', 'h5', 'h6');
const ITEM = new Elements('li');
const NOT_READ = [
  new Elements('script', 'style', 'noscript', 'svg', 'template', 'iframe', 'form', 'button', 'select'),
  new Elements('nav', 'header', 'footer', 'aside'),
];
const BLOCKS = ['p', 'div', 'section', 'blockquote', 'dd', 'dt', 'tr', 'figcaption'].map(
  (name) => new Elements(name),
);

function linkText(content: string, tag: string): string {
  const text = withoutTags(content).trim();
  const target = /\shref="([^"]*)"/i.exec(tag)?.[1]?.trim() ?? '';
  return text && /^https?:/i.test(target) ? `[${text}](${target})` : content;
}

function wrapped(content: string, mark: string): string {
  return content.trim() ? `${mark}${content}${mark}` : content;
}

function inline(html: string): string {
  if (!html.includes('<')) return collapseSpaces(decodeHtml(html));
  const bold = BOLD.replace(withRaisedNumbers(html).replace(LINE_BREAK, ' '), ({ content }) =>
    wrapped(content, '**'),
  );
  const code = CODE.replace(bold, ({ content }) => wrapped(content, '`'));
  const linked = LINK.replace(code, ({ content, tag }) => linkText(content, tag));
  return collapseSpaces(decodeHtml(withoutTags(linked)));
}

const isLong = (html: string) => withoutTags(html).trim().length > MIN_CONTENT_CHARS;

/** To the last closing tag of that name in the page, or to its end. */
function fromTagToLast(html: string, isWanted: (tag: string) => boolean, name: string): string | undefined {
  const opening = new RegExp(String.raw`<${name}(?=[\s>])`, 'gi');
  for (let opened = opening.exec(html); opened; opened = opening.exec(html)) {
    const inside = html.indexOf('>', opened.index) + 1;
    if (inside === 0) return undefined;
    opening.lastIndex = inside;
    if (!isWanted(html.slice(opened.index, inside))) continue;
    const end = Math.max(html.lastIndexOf(`</${name}`), html.lastIndexOf(`</${name.toUpperCase()}`));
    return html.slice(inside, end < inside ? undefined : end);
  }
  return undefined;
}

function contentOf(html: string): string {
  const hasMainRole = (tag: string) => /\srole=["']main["']/i.test(tag);
  const article = ARTICLE.first(html);
  if (isLong(article)) return article;
  const main = MAIN.first(html);
  if (isLong(main)) return main;
  const division = fromTagToLast(html, hasMainRole, 'div');
  if (division && isLong(division)) return division;
  return fromTagToLast(html, () => true, 'body') ?? html;
}

/** Blocks that are finished. What stands for one in the text is never touched by the rules that follow. */
class FinishedBlocks {
  readonly #blocks: string[] = [];

  add(block: string): string {
    return `\n${MARK}${this.#blocks.push(block) - 1}${MARK}\n`;
  }

  /** The text's pieces, with each finished block as a piece of its own. */
  piecesOf(text: string): string[] {
    return text
      .split(MARKED)
      .map((piece, index) => (index % 2 === 1 ? (this.#blocks[Number(piece)] ?? '') : piece.trim()));
  }

  /** For a table's cell, which is one line. */
  onOneLine(text: string): string {
    return MARKED.test(text) ? collapseSpaces(this.piecesOf(text).join(' ').replaceAll('```', '`')) : text;
  }
}

function codeBlock(html: string): string {
  const text = decodeHtml(withoutTags(html.replace(LINE_BREAK, '\n')));
  return `\`\`\`\n${trimEndOf(text, /\n/)}\n\`\`\``;
}

function tableOf(html: string, finished: FinishedBlocks): string | undefined {
  const cellText = (cell: string) => finished.onOneLine(inline(cell)).replaceAll('|', String.raw`\|`);
  const rows = Array.from(ROW.in(html), (row) =>
    Array.from(CELL.in(row.content), ({ content }) => cellText(content)),
  ).filter((cells) => cells.length > 0);
  const width = widthOfRows(rows);
  return width > 0 ? markdownTable(rows, width) : undefined;
}

function headingLine(name: string, content: string): string {
  const text = inline(content);
  return text ? `\n\n${'#'.repeat(Math.min(6, Number(name.slice(1)) + 1))} ${text}\n\n` : '\n\n';
}

/** An item may hold the first one of a list inside it. */
function itemLines(content: string): string {
  const texts = content.split(/<li(?=[\s>])[^<>]*>/i).map(inline);
  const lines = texts.filter(Boolean).map((text) => `\n- ${text}`);
  return `${lines.join('')}\n`;
}

function blockText(block: string): string {
  const lines = block
    .split('\n')
    .map((line) => (/^\s*(?:#{1,6}|-) /.test(line) ? line.trim() : inline(line)))
    .filter(Boolean);
  const isItem = (line = '') => line.startsWith('- ');
  return lines
    .flatMap((line, at) => [isItem(line) || isItem(lines[at - 1]) ? '\n' : ' ', line])
    .join('')
    .trim();
}

/** Takes time in proportion to the page, also when no tag in it is ever closed. */
export function readableHtml(html: string): ReadablePage {
  const page = html.replaceAll(MARK, '').replaceAll('\r\n', '\n');
  const title = inline(TITLE.first(page)) || inline(FIRST_HEADING.first(page));

  const finished = new FinishedBlocks();
  let text = NOT_READ.reduce((rest, elements) => elements.replace(rest, () => ' '), contentOf(page));
  text = withoutComments(text);
  text = PRE.replace(text, ({ content }) => finished.add(codeBlock(content)));
  text = TABLE.replace(text, ({ content }) => {
    const table = tableOf(content, finished);
    return table ? finished.add(table) : ' ';
  });
  text = HEADING.replace(text, ({ name, content }) => headingLine(name, content));
  text = ITEM.replace(text, ({ content }) => itemLines(content));
  for (const elements of BLOCKS) text = elements.replace(text, ({ content }) => `\n\n${content}\n\n`);

  const pieces = text.split(/\n{2,}/).flatMap((block) => finished.piecesOf(blockText(block)));
  const markdown = pieces
    .filter(Boolean)
    .join('\n\n')
    .replace(/\n{3,}/g, '\n\n');
  return { title, markdown: markdown.trim() };
}
