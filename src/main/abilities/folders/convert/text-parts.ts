// Cuts text into parts of a size that can be read and cited, between paragraphs where it can.
import { said } from '../../../../shared/language/said.ts';
import { cutText, firstLine } from '../../../../shared/text/cut.ts';
import type { ConvertedFile, ConvertedPart } from './converted-file.ts';

const TEXT_PART_CHARS = 6000;
const TITLE_CHARS = 80;
const PASTED_TEXT = 'pasted text';
export const WHOLE_FILE = said('whole file');
export const TOO_MUCH_TEXT = said('that is too much text for one file — split it up');

/** Cuts between lines, as late as `max` allows. It looks at no line by itself, since a log can have millions. */
function cutLines(text: string, max: number): string[] {
  const pieces: string[] = [];
  let start = text.startsWith('\n') ? 1 : 0;
  while (start < text.length) {
    const isRest = text.length - start <= max;
    const within = isRest ? text.length : text.lastIndexOf('\n', start + max);
    const end = within > start ? within : text.indexOf('\n', start);
    pieces.push(text.slice(start, end < 0 ? undefined : end));
    if (end < 0) break;
    start = end + 1;
  }
  return pieces;
}

/** No line is ever cut, so a longer one is a piece by itself. */
export function splitText(text: string, max = TEXT_PART_CHARS): string[] {
  if (text.length <= max) return [text];
  const pieces: string[] = [];
  let piece = '';
  for (const paragraph of text.split(/\n{2,}/)) {
    const together = piece ? `${piece}\n\n${paragraph}` : paragraph;
    if (together.length <= max) {
      piece = together;
      continue;
    }
    for (const cut of cutLines(paragraph, max)) {
      if (piece) pieces.push(piece);
      piece = cut;
    }
  }
  return piece ? [...pieces, piece] : pieces;
}

export function labelled(pieces: readonly string[]): ConvertedPart[] {
  return pieces.map((markdown, index) => ({
    label: pieces.length === 1 ? WHOLE_FILE : said('part {n}', { n: index + 1 }),
    markdown,
  }));
}

function plain(text: string): string {
  return text.replaceAll('\r\n', '\n').trim();
}

export function textParts(text: string): ConvertedPart[] {
  return labelled(splitText(plain(text)));
}

export function convertText(title: string, text: string): ConvertedFile {
  const words = plain(text);
  return {
    title: title.trim() || cutText(firstLine(words), TITLE_CHARS).trim() || 'Pasted text',
    kind: PASTED_TEXT,
    parts: textParts(words),
    notes: [],
  };
}
