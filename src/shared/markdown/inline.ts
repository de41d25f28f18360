// Reads the inline Markdown of one paragraph, heading or cell. Whatever is malformed stays as text.
import { lazy } from '../basics/lazy.ts';
import { hasLetterOrDigit } from '../text/letters.ts';
import { closerSearch } from './closers.ts';
import { codeReader } from './code-spans.ts';
import { highlightClose, highlightOpen } from './highlight.ts';
import { linkReader, safeHref } from './links.ts';
import type { InlineRun } from './nodes.ts';

const ESCAPABLE = /[\\`*_{}[\]()#+\-.!|~>]/;
const ESCAPES = new RegExp(String.raw`\\(${ESCAPABLE.source})`, 'g');
const PAIRS = { '*': '**', _: '__', '~': '~~' } as const;

/** What a construct gave, and where the text goes on after it. */
interface Found {
  runs: InlineRun[];
  end: number;
}

type Reader = (position: number) => Found | null;

function constructReader(text: string): Reader {
  const findClose = closerSearch(text);
  const highlightEnd = highlightClose(text);
  const readCode = lazy(() => codeReader(text));
  const readLink = lazy(() => linkReader(text));
  const between = (from: number, to: number) => parseInline(text.slice(from, to));

  function code(position: number): Found | null {
    const found = readCode()(position);
    return found && { runs: [{ t: 'code', v: found.code.trim() || found.code }], end: found.end };
  }

  function link(position: number): Found | null {
    const source = readLink()(position);
    if (!source) return null;
    const href = safeHref(source.target);
    const label = parseInline(source.label);
    return { runs: href ? [{ t: 'link', href, c: label }] : label, end: source.end };
  }

  function highlight(position: number): Found | null {
    const open = highlightOpen(text, position);
    const close = open ? highlightEnd(open.from) : -1;
    if (!open || close === -1) return null;
    return { runs: [{ t: 'mark', color: open.color, c: between(open.from, close) }], end: close + 2 };
  }

  function pair(position: number, marker: keyof typeof PAIRS): Found | null {
    const from = position + 2;
    if (text[position + 1] !== marker || !/\S/.test(text.charAt(from))) return null;
    const close = findClose(PAIRS[marker], from);
    if (close === -1) return null;
    return { runs: [{ t: marker === '~' ? 'del' : 'strong', c: between(from, close) }], end: close + 2 };
  }

  function emphasis(position: number, marker: '*' | '_'): Found | null {
    const from = position + 1;
    // Underscores inside a word, as in snake_case, are part of the word.
    const inWord = (at: number) => marker === '_' && hasLetterOrDigit(text.charAt(at));
    if (text[from] === marker || !/\S/.test(text.charAt(from)) || inWord(position - 1)) return null;
    const close = findClose(marker, from);
    if (close === -1 || inWord(close + 1)) return null;
    return { runs: [{ t: 'em', c: between(from, close) }], end: close + 1 };
  }

  return (position) => {
    const character = text[position];
    switch (character) {
      case '\n':
        return { runs: [{ t: 'br' }], end: position + 1 };
      case '`':
        return code(position);
      case '[':
        return link(position);
      case '=':
        return highlight(position);
      case '~':
        return pair(position, character);
      case '*':
      case '_':
        return pair(position, character) ?? emphasis(position, character);
      default:
        return null;
    }
  };
}

export function parseInline(source: string | null | undefined): InlineRun[] {
  const text = source ?? '';
  const readConstruct = constructReader(text);
  const runs: InlineRun[] = [];
  let plainFrom = 0;
  const flush = (end: number) => {
    if (end > plainFrom) runs.push({ t: 'text', v: text.slice(plainFrom, end).replace(ESCAPES, '$1') });
  };
  let position = 0;
  while (position < text.length) {
    const found = readConstruct(position);
    if (found) {
      flush(position);
      for (const run of found.runs) runs.push(run);
      position = plainFrom = found.end;
    } else {
      const isEscape = text[position] === '\\' && ESCAPABLE.test(text.charAt(position + 1));
      position += isEscape ? 2 : 1;
    }
  }
  flush(text.length);
  return runs;
}
