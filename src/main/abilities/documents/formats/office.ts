// The text of Word documents, PowerPoint decks and OpenDocument files: one line to a paragraph.
import { said } from '../../../../shared/language/said.ts';
import { heading, noText, tidy, type ExtractedText } from '../extracted-text.ts';
import { openPackage } from './document-package.ts';
import { attribute, decodeEntities, elementsOf, tagsOf, textOfAll, type XmlTag } from './xml.ts';

const SLIDE_PART = /^ppt\/slides\/slide(\d+)\.xml$/;

interface Paragraph {
  text: string;
  style: string;
}

interface Dialect {
  paragraphTags: readonly string[];
  /** Adds what a tag, and the text before it, mean to the paragraph that they are in. */
  read(paragraph: Paragraph, tag: XmlTag, textBefore: string): void;
  mark(paragraph: Paragraph): string;
}

const WORD_BREAKS = new Map([
  ['w:tab', '\t'],
  ['w:br', '\n'],
]);
const WORD: Dialect = {
  paragraphTags: ['w:p'],
  read(paragraph, tag, textBefore) {
    if (tag.name === 'w:t' && tag.kind === 'close') paragraph.text += decodeEntities(textBefore);
    else if (tag.name === 'w:pStyle') paragraph.style ||= attribute(tag, 'w:val');
    // With attributes they are page breaks and tab stops.
    else if (tag.kind === 'empty' && !tag.attributes) paragraph.text += WORD_BREAKS.get(tag.name) ?? '';
  },
  mark({ text, style }) {
    const level = /^title$/i.test(style) ? '1' : /^heading(\d)$/i.exec(style)?.[1];
    if (level) return heading(Number(level), text);
    return /^list(?:paragraph|bullet|number)/i.test(style) ? `- ${text}` : text;
  },
};

const OPEN_DOCUMENT_BREAKS = new Map([
  ['text:tab', '\t'],
  ['text:line-break', '\n'],
  ['text:s', ' '],
]);
const OPEN_DOCUMENT: Dialect = {
  paragraphTags: ['text:p', 'text:h'],
  read(paragraph, tag, textBefore) {
    paragraph.text +=
      decodeEntities(textBefore) + (tag.kind === 'close' ? '' : (OPEN_DOCUMENT_BREAKS.get(tag.name) ?? ''));
  },
  mark: ({ text, style }) => (/^\d$/.test(style) ? heading(Number(style), text) : text),
};

/** A paragraph inside another (a text box, a note) follows the whole of the one around it. */
function paragraphText(xml: string, dialect: Dialect): string {
  const all: Paragraph[] = [];
  const open: Paragraph[] = [];
  let textStart = 0;
  for (const tag of tagsOf(xml)) {
    const current = open.at(-1);
    if (current) dialect.read(current, tag, xml.slice(textStart, tag.start));
    textStart = tag.end;
    if (!dialect.paragraphTags.includes(tag.name)) continue;
    if (tag.kind === 'close') {
      open.pop();
      continue;
    }
    const paragraph = { text: '', style: attribute(tag, 'text:outline-level') };
    all.push(paragraph);
    if (tag.kind === 'open') open.push(paragraph);
  }
  return tidy(all.map((paragraph) => (paragraph.text.trim() ? dialect.mark(paragraph) : '')).join('\n'));
}

export function fromDocx(bytes: Buffer): ExtractedText {
  const xml = openPackage(bytes).read('word/document.xml');
  if (!xml) return noText('docx', said('this .docx has no readable document part — it may be corrupt'));
  return { text: paragraphText(xml, WORD), kind: 'docx' };
}

export function fromOpenDocument(bytes: Buffer, kind: string): ExtractedText {
  const xml = openPackage(bytes).read('content.xml');
  return xml
    ? { text: paragraphText(xml, OPEN_DOCUMENT), kind }
    : noText(kind, said('no readable content part in this file'));
}

export function fromPptx(bytes: Buffer): ExtractedText {
  const deck = openPackage(bytes);
  const numberOf = (name: string) => Number(SLIDE_PART.exec(name)?.[1]);
  const slides = deck.names
    .filter((name) => SLIDE_PART.test(name))
    .sort((first, second) => numberOf(first) - numberOf(second));
  if (slides.length === 0) return noText('pptx', said('this deck has no slides that could be read'));
  const lines = slides.flatMap((name, index) => {
    const xml = deck.read(name);
    const paragraphs = Array.from(elementsOf(xml, 'a:p'), ({ content }) => textOfAll(content, 'a:t'));
    return xml ? [`## Slide ${index + 1}`, ...paragraphs.filter((text) => text.trim())] : [];
  });
  return { text: tidy(lines.join('\n')), kind: 'pptx', parts: slides.length };
}
