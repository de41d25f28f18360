// Finds the elements of a web page by their tags alone, without a document tree. An element ends at the first closing
// tag of its name. However broken the page is, each stretch of it is searched once for each name.
import type { Span } from './xml.ts';
import { raised } from '../extracted-text.ts';

export interface PageElement extends Span {
  name: string;
  /** Its opening tag, as it is written. */
  tag: string;
  content: string;
}

/** Searches from places that only grow. What was found ahead, or not found at all, is not searched for again. */
function forwardSearch(text: string, pattern: RegExp): (from: number) => Span | null {
  let next: Span | null | undefined;
  return (from) => {
    if (next === undefined || (next && next.start < from)) {
      pattern.lastIndex = from;
      const found = pattern.exec(text);
      next = found && { start: found.index, end: pattern.lastIndex };
    }
    return next;
  };
}

/** The elements of some names. Made once for each rule, because a page can have very many of them. */
export class Elements {
  readonly #opening: RegExp;
  readonly #closing: Map<string, RegExp>;

  constructor(...names: string[]) {
    this.#opening = new RegExp(String.raw`<(${names.join('|')})(?=[\s/>])`, 'gi');
    this.#closing = new Map(names.map((name) => [name, new RegExp(String.raw`</${name}\s*>`, 'gi')]));
  }

  *in(html: string): Generator<PageElement> {
    const tagEnd = forwardSearch(html, />/g);
    const closings = new Map(
      [...this.#closing].map(([name, pattern]) => [name, forwardSearch(html, pattern)]),
    );
    for (let at = 0; ;) {
      this.#opening.lastIndex = at;
      const opened = this.#opening.exec(html);
      const inside = opened && tagEnd(opened.index);
      if (!opened || !inside) return;
      const name = opened[1]?.toLowerCase() ?? '';
      const closed = closings.get(name)?.(inside.end);
      at = closed?.end ?? inside.end;
      if (closed) {
        const tag = html.slice(opened.index, inside.end);
        const content = html.slice(inside.end, closed.start);
        yield { name, tag, content, start: opened.index, end: closed.end };
      }
    }
  }

  first(html: string): string {
    const [element] = this.in(html).take(1);
    return element?.content ?? '';
  }

  replace(html: string, replacement: (element: PageElement) => string): string {
    const pieces: string[] = [];
    let done = 0;
    for (const element of this.in(html)) {
      pieces.push(html.slice(done, element.start), replacement(element));
      done = element.end;
    }
    return done === 0 ? html : pieces.join('') + html.slice(done);
  }
}

/** Beyond the last ">" there is no tag, and looking for one would take a search to the end from every "<". */
export function withoutTags(html: string): string {
  const end = html.lastIndexOf('>') + 1;
  return html.slice(0, end).replace(/<[a-z/!?][^>]*>/gi, '') + html.slice(end);
}

const RAISED_NUMBER = /<sup\b[^<>]*>\s*(?:<a\b[^<>]*>)?\s*([-−]?\d+)\s*(?:<\/a\s*>)?\s*<\/sup\s*>/gi;

export const withRaisedNumbers = (html: string): string =>
  html.replace(RAISED_NUMBER, (_, number: string) => raised(number));

export function withoutComments(html: string): string {
  const pieces: string[] = [];
  let done = 0;
  for (let start = html.indexOf('<!--'); start >= 0; start = html.indexOf('<!--', done)) {
    const end = html.indexOf('-->', start);
    if (end < 0) break;
    pieces.push(html.slice(done, start));
    done = end + '-->'.length;
  }
  return [...pieces, html.slice(done)].join(' ');
}
