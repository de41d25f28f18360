// Where our Markdown differs from GitHub's, which the parser reads: what models and people write in answers and notes
// means a little more than that, and a little less.
import { Lexer, Tokenizer, type MarkedExtension, type MarkedOptions, type Token, type Tokens } from 'marked';
import { highlightColor, type HighlightColor } from './highlight.ts';
import {
  beginsBlock,
  dedent,
  indentOf,
  linesOf,
  listMarker,
  outdent,
  PARAGRAPH,
  QUOTE_MARKERS,
  QUOTED_LINES,
  TABLE,
} from './lines.ts';

/** Past these depths, their markers are plain text. */
const DEEPEST = { quote: 8, list: 7 };

/** With the end of its own line, which is no second break. */
const LINE_BREAK = /^<br\s*\/?>(?:[ \t]*\n)?/i;
const SINGLE_STAR = /^\*(?=\d)/;
const DIGIT = /\d/;
/** Up to the next sign that may mean something. The parser's own pattern looks for an address from each word on. */
const WORDS = /^(?:`+|~+|[^`~])(?:(?=[`~])|(?= {2,}\n)|[^]*?(?:(?=[\\<![`*~_]|$)|[^ ](?= {2,}\n)))/;
/** "**Note:**text", which closes after punctuation and in front of a letter. */
const STRONG_BEFORE_LETTER = /^\*\*(?=\S)([^*\n]*[^*\s])\*\*/;

function splitRow(line: string): string[] {
  const cells = line
    .trim()
    .replace(/^\|/, '')
    .replace(/(?<!\\)\|$/, '');
  return cells.split(/(?<!\\)\|/).map((cell) => cell.replaceAll(String.raw`\|`, '|').trim());
}

/** No mark reaches further than this, since the parser looks for the end of each one in all the text that follows. */
const LONGEST_REACH = 4000;

export class DialectLexer extends Lexer {
  constructor(tokenizer: DialectTokenizer, options: MarkedOptions) {
    super({ ...options, tokenizer });
    tokenizer.rules.inline = { ...tokenizer.rules.inline, text: WORDS };
  }

  override inlineTokens(source: string, tokens: Token[] = []): Token[] {
    let rest = source;
    while (rest.length > LONGEST_REACH) {
      const space = rest.lastIndexOf(' ', LONGEST_REACH);
      const end = space > 0 ? space : LONGEST_REACH;
      super.inlineTokens(rest.slice(0, end), tokens);
      rest = rest.slice(end);
    }
    return super.inlineTokens(rest, tokens);
  }
}

/** One for each text, since it counts how deep it is. */
export class DialectTokenizer extends Tokenizer {
  #depth = 0;

  #nested<Token>(what: keyof typeof DEEPEST, read: () => Token | undefined): Token | undefined {
    if (this.#depth >= DEEPEST[what]) return undefined;
    this.#depth++;
    try {
      return read();
    } finally {
      this.#depth--;
    }
  }

  /** Code stands in fences. What is only set in is text, or a list. */
  override code() {
    return undefined;
  }

  override blockquote(source: string) {
    return this.#nested('quote', () => this.#quote(source));
  }

  override list(source: string) {
    return this.#nested('list', () => this.#list(source));
  }

  /** Each of its lines begins with ">". */
  #quote(source: string): Tokens.Blockquote | undefined {
    const [raw] = QUOTED_LINES.exec(source) ?? [];
    if (raw === undefined) return undefined;
    const text = raw.replace(QUOTE_MARKERS, '');
    return { type: 'blockquote', raw, text, tokens: this.lexer.blockTokens(text, []) };
  }

  /** Lines that are set in deeper than the first marker, by however little, belong to the item above them. */
  #list(source: string): Tokens.List | undefined {
    const first = listMarker(source);
    if (!first) return undefined;
    const { indent, ordered, start } = first;
    const items: string[][] = [];
    let at = 0;
    let end = 0;
    let blanks = 0;
    for (const line of linesOf(source)) {
      at += line.length + 1;
      if (line.trim() === '') {
        blanks++;
        continue;
      }
      const marker = listMarker(line);
      const isDeeper = indentOf(line) > indent;
      if (marker?.indent === indent && marker.ordered === ordered) {
        items.push([marker.text]);
      } else {
        if (!isDeeper && (blanks > 0 || beginsBlock(line))) break;
        if (blanks > 0) items.at(-1)?.push('\n'.repeat(blanks - 1));
        items.at(-1)?.push(isDeeper ? outdent(line, indent + 2) : line.trim());
      }
      end = at;
      blanks = 0;
    }
    const readItem = (lines: readonly string[]): Tokens.ListItem => {
      const text = dedent(lines).join('\n');
      const tokens = this.lexer.blockTokens(text, []);
      return { type: 'list_item', raw: text, text, tokens, task: false, loose: false };
    };
    return {
      type: 'list',
      raw: source.slice(0, end),
      ordered,
      start,
      loose: false,
      items: items.map(readItem),
    };
  }

  override paragraph(source: string): Tokens.Paragraph | undefined {
    const [raw] = PARAGRAPH.exec(source) ?? [];
    if (raw === undefined) return undefined;
    const text = raw.trim().replace(/\n[ \t]+/g, '\n');
    return { type: 'paragraph', raw, text, tokens: this.lexer.inline(text) };
  }

  /** Rows keep all their cells, whatever the head holds, and the first line without a "|" ends them. */
  override table(source: string): Tokens.Table | undefined {
    const [raw, head, divider, rows] = TABLE.exec(source) ?? [];
    if (raw === undefined || head === undefined || divider === undefined) return undefined;
    const cellsOf = (line: string, header: boolean) =>
      splitRow(line).map((text) => ({ text, tokens: this.lexer.inline(text), header, align: null }));
    const lines = (rows ?? '').split('\n').filter((line) => line.trim());
    return {
      type: 'table',
      raw,
      align: splitRow(divider).map((cell) =>
        /^-+:$/.test(cell) ? 'right' : /^:-+:$/.test(cell) ? 'center' : null,
      ),
      header: cellsOf(head, true),
      rows: lines.map((line) => cellsOf(line, false)),
    };
  }

  /** Models write "---" below a line for a rule. */
  override lheading(source: string) {
    const waiting = this.lexer.inlineQueue.length;
    const heading = super.lheading(source);
    if (heading?.depth === 1) return heading;
    // Else its words would be read in place of the last line of the paragraph.
    this.lexer.inlineQueue.length = waiting;
    return undefined;
  }

  override emStrong(source: string, masked: string, before = '') {
    // "2*3*4" is a product.
    if (DIGIT.test(before) && SINGLE_STAR.test(source)) return undefined;
    const found = super.emStrong(source, masked, before);
    if (found) return found;
    const [raw, text] = STRONG_BEFORE_LETTER.exec(source) ?? [];
    if (!raw || !text) return undefined;
    return { type: 'strong' as const, raw, text, tokens: this.lexer.inlineTokens(text) };
  }

  override link(source: string) {
    return source.includes('](') ? super.link(source) : undefined;
  }

  /** "[words][1]" is text, too, since no definition is read. */
  override reflink() {
    return undefined;
  }

  /** A single "~" means "about". */
  override del(source: string, masked: string, before = '') {
    return source.startsWith('~~') ? super.del(source, masked, before) : undefined;
  }

  /** HTML is text, but for line breaks, which a table's cell has no other way to write. */
  override tag(source: string) {
    const [raw] = LINE_BREAK.exec(source) ?? [];
    const token = raw && super.tag(source);
    return token ? { ...token, raw } : undefined;
  }

  override html() {
    return undefined;
  }

  /** "[1]: https://…" is a source that the reader is to see. */
  override def() {
    return undefined;
  }

  /** Bare addresses stay text. Whoever shows it makes them links. */
  override url() {
    return undefined;
  }
}

export interface MarkToken extends Tokens.Generic {
  type: 'mark';
  color: HighlightColor;
}

/** "==text==" or "=={red}text==". */
const MARK = /^==(?:\{([^{}\s]{1,12})\})?(?=[^\s=])((?:(?!==)[^])*[^\s=])==/u;

/** "[^1]" in the text, and "[^1]:" before the note itself. */
const FOOTNOTE = /^\[\^([^\]\s]+)\]:?/;

export const ADDITIONS: MarkedExtension = {
  extensions: [
    {
      name: 'text',
      level: 'inline',
      tokenizer(source) {
        const [raw, label] = FOOTNOTE.exec(source) ?? [];
        return raw ? { type: 'text', raw, text: `[${label}]` } : undefined;
      },
    },
    {
      name: 'mark',
      level: 'inline',
      start: (source) => source.indexOf('=='),
      tokenizer(source) {
        const [raw, word, text] = MARK.exec(source) ?? [];
        if (!raw || !text) return undefined;
        return { type: 'mark', raw, color: highlightColor(word), tokens: this.lexer.inlineTokens(text) };
      },
    },
  ],
};
