// Adds paragraphs to a Word document's own file.
import { isRtl } from '../../../../shared/language/direction.ts';
import { partText } from './document-package.ts';
import { runsFromRight, turned } from './word-direction.ts';
import { asXml, OF_ITS_PLACE, withMainText } from './word-edit.ts';
import { paragraphPlaces, placeWith } from './word-places.ts';
import { attribute, elementsOf, spliced, tagsOf, textOfAll } from './xml.ts';

export interface NewParagraph {
  text: string;
  /** By its name in Word. Without one it looks like the paragraph before it. */
  style?: string;
  /** Words of the paragraph whose look it takes. */
  like?: string;
  bold?: boolean;
}

export interface ParagraphsToAdd {
  paragraphs: readonly NewParagraph[];
  /** Words of the paragraph that they come after. Without them they stand at the end. */
  after?: string;
}

interface Look {
  paragraph: string;
  /** Of the letters in each of its parts, which tabs keep apart. */
  runs: readonly string[];
}

const PLAIN = '<w:rPr></w:rPr>';

const HOLDS_PARAGRAPHS = new Set(['w:tbl', 'w:txbxContent']);

/** The last one with a text that stands in no table and no text box. */
function lastParagraph(xml: string): string {
  let depth = 0;
  let start = 0;
  let last = '';
  for (const tag of tagsOf(xml)) {
    if (HOLDS_PARAGRAPHS.has(tag.name)) depth += { open: 1, close: -1, empty: 0 }[tag.kind];
    if (depth > 0 || tag.name !== 'w:p') continue;
    if (tag.kind === 'open') start = tag.start;
    const whole = tag.kind === 'close' ? xml.slice(start, tag.end) : '';
    if (/<w:t[\s>]/.test(whole)) last = whole;
  }
  return last;
}

/** Those of a part are like its longest piece, so that a bold word at its beginning does not count. */
function lettersOf(paragraph: string): string[] {
  const parts: { length: number; look: string }[] = [];
  for (const { content } of elementsOf(paragraph, 'w:r')) {
    const look = /^<w:rPr>[^]*?<\/w:rPr>/.exec(content)?.[0] ?? PLAIN;
    for (const [index, piece] of content.split('<w:tab/>').entries()) {
      const { length } = textOfAll(piece, 'w:t');
      const part = parts.at(-1);
      if (!part || index > 0) parts.push({ length, look });
      else if (length > part.length) Object.assign(part, { length, look });
    }
  }
  // A line may begin with a tab.
  return parts.map((part, at) => (parts.slice(at).find(({ length }) => length > 0) ?? part).look);
}

export function lookOf(paragraph: string): Look {
  const own = paragraph.replace(OF_ITS_PLACE, '');
  return {
    paragraph: /^<w:p(?:\s[^<>]*)?>(<w:pPr>[^]*?<\/w:pPr>)/.exec(own)?.[1] ?? '',
    runs: lettersOf(own),
  };
}

function styleOf(paragraph: string, styles: string) {
  const [own] = elementsOf(paragraph, 'w:pStyle');
  const name = own && attribute(own, 'w:val');
  const style = elementsOf(styles, 'w:style').find((each) => attribute(each, 'w:styleId') === name);
  return { name, content: style?.content ?? '' };
}

/** As when a person presses Enter: a list goes on, and a heading is followed by text. */
function lookBelow(paragraph: string, styles: string): Look {
  const { name, content } = styleOf(paragraph, styles);
  const [next] = elementsOf(content, 'w:next');
  const following = next && attribute(next, 'w:val');
  if (!name || !following || following === name) return lookOf(paragraph);
  return { paragraph: `<w:pPr><w:pStyle w:val="${following}"/></w:pPr>`, runs: [] };
}

function lookOfStyle(styles: string, wanted: string): Look {
  for (const style of elementsOf(styles, 'w:style')) {
    const [name] = elementsOf(style.content, 'w:name');
    if (name && attribute(name, 'w:val').toLowerCase() === wanted.trim().toLowerCase())
      return {
        paragraph: `<w:pPr><w:pStyle w:val="${attribute(style, 'w:styleId')}"/></w:pPr>`,
        runs: [],
      };
  }
  throw new Error(
    `that document has no style "${wanted}". Without "style", the text looks like the paragraph before it`,
  );
}

/** Word wants these in their order: the font stands before the weight. */
const weighted = (run: string, bold: boolean) =>
  run
    .replace(/<w:b(?:Cs)?(?:\s[^<>]*)?\/>/g, '')
    .replace(/^<w:rPr>(?:<w:rStyle[^<>]*\/>)?(?:<w:rFonts[^<>]*\/>)?/, (begin) =>
      bold ? `${begin}<w:b/><w:bCs/>` : begin,
    );

/** Part by part between its tabs. */
export function paragraphXml({ text, bold }: NewParagraph, { paragraph, runs }: Look): string {
  const written = text.split(/(?=\t)/).map((part, at) => {
    const like = runs[at] ?? runs.at(-1) ?? PLAIN;
    const letters = bold === undefined ? like : weighted(like, bold);
    return `<w:r>${letters}${asXml(part)}</w:r>`;
  });
  const made = `<w:p>${paragraph}${written.join('')}</w:p>`;
  return isRtl(text) ? turned(made, true) : made;
}

/** Behind the last paragraph. The last section's page stands behind all of them. */
function endOf(xml: string): number {
  const end = xml.lastIndexOf('</w:body>');
  if (end < 0) throw new Error('that document has no text to add to');
  const section = xml.lastIndexOf('<w:sectPr', end);
  return section >= 0 && !xml.slice(section, end).includes('</w:p>') ? section : end;
}

/** Writes no file. Throws a reason that the model can act on. */
export function appendToDocx(bytes: Buffer, { paragraphs, after }: ParagraphsToAdd): Buffer {
  return withMainText(bytes, (xml, parts) => {
    const styles = partText(parts, 'word/styles.xml');
    const paragraphWith = (text: string) => {
      const { start, end } = placeWith(paragraphPlaces(xml, parts), text);
      return { end, xml: xml.slice(start, end) };
    };
    const above = after ? paragraphWith(after) : { end: endOf(xml), xml: lastParagraph(xml) };
    const usual = lookBelow(above.xml, styles);
    const isInList = /<w:numPr\b/.test(usual.paragraph + styleOf(usual.paragraph, styles).content);
    const lookFor = ({ like, style }: NewParagraph, at: number) => {
      if (like) return lookOf(paragraphWith(like).xml);
      if (style) return lookOfStyle(styles, style);
      // A list does not go on behind a heading that is new as well.
      const heading = isInList && paragraphs.slice(0, at).findLast((each) => each.style)?.style;
      return heading ? lookBelow(paragraphXml({ text: '' }, lookOfStyle(styles, heading)), styles) : usual;
    };
    const written = paragraphs.map((each, at) => {
      const made = paragraphXml(each, lookFor(each, at));
      return runsFromRight(each.text) === false ? turned(made, false) : made;
    });
    return spliced(xml, [{ start: above.end, end: above.end, text: written.join('') }]);
  });
}
