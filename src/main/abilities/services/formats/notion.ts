// Text as Notion's blocks, and blocks as indented lines of text.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { str } from '../../connections/services/arguments.ts';

const MAX_BLOCKS = 100;
const MAX_BLOCK_LENGTH = 2000;
const MAX_DEPTH = 3;

const MARKS: readonly [mark: RegExp, type: string][] = [
  [/^[-*] /, 'bulleted_list_item'],
  [/^# /, 'heading_2'],
];

/** Paragraphs, bullets and headings. A list that stands in one paragraph becomes one item for each line. */
function itemsOf(text: string): string[] {
  return text
    .replaceAll('\r\n', '\n')
    .split(/\n{2,}/)
    .map((paragraph) =>
      paragraph
        .split('\n')
        .map((line) => line.trim())
        .filter(Boolean),
    )
    .filter((lines) => lines.length > 0)
    .flatMap((lines) => (lines.every((line) => /^[-*] /.test(line)) ? lines : [lines.join('\n')]));
}

export interface WrittenBlocks {
  blocks: UnknownRecord[];
  /** What did not fit, in words; empty when all of it did. */
  cut: string;
}

export function notionBlocks(text: string): WrittenBlocks {
  const items = itemsOf(text);
  let shortened = 0;
  const blocks = items.slice(0, MAX_BLOCKS).map((item) => {
    const [mark, type] = MARKS.find(([pattern]) => pattern.test(item)) ?? [/^/, 'paragraph'];
    const whole = item.replace(mark, '');
    const content = cutText(whole, MAX_BLOCK_LENGTH);
    if (content.length < whole.length) shortened++;
    return { object: 'block', type, [type]: { rich_text: [{ type: 'text', text: { content } }] } };
  });
  const dropped = items.length - blocks.length;
  const cut = [
    shortened > 0 && `${shortened} of its paragraphs were cut to ${MAX_BLOCK_LENGTH} characters`,
    dropped > 0 && `its last ${dropped} paragraphs or list items were left out`,
  ];
  return { blocks, cut: cut.filter(Boolean).join(', and ') };
}

function plainText(richText: unknown): string {
  return asList(richText)
    .map((piece) => str(asRecord(piece).plain_text))
    .join('');
}

function prefixOf(type: string, checked: unknown): string {
  if (type.startsWith('heading')) return '# ';
  if (type === 'to_do') return checked === true ? '[x] ' : '[ ] ';
  return { bulleted_list_item: '- ', numbered_list_item: '1. ', quote: '> ', toggle: '▸ ' }[type] ?? '';
}

function notionBlockLine(value: unknown): string {
  const block = asRecord(value);
  const type = str(block.type);
  const content = asRecord(block[type]);
  switch (type) {
    case 'child_page':
      return `[sub-page] "${str(content.title) || 'Untitled'}" — id ${str(block.id)}`;
    case 'child_database':
      return `[database] "${str(content.title) || 'Untitled'}" — id ${str(block.id)}`;
    case 'table_row': {
      const cells = asList(content.cells).map((cell) => plainText(cell).trim());
      return cells.some(Boolean) ? cells.join(' | ') : '';
    }
    case 'divider':
      return '---';
    case 'link_to_page':
      return `[link to page] id ${str(content.page_id) || str(content.database_id)}`;
    default: {
      const text = plainText(content.rich_text);
      return text && prefixOf(type, content.checked) + text;
    }
  }
}

/** `children` holds the blocks within a block, by its id. One that shows nothing itself, like a column, indents nothing. */
export function notionLines(
  blocks: unknown,
  children: ReadonlyMap<string, unknown[]> = new Map(),
  depth = 0,
): string[] {
  return asList(blocks).flatMap((block) => {
    const line = notionBlockLine(block);
    const within = depth < MAX_DEPTH ? children.get(str(asRecord(block).id)) : undefined;
    return [
      ...(line ? ['  '.repeat(depth) + line] : []),
      ...notionLines(within, children, line ? depth + 1 : depth),
    ];
  });
}

/** Of one answer that lists blocks. */
export function notionBlockText(listing: unknown): string {
  return notionLines(asRecord(listing).results).join('\n');
}

/** Of a page, which keeps its title among its properties, or of a database. */
export function notionTitle(value: unknown): string {
  const { properties, title } = asRecord(value);
  const named = Object.values(asRecord(properties))
    .map(asRecord)
    .find(({ type }) => type === 'title');
  return plainText(named ? named.title : title) || 'Untitled';
}

/** Sub-pages and databases are named, never opened. */
export function notionWantsChildren(value: unknown): boolean {
  const { has_children: hasChildren, type } = asRecord(value);
  return hasChildren === true && type !== 'child_page' && type !== 'child_database';
}
