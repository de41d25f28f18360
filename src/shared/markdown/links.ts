// Reads "[text](target)" links, and decides which targets may be opened.
import { forwardSearch } from './closers.ts';

const WEB_ADDRESS = /^https?:\/\/\S+$/i;
const MAIL_ADDRESS = /^mailto:[^\s@]+@[^\s@]+$/i;

const TARGET_START = /\]\(\s*/y;
/** May hold one parenthesised part, as encyclopedia addresses do. */
const BARE_TARGET = /[^\s()]+(?:\([^\s()]*\)[^\s()]*)?/y;
const TITLE_AND_END = /(?:\s+"[^"]*")?\s*\)/y;

/** Only web and mail addresses pass: never script, files or other programs' schemes. */
export function safeHref(target: string | null | undefined): string | null {
  const address = (target ?? '').trim().replace(/^</, '').replace(/>$/, '');
  return WEB_ADDRESS.test(address) || MAIL_ADDRESS.test(address) ? address : null;
}

export interface LinkSource {
  label: string;
  target: string;
  end: number;
}

/** Where `pattern` ends when it matches at a position, or -1. Many openers can share a position, so the last is kept. */
function matchEnd(text: string, pattern: RegExp): (position: number) => number {
  let last = { position: -1, end: -1 };
  return (position) => {
    if (position !== last.position) {
      pattern.lastIndex = position;
      last = { position, end: pattern.test(text) ? pattern.lastIndex : -1 };
    }
    return last.end;
  };
}

/** Gives the link whose "[" stands at a position, if there is one. Positions must be asked for in rising order. */
export function linkReader(text: string): (position: number) => LinkSource | null {
  const labelEnd = forwardSearch(text, /[\]\n]/g);
  const angleEnd = forwardSearch(text, />/g);
  const targetStart = matchEnd(text, TARGET_START);
  const bareEnd = matchEnd(text, BARE_TARGET);
  const endAfterAngle = matchEnd(text, TITLE_AND_END);
  const endAfterBare = matchEnd(text, TITLE_AND_END);

  return (position) => {
    const close = labelEnd(position + 1);
    const from = close > position + 1 ? targetStart(close) : -1;
    if (from === -1) return null;
    const linkUpTo = (to: number, linkEnd: (position: number) => number) => {
      const end = to > from ? linkEnd(to) : -1;
      return end === -1
        ? null
        : { label: text.slice(position + 1, close), target: text.slice(from, to), end };
    };
    const inAngles = text[from] === '<' ? linkUpTo(angleEnd(from) + 1, endAfterAngle) : null;
    return inAngles ?? linkUpTo(bareEnd(from), endAfterBare);
  };
}
