// A paragraph of a Word document and its runs. The format fixes the order of what a paragraph's properties hold.
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import { aroundNumbers } from '../../../../shared/language/number-order.ts';
import { highlightCss } from '../../../../shared/markdown/highlight.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { borders, shading } from './package-parts.ts';
import { pictureXml } from './picture.ts';

const FIRST_LINK = 100;

export interface ParagraphLook {
  style?: string;
  numbering?: { level: number; instance: number };
  /** Of a bar along the start side. */
  barColour?: string;
  /** Of the ground. */
  fill?: string;
  spacing?: { before: number; after: number; line?: number };
  /** Whatever the document's direction, as for code. */
  leftToRight?: boolean;
  /** Aligned to the end of the line. */
  atEnd?: boolean;
  outlineLevel?: number;
  /** Of the text. */
  colour?: string;
  bold?: boolean;
  /** Its size in points, where that is not its style's. */
  type?: number;
}

const LEFT_TO_RIGHT_MARK = '\u200E';

/** For a paragraph that runs from right to left. Without the marks, the full stop of an English sentence leads it. */
function inReadingOrder(text: string): string {
  const marked = aroundNumbers(text)
    .map((piece, index) => (index % 2 === 0 ? piece : LEFT_TO_RIGHT_MARK + piece))
    .join('');
  return /[A-Za-z]/.test(text) && !hasRtlLetter(text)
    ? LEFT_TO_RIGHT_MARK + marked + LEFT_TO_RIGHT_MARK
    : marked;
}

function runXml(span: InlineSpan, look: ParagraphLook, rtl: boolean): string {
  const { text, code, href, italic, struck, highlight } = span;
  const { colour, type } = look;
  const bold = span.bold ?? look.bold;
  const properties = [
    code ? '<w:rStyle w:val="QuilletInline"/>' : href && '<w:rStyle w:val="Hyperlink"/>',
    bold && '<w:b/><w:bCs/>',
    // Arabic has no italics.
    italic && !rtl && '<w:i/>',
    struck && '<w:strike/>',
    colour && `<w:color w:val="${colour}"/>`,
    type && `<w:sz w:val="${Math.round(type * 2)}"/><w:szCs w:val="${Math.round(type * 2)}"/>`,
    highlight && shading(highlightCss(highlight).slice(1)),
    hasRtlLetter(text) && '<w:rtl/>',
  ]
    .filter(Boolean)
    .join('');
  const written = properties && `<w:rPr>${properties}</w:rPr>`;
  const readable = rtl && !code ? inReadingOrder(text) : text;
  const lines = readable.split('\n').map((line) => `<w:t xml:space="preserve">${escapeXml(line)}</w:t>`);
  return `<w:r>${written}${lines.join('<w:br/>')}</w:r>`;
}

function spacingXml({ before, after, line }: NonNullable<ParagraphLook['spacing']>): string {
  const height = line === undefined ? '' : ` w:line="${line}" w:lineRule="auto"`;
  return `<w:spacing w:before="${before}" w:after="${after}"${height}/>`;
}

export function paragraph(spans: readonly InlineSpan[], look: ParagraphLook, context: WordContext): string {
  const { links, indent } = context;
  const { rtl, pictures } = context.draft;
  const { style, leftToRight, numbering, barColour, fill, spacing, atEnd, outlineLevel } = look;
  const properties = [
    style && `<w:pStyle w:val="${style}"/>`,
    numbering &&
      `<w:numPr><w:ilvl w:val="${numbering.level}"/><w:numId w:val="${numbering.instance}"/></w:numPr>`,
    barColour && borders(rtl ? 'right' : 'left', 'single', 24, 8, barColour),
    fill && shading(fill),
    rtl && !leftToRight && '<w:bidi/>',
    spacing && spacingXml(spacing),
    indent > 0 && !numbering && `<w:ind w:left="${indent}"/>`,
    // Word mirrors the value itself in a paragraph that runs from right to left.
    atEnd && '<w:jc w:val="right"/>',
    outlineLevel !== undefined && `<w:outlineLvl w:val="${outlineLevel}"/>`,
  ]
    .filter(Boolean)
    .join('');
  const runs = spans.map((span) => {
    const picture = span.picture === undefined ? undefined : pictures[span.picture];
    if (picture) return pictureXml(picture, span.text, context);
    const run = runXml(span, look, rtl);
    if (!span.href) return run;
    const id = `rId${FIRST_LINK + links.length}`;
    links.push({ id, target: span.href });
    return `<w:hyperlink r:id="${id}">${run}</w:hyperlink>`;
  });
  return `<w:p>${properties && `<w:pPr>${properties}</w:pPr>`}${runs.join('')}</w:p>`;
}
