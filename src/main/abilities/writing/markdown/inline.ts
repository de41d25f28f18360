// Reads the inline Markdown of a document that the agent writes into spans, each with all marks that hold for it.
import { forwardSearch } from '../../../../shared/markdown/closers.ts';
import { highlightClose, highlightOpen, type HighlightColor } from '../../../../shared/markdown/highlight.ts';
import { codeReader } from '../../../../shared/markdown/code-spans.ts';

export interface InlineSpan {
  /** Never empty. */
  text: string;
  bold?: true;
  italic?: true;
  code?: true;
  /** Never one that runs script. */
  href?: string;
  highlight?: HighlightColor;
}

/** Schemes whose links run code. Browsers skip control characters and blanks in them. */
const RUNS_SCRIPT = /^(?:javascript|vbscript|data):/i;
const SKIPPED_IN_SCHEME = /[\u0000-\u0020\u007F-\u00A0]/g;

interface Found {
  spans: InlineSpan[];
  end: number;
}

const ESCAPABLE = /[\\`*_[\]()#+\-.!|>~=]/;
const MARK = /[\\`[!=*_]/;
const WORD_CHARACTER = /\w/;
const LABEL_TO_TARGET = '](';
const TITLE_AND_END = /(?:\s+"[^"]*")?\)/y;

/** Gives the link whose "[" stands at a position. Positions must be asked for in rising order. */
function linkReader(text: string) {
  const labelEnd = forwardSearch(text, /\]/g);
  const targetEnd = forwardSearch(text, /[\s)]/g);
  return (position: number): { label: string; target: string; end: number } | null => {
    const close = labelEnd(position + 1);
    const from = close + LABEL_TO_TARGET.length;
    if (close === -1 || !text.startsWith(LABEL_TO_TARGET, close)) return null;
    const to = targetEnd(from);
    TITLE_AND_END.lastIndex = to;
    if (to <= from || !TITLE_AND_END.test(text)) return null;
    return {
      label: text.slice(position + 1, close),
      target: text.slice(from, to),
      end: TITLE_AND_END.lastIndex,
    };
  };
}

function constructReader(text: string) {
  const readCode = codeReader(text);
  const readLink = linkReader(text);
  const highlightEnd = highlightClose(text);
  const closers = {
    '**': forwardSearch(text, /\*\*/g),
    __: forwardSearch(text, /__/g),
    '*': forwardSearch(text, /\*/g),
    _: forwardSearch(text, /_/g),
  };

  /** The spans between, all marked alike. */
  function marked(from: number, close: number, length: number, mark: Partial<InlineSpan>): Found {
    const inner = parseInline(text.slice(from, close));
    return { spans: inner.map((span) => ({ ...span, ...mark })), end: close + length };
  }

  function code(position: number): Found | null {
    const found = readCode(position);
    return found && { spans: [{ text: found.code.trim(), code: true }], end: found.end };
  }

  function link(position: number): Found | null {
    const found = readLink(position);
    if (!found) return null;
    const { label, target, end } = found;
    const isScript = RUNS_SCRIPT.test(target.replace(SKIPPED_IN_SCHEME, ''));
    return { spans: [{ text: label || target, ...(!isScript && { href: target }) }], end };
  }

  function image(position: number): Found | null {
    const found = text[position + 1] === '[' ? readLink(position + 1) : null;
    return found && { spans: [{ text: found.label || 'image', italic: true }], end: found.end };
  }

  function highlight(position: number): Found | null {
    const open = highlightOpen(text, position);
    const close = open ? highlightEnd(open.from) : -1;
    return open && close !== -1 ? marked(open.from, close, 2, { highlight: open.color }) : null;
  }

  function bold(position: number, pair: '**' | '__'): Found | null {
    if (!text.startsWith(pair, position)) return null;
    const close = closers[pair](position + 3);
    return close === -1 ? null : marked(position + 2, close, 2, { bold: true });
  }

  function italic(position: number, marker: '*' | '_'): Found | null {
    const first = text.charAt(position + 1);
    // Underscores inside a word, as in snake_case, are part of the word.
    const isInWord = marker === '_' && WORD_CHARACTER.test(text.charAt(position - 1));
    if (isInWord || first === marker || !/\S/.test(first)) return null;
    const close = closers[marker](position + 2);
    return close === -1 ? null : marked(position + 1, close, 1, { italic: true });
  }

  return (position: number): Found | null => {
    switch (text[position]) {
      case '`':
        return code(position);
      case '[':
        return link(position);
      case '!':
        return image(position);
      case '=':
        return highlight(position);
      case '*':
        return bold(position, '**') ?? italic(position, '*');
      case '_':
        return bold(position, '__') ?? italic(position, '_');
      default:
        return null;
    }
  };
}

export function parseInline(text: string): InlineSpan[] {
  if (!MARK.test(text)) return text ? [{ text }] : [];
  const readConstruct = constructReader(text);
  const spans: InlineSpan[] = [];
  let plain = '';
  const flush = () => {
    if (plain) spans.push({ text: plain });
    plain = '';
  };
  for (let position = 0; position < text.length;) {
    const found = readConstruct(position);
    if (found) {
      flush();
      spans.push(...found.spans.filter((span) => span.text));
      position = found.end;
      continue;
    }
    if (text[position] === '\\' && ESCAPABLE.test(text.charAt(position + 1))) position++;
    plain += text.charAt(position++);
  }
  flush();
  return spans;
}

/** The text without its marks. */
export function plainText(text: string): string {
  return parseInline(text)
    .map((span) => span.text)
    .join('');
}
