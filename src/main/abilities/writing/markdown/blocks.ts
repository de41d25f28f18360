// Reads the Markdown of a document that the agent writes into a flat list of blocks. It is a fixed subset, the same
// for Word, PDF and HTML. Answers shown in the program have a parser of their own, in shared/markdown.

interface MdListItem {
  /** From 0 to 4. */
  depth: number;
  text: string;
}

/** All texts keep their inline Markdown. */
export type MdBlock =
  | { kind: 'heading'; level: number; text: string }
  /** A line break in the text is one for the reader. */
  | { kind: 'paragraph'; text: string }
  /** `start` is the number of the first item. `continues` says that the list goes on from the one just before it. */
  | { kind: 'list'; ordered: boolean; start: number; continues: boolean; items: MdListItem[] }
  /** A row has as many cells as its line. */
  | { kind: 'table'; header: string[]; rows: string[][] }
  | { kind: 'code'; language: string; text: string }
  | { kind: 'quote'; text: string }
  | { kind: 'rule' };

export type ListBlock = Extract<MdBlock, { kind: 'list' }>;

const FENCE = /^ {0,3}(```|~~~)(?![`~])\s*(\S*)\s*$/;
const HEADING = /^(#{1,6})\s+(.*)$/;
const UNDERLINE = /^ {0,3}(=+|-{2,})\s*$/;
const RULE = /^ {0,3}(?:-{3,}|\*{3,}|_{3,})\s*$/;
const DIVIDER = /^[\s:|-]+$/;
const ITEM = /^(\s*)(?:[-*+]|(\d+)[.)])\s+(\S.*)$/;
const CONTINUATION = /^\s{2,}\S/;
const QUOTE = /^ {0,3}> ?(.*)$/;
const HARD_BREAK = /(?: {2}|\\)$/;
/** No program that breaks running text into lines makes them as short as this. */
const SHORT_LINE_CHARS = 55;
const MAX_DEPTH = 4;
/** Word and browsers count in 32 bits. */
const MAX_START = 1_000_000;

interface Item {
  ordered: boolean;
  number: number;
  depth: number;
  text: string;
}

function readItem(line: string): Item | null {
  const [, indent = '', digits, text] = ITEM.exec(line) ?? [];
  if (text === undefined) return null;
  const width = indent.replaceAll('\t', '  ').length;
  return {
    ordered: digits !== undefined,
    number: Math.min(Number(digits ?? 1), MAX_START),
    depth: Math.min(MAX_DEPTH, Math.floor(width / 2)),
    text: text.trim(),
  };
}

function isTableRow(line: string): boolean {
  const row = line.trim();
  return row.length > 2 && row.startsWith('|') && row.endsWith('|');
}

const isDivider = (line: string) => DIVIDER.test(line) && line.includes('|', 1);

function cellsOf(line: string): string[] {
  const row = line.trim().slice(1, -1);
  return row.split(/(?<!\\)\|/).map((cell) => cell.replaceAll(String.raw`\|`, '|').trim());
}

/** A list that directly follows another of its depth goes on from it, whatever its own first number says. */
function countFrom(
  { ordered, number, depth }: Item,
  before: MdBlock | undefined,
): Pick<ListBlock, 'start' | 'continues'> {
  if (!ordered) return { start: 1, continues: false };
  const continues = before?.kind === 'list' && before.ordered && before.items[0]?.depth === depth;
  if (!continues) return { start: number, continues };
  return { start: before.start + before.items.filter((item) => item.depth === depth).length, continues };
}

/** Reads the blocks that begin at a line, and says where the text goes on. */
class BlockReader {
  readonly blocks: MdBlock[] = [];
  readonly #lines: string[];
  readonly #keepsShortLines: boolean;
  #at = 0;
  #pending: string[] = [];

  constructor(text: string, keepsShortLines: boolean) {
    this.#keepsShortLines = keepsShortLines;
    this.#lines = text.replace(/\r\n?/g, '\n').split('\n');
  }

  readAll(): MdBlock[] {
    while (this.#at < this.#lines.length) this.#readLine(this.#lines[this.#at] ?? '');
    this.#flush();
    return this.blocks;
  }

  #readLine(line: string): void {
    const fence = FENCE.exec(line);
    const [, marks = '', title = ''] = HEADING.exec(line) ?? [];
    const underline = this.#pending.length === 1 ? UNDERLINE.exec(line)?.[1] : undefined;
    if (fence) this.#readCode(fence[1] ?? '', fence[2] ?? '');
    else if (!line.trim()) this.#end();
    else if (marks) this.#end({ kind: 'heading', level: marks.length, text: title.trim() });
    else if (underline) {
      const text = this.#pending.splice(0).join('').trim();
      this.#end({ kind: 'heading', level: underline.startsWith('=') ? 1 : 2, text });
    } else if (RULE.test(line)) this.#end({ kind: 'rule' });
    else if (isTableRow(line) && isDivider(this.#lines[this.#at + 1] ?? '')) this.#readTable(line);
    else if (readItem(line)) this.#readList();
    else if (QUOTE.test(line)) {
      this.#flush();
      const quoted = this.#take((next) => QUOTE.test(next)).map((next) => QUOTE.exec(next)?.[1] ?? '');
      this.blocks.push({ kind: 'quote', text: quoted.join(' ').trim() });
    } else {
      this.#pending.push(
        this.#endsForReader(line) ? `${line.replace(HARD_BREAK, '').trim()}\n` : line.trim(),
      );
      this.#at++;
    }
  }

  #endsForReader(line: string): boolean {
    // The backslash at the end of a paragraph may be a folder's.
    if (!this.#lines[this.#at + 1]?.trim()) return false;
    return HARD_BREAK.test(line) || (this.#keepsShortLines && line.length <= SHORT_LINE_CHARS);
  }

  #flush(): void {
    const text = this.#pending.splice(0).join(' ').replaceAll('\n ', '\n').trim();
    if (text) this.blocks.push({ kind: 'paragraph', text });
  }

  /** The line ends the paragraph before it, and may be a block by itself. */
  #end(block?: MdBlock): void {
    this.#flush();
    if (block) this.blocks.push(block);
    this.#at++;
  }

  /** The lines from here on that are alike. */
  #take(isAlike: (line: string) => boolean): string[] {
    const from = this.#at;
    while (this.#at < this.#lines.length && isAlike(this.#lines[this.#at] ?? '')) this.#at++;
    return this.#lines.slice(from, this.#at);
  }

  #readCode(fence: string, language: string): void {
    this.#flush();
    this.#at++;
    const text = this.#take((line) => !line.startsWith(fence)).join('\n');
    this.#at++;
    this.blocks.push({ kind: 'code', language, text });
  }

  #readTable(line: string): void {
    this.#flush();
    this.#at += 2;
    const rows = this.#take(isTableRow).map(cellsOf);
    this.blocks.push({ kind: 'table', header: cellsOf(line), rows });
  }

  #readList(): void {
    this.#flush();
    const before = this.blocks.at(-1);
    const items: MdListItem[] = [];
    let first: Item | undefined;
    for (; this.#at < this.#lines.length; this.#at++) {
      const line = this.#lines[this.#at] ?? '';
      const item = readItem(line);
      if (item && item.ordered === (first ?? item).ordered) {
        first ??= item;
        items.push({ depth: item.depth, text: item.text });
        continue;
      }
      const last = items.at(-1);
      if (!last || !CONTINUATION.test(line)) break;
      last.text += ` ${line.trim()}`;
    }
    if (first) this.blocks.push({ kind: 'list', ordered: first.ordered, ...countFrom(first, before), items });
  }
}

/**
 * Any text gives some list of blocks. `keepsShortLines` is for letters, where an address or a signature stands in lines
 * of its own.
 */
export function parseMarkdown(text: string, { keepsShortLines = false } = {}): MdBlock[] {
  return new BlockReader(text, keepsShortLines).readAll();
}

/** The text of a level-1 heading that nothing but rules stands before. */
export function titleOf(blocks: readonly MdBlock[]): string | undefined {
  const first = blocks.find(({ kind }) => kind !== 'rule');
  return first?.kind === 'heading' && first.level === 1 ? first.text : undefined;
}
