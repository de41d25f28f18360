// The runs of words in a text that are looked up in the dictionary, and the keys that each is looked up under.
import { normalizePhrase, normalizeToken, type TokenSpan } from '../../text/words/normalize.ts';

/** Spoken punctuation, which a spelling holds as marks: "john dot smith". */
const SPOKEN_FILLERS = new Set(['dot', 'at', 'underscore', 'dash', 'hyphen', 'slash', 'period']);

const FENCED_CODE = /```[\s\S]*?```/g;
const INLINE_CODE = /`[^`\n]+`/g;
/** What another pass has masked, between two control characters. */
const PLACEHOLDER = /\p{Cc}[LS]\d+(?=[^\P{Cc}\s])/gu;

export interface Range {
  start: number;
  end: number;
}

export interface Span extends TokenSpan {
  /** How many tokens it holds. */
  size: number;
  token: string;
  /** In the order to try them. */
  keys: string[];
  /** The key without an opening filler, which only a spelling that opens with a mark may claim: "at nadia". */
  afterMark?: string;
}

export function protectedRanges(text: string): Range[] {
  const ranges: Range[] = [];
  let rest = text;
  for (const pattern of [FENCED_CODE, INLINE_CODE, PLACEHOLDER]) {
    // Blanked once found, so that a fence's last backtick does not open an inline span.
    rest = rest.replace(pattern, (match: string, start: number) => {
      ranges.push({ start, end: start + match.length });
      return ' '.repeat(match.length);
    });
  }
  return ranges;
}

/** A filler at either edge is a word of the sentence, which the match would swallow: "I work at Vercel". */
function keysOf(text: string, tokens: readonly TokenSpan[]): Pick<Span, 'token' | 'keys' | 'afterMark'> {
  const words = tokens.map((token) => normalizeToken(token.text));
  const token = words.join('');
  const keys = new Set([normalizePhrase(text), token]);
  const isFiller = words.map((word) => SPOKEN_FILLERS.has(word));
  if (isFiller.at(-1)) return { token, keys: [...keys] };
  const spoken = words.filter((_, at) => !isFiller[at]).join('');
  return isFiller[0] ? { token, keys: [...keys], afterMark: spoken } : { token, keys: [...keys.add(spoken)] };
}

/** The spans that begin with the first of `tokens`, shortest first. None crosses a line break or enters `closed`. */
export function spansFrom(source: string, tokens: readonly TokenSpan[], closed: readonly Range[]): Span[] {
  const start = tokens[0]?.start ?? 0;
  const spans: Span[] = [];
  for (const [at, { end }] of tokens.entries()) {
    const text = source.slice(start, end);
    if (/[\r\n]/.test(text) || closed.some((range) => start < range.end && end > range.start)) break;
    const span = { text, start, end, size: at + 1, ...keysOf(text, tokens.slice(0, at + 1)) };
    if (span.token.length >= 2) spans.push(span);
  }
  return spans;
}
