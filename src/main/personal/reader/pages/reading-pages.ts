// Cuts the pages of a document into the pieces that are spoken, and moves through them.
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { PageContent, ReadingPiece, ReadingPosition } from '../../../../shared/reader/reader.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { speechPieces } from '../../../speech/synthesis/text/speech-pieces.ts';
import {
  needsSpokenForm,
  spokenForm,
  withoutMarkedLines,
} from '../../../speech/synthesis/text/spoken-form.ts';

type Pages = readonly PageContent[];

const BLANK_LINES = /\n[ \t]*\n\s*/;
/** A heading and each item of a list or row of a table are paragraphs of their own, however close the text follows. */
const ITEM = String.raw`[ \t]*(?:[-*+•‣▪|]|\d{1,3}[.)])[ \t]`;
const PARAGRAPH_END = new RegExp(
  String.raw`${BLANK_LINES.source}|\n(?=#{1,6} |${ITEM})|(?<=^#{1,6} .*)\n`,
  'm',
);
const PLAIN_PAGE_CHARS = 2000;

/** For a text whose lines end only where a paragraph does, unlike those of a PDF or a plain text. */
export function linesAsParagraphs(text: string): string {
  return text.replaceAll('\n', '\n\n');
}

function paragraphsOf(text: string): string[] {
  const paragraphs = text.replaceAll('\r\n', '\n').split(PARAGRAPH_END);
  return paragraphs.map((paragraph) => collapseSpaces(withoutMarkedLines(paragraph))).filter(Boolean);
}

function piecesOf(text: string, paragraph: number): ReadingPiece[] {
  return speechPieces(text).flatMap((piece) => {
    const spoken = spokenForm(piece);
    if (!spoken) return [];
    return [{ text: piece, paragraph, ...(needsSpokenForm(piece, spoken) && { spoken }) }];
  });
}

/** A long book takes a while, during which the rest of the program goes on. */
export async function buildPages(texts: readonly string[], firstIndex = 0): Promise<PageContent[]> {
  const giveWay = pacer();
  const pages: PageContent[] = [];
  for (const [offset, text] of texts.entries()) {
    const pieces: ReadingPiece[] = [];
    for (const [index, paragraph] of paragraphsOf(text).entries()) {
      pieces.push(...piecesOf(paragraph, index));
      await giveWay();
    }
    pages.push({ index: firstIndex + offset, pieces });
  }
  return pages;
}

/** For a text that comes without pages. A paragraph is never cut. */
export function plainPages(text: string): string[] {
  const pages: string[] = [];
  let page = '';
  for (const paragraph of text.replaceAll('\r\n', '\n').split(BLANK_LINES)) {
    if (page && page.length + paragraph.length > PLAIN_PAGE_CHARS) {
      pages.push(page);
      page = '';
    }
    page += (page && '\n\n') + paragraph;
  }
  return [...pages, page].map((each) => each.trim()).filter(Boolean);
}

export function totalPieces(pages: Pages): number {
  return sum(pages.map(({ pieces }) => pieces.length));
}

function firstFrom(pages: Pages, start: number): ReadingPosition | null {
  const page = pages.findIndex(({ pieces }, index) => index >= start && pieces.length > 0);
  return page < 0 ? null : { page, piece: 0 };
}

export function firstPosition(pages: Pages): ReadingPosition | null {
  return firstFrom(pages, 0);
}

export function nextPosition(pages: Pages, { page, piece }: ReadingPosition): ReadingPosition | null {
  const isInPage = piece + 1 < (pages[page]?.pieces.length ?? 0);
  return isInPage ? { page, piece: piece + 1 } : firstFrom(pages, page + 1);
}

/** The nearest position that there is. On a page without pieces, that is the end of the one before. */
export function clampPosition(pages: Pages, wanted: ReadingPosition): ReadingPosition | null {
  const page = clamp(Math.floor(wanted.page) || 0, 0, pages.length - 1);
  const count = pages[page]?.pieces.length ?? 0;
  if (count > 0) return { page, piece: clamp(Math.floor(wanted.piece) || 0, 0, count - 1) };
  const earlier = pages.findLastIndex(({ pieces }, index) => index < page && pieces.length > 0);
  return earlier < 0
    ? firstPosition(pages)
    : { page: earlier, piece: (pages[earlier]?.pieces.length ?? 1) - 1 };
}
