// The one Markdown reader of the program, for what models and users write. No text makes it fail.
import { Marked, type MarkedToken, type Token } from 'marked';
import { ADDITIONS, DialectLexer, DialectTokenizer, type MarkToken } from './dialect.ts';
import { unescapeXml } from '../text/escape-xml.ts';
import { safeHref } from './links.ts';
import type { InlineRun, MarkdownBlock } from './nodes.ts';

const DIALECT = new Marked(ADDITIONS).defaults;

const newLexer = () => new DialectLexer(new DialectTokenizer(), DIALECT);

type KnownToken = MarkedToken | MarkToken;

/** The parser's type for tokens of extensions takes in every other. Ours adds one. */
const isKnown = (token: Token): token is KnownToken => typeof token.type === 'string';

/** What stands before the explanation of the term in the line above. */
const EXPLAINS = /^: +/;

/** A text with the ends of its lines. */
function linesOf(text: string): InlineRun[] {
  return text.split(/(?<! ) *\n */).flatMap((line, index): InlineRun[] => {
    const words = index > 0 ? line.replace(EXPLAINS, '') : line;
    const run: InlineRun[] = words ? [{ t: 'text', v: words }] : [];
    if (index === 0) return run;
    return [words === line ? { t: 'br', soft: true } : { t: 'br' }, ...run];
  });
}

function runsOf(token: KnownToken): InlineRun[] {
  switch (token.type) {
    case 'strong':
    case 'em':
    case 'del':
      return [{ t: token.type, c: inlineRuns(token.tokens) }];
    case 'mark':
      return [{ t: 'mark', color: token.color, c: inlineRuns(token.tokens) }];
    case 'codespan':
      return [{ t: 'code', v: token.text }];
    case 'br':
    case 'html':
      return [{ t: 'br' }];
    case 'link': {
      const href = safeHref(token.href);
      const given = inlineRuns(token.tokens);
      const words: InlineRun[] = given.length > 0 ? given : [{ t: 'text', v: token.href }];
      return href ? [{ t: 'link', href, c: words }] : words;
    }
    case 'image':
      return [{ t: 'image', src: token.href, alt: token.text || 'image' }];
    case 'text':
      // The parser reads "&#8364;", and leaves "&amp;" for a page.
      return token.tokens ? inlineRuns(token.tokens) : linesOf(unescapeXml(token.text));
    default:
      return linesOf('text' in token ? token.text : token.raw);
  }
}

/** Pieces of text that follow each other become one, as after an escaped character. */
function joined(pieces: readonly InlineRun[]): InlineRun[] {
  const runs: InlineRun[] = [];
  for (const run of pieces) {
    const last = runs.at(-1);
    if (run.t === 'text' && last?.t === 'text') runs[runs.length - 1] = { t: 'text', v: last.v + run.v };
    else runs.push(run);
  }
  return runs;
}

const inlineRuns = (tokens: readonly Token[] = []) => joined(tokens.filter(isKnown).flatMap(runsOf));

function blocksOf(token: KnownToken): MarkdownBlock[] {
  switch (token.type) {
    case 'space':
      return [];
    case 'heading':
      return [{ type: 'h', level: token.depth, c: inlineRuns(token.tokens) }];
    case 'code':
      return [{ type: 'code', lang: token.lang?.split(/\s/)[0] ?? '', text: token.text }];
    case 'hr':
      return [{ type: 'hr' }];
    case 'blockquote':
      return [{ type: 'quote', blocks: blocks(token.tokens) }];
    case 'list': {
      const { ordered, start, items } = token;
      return [
        {
          type: 'list',
          ordered,
          start: ordered ? Number(start) : 1,
          items: items.map((item) => blocks(item.tokens)),
        },
      ];
    }
    case 'table': {
      const cells = (row: typeof token.header) => row.map((cell) => inlineRuns(cell.tokens));
      const right = token.align.map((side) => side === 'right');
      const middle = token.align.map((side) => side === 'center');
      const table = { type: 'table' as const, head: cells(token.header), rows: token.rows.map(cells) };
      return [{ ...table, ...(right.includes(true) && { right }), ...(middle.includes(true) && { middle }) }];
    }
    default:
      return [{ type: 'p', c: 'tokens' in token ? inlineRuns(token.tokens) : runsOf(token) }];
  }
}

const blocks = (tokens: readonly Token[]) => tokens.filter(isKnown).flatMap(blocksOf);

export function parseMarkdown(text: string | null | undefined): MarkdownBlock[] {
  return blocks(newLexer().lex(text ?? ''));
}

export function parseInline(text: string | null | undefined): InlineRun[] {
  return inlineRuns(newLexer().inlineTokens(text ?? ''));
}
