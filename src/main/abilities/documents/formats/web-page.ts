// The text of a web page, and of an e-book, which is a ZIP archive of them.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { said } from '../../../../shared/language/said.ts';
import { posix } from 'node:path';
import { heading, noText, tidy, type ExtractedText } from '../extracted-text.ts';
import { openPackage, resolvePart, type DocumentPackage } from './document-package.ts';
import { Elements, withRaisedNumbers } from './elements.ts';
import { attribute, tagsOf } from './xml.ts';
import { decodeHtml } from '../../../core/net/decode-html.ts';

/** One that is never closed runs to the end, so that the page is searched only once. */
const NOT_SHOWN = /<(script|style)\b(?:[^<>]*\/>|[^]*?(?:<\/\1\s*>|$))|<!--[^]*?(?:-->|$)/gi;
const BLOCK = '(?:title|p|div|tr|table|section|article|h[1-6]|pre|blockquote|d[dt]|caption|figcaption)';
/** Where a block ends, and where one begins right behind a text. A list's items begin lines by themselves. */
const LINE_END = new RegExp(
  String.raw`</${BLOCK}\s*>|(?<=[^\s>])<${BLOCK}(?=[\s>])[^<>]*>|</[uo]l\s*>(?!\s*</li)|<br\b[^<>]*>`,
  'gi',
);
/** A cell ends its last paragraph. */
const LAST_IN_CELL = /(?:<\/(?:p|div)\s*>\s*){1,9}(?=<\/t[dh]\s*>)/gi;
const BETWEEN_CELLS = /<\/t[dh]\s*>\s*(?=<t[dh]\b)/gi;
/** Stands for a line break of the source, which is a mere space inside a text. */
const SOURCE_BREAK = '\f';
const PREFORMATTED = new Elements('pre');
const PAGE_PART = /^(?!META-INF\/).*\.x?html?$/i;
const CHARSET_SEARCHED_BYTES = 1024;

/** By the character set that the page names in its head, else as UTF-8. */
export function decodePage(bytes: Buffer): string {
  const head = bytes.toString('latin1', 0, CHARSET_SEARCHED_BYTES);
  const charset = /<meta\s[^<>]*charset=["']?([\w-]+)/i.exec(head)?.[1] ?? 'utf-8';
  try {
    return new TextDecoder(charset).decode(bytes);
  } catch {
    return bytes.toString();
  }
}

function withoutSourceBreaks(text: string): string {
  return text.replace(/\s+/g, (space) =>
    space.includes('\n') ? space.replaceAll(SOURCE_BREAK, '\n') : space.replaceAll(SOURCE_BREAK, ' '),
  );
}

export function fromHtml(html: string, kind: string): ExtractedText {
  const source = PREFORMATTED.replace(
    html.replace(/\r\n?|\n/g, SOURCE_BREAK),
    ({ tag, content }) => `${tag}${content.replaceAll(SOURCE_BREAK, '\n')}</pre>`,
  );
  const marked = withRaisedNumbers(source)
    .replace(NOT_SHOWN, ' ')
    .replace(/<h([1-6])\b[^<>]*>\s*/gi, (_, level: string) => `\n\n${heading(Number(level), '')}`)
    .replace(/<\/h[1-6]\s*>/gi, '\n')
    .replace(/<li\b[^<>]*>/gi, '\n- ')
    .replace(LAST_IN_CELL, '')
    .replace(BETWEEN_CELLS, ' | ')
    .replace(LINE_END, '\n')
    .replace(/<[^<>]*>/g, '');
  return { text: tidy(decodeHtml(withoutSourceBreaks(marked))), kind };
}

function tagsNamed(xml: string, name: string) {
  return [...tagsOf(xml)].filter((tag) => tag.kind !== 'close' && tag.name.split(':').at(-1) === name);
}

/** The book's documents in reading order, as its package document gives it. */
function spineOf(book: DocumentPackage): string[] {
  const packagePart = attribute({ attributes: book.read('META-INF/container.xml') }, 'full-path');
  const xml = book.read(packagePart);
  const documents = new Map<string, string>();
  for (const item of tagsNamed(xml, 'item')) {
    const [href] = attribute(item, 'href').split('#');
    if (!href || !/^$|html|xml/i.test(attribute(item, 'media-type'))) continue;
    const part = orElse(() => decodeURIComponent(href), href);
    documents.set(attribute(item, 'id'), resolvePart(posix.dirname(packagePart), part));
  }
  return tagsNamed(xml, 'itemref').flatMap((reference) => documents.get(attribute(reference, 'idref')) ?? []);
}

const HEAD = new Elements('head');

/** No reader of a book sees the titles in its parts' heads, which mostly repeat its own. */
function bookPages(part: string): string[] {
  const { text } = fromHtml(
    HEAD.replace(part, () => ''),
    'epub',
  );
  // A cover has no other words. It still counts, as places in a book are kept by the number of the page.
  return text || fromHtml(part, 'epub').text ? [text] : [];
}

export function fromEpub(bytes: Buffer): ExtractedText {
  const book = openPackage(bytes);
  if (book.names.length === 0) return noText('epub', said('this file is not a readable EPUB archive'));
  const spine = spineOf(book);
  const order = spine.length > 0 ? spine : book.names.filter((name) => PAGE_PART.test(name)).sort();
  const pages = order.flatMap((name) => bookPages(book.read(name)));
  const text = tidy(pages.join('\n\n'));
  if (!text)
    return noText(
      'epub',
      said('this EPUB has no readable text in it — it may be a collection of page images'),
      0,
    );
  return { text, kind: 'epub', parts: pages.length, pages };
}
