// A paragraph of a Word document and its runs. The format fixes the order of what a paragraph's properties hold.
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import {
  aroundOtherWay,
  heldRightToLeft,
  LEFT_TO_RIGHT_MARK,
  RIGHT_TO_LEFT_MARK,
  runsRtl,
} from '../../../../shared/language/mixed-text.ts';
import { highlightCss } from '../../../../shared/markdown/highlight.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { aboveLine, lineWidth, ONLY_LINE, writingRoom } from '../design/by-hand.ts';
import { PAGE_WIDTH } from '../design/table-layout.ts';
import { listIndent } from '../design/themes.ts';
import { GROUPED_NUMBER, linesOf, type InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { AMONG_ARABIC, border, shading, sizeXml, TWIPS, typeOf } from './package-parts.ts';
import { formulaXml } from './formula.ts';
import { pictureXml } from './picture.ts';
import { isFigure } from '../text/pictures.ts';

const FIRST_LINK = 100;
/** A space that does not break. In lines from right to left LibreOffice would break a number with wide ones inside its groups. */
const NARROW = '\u202F';
/** In twentieths of a point. */
const AROUND_FIGURE = { before: 160, after: 280 };

export interface ParagraphLook {
  style?: string;
  numbering?: { level: number; instance: number };
  /** A coloured ground, with a bar along the start side. */
  box?: { bar: string; fill: string };
  spacing?: { before: number; after?: number; line?: number };
  /** Whatever its words say, as for code. */
  leftToRight?: boolean;
  /** The direction of the list or table that it stands in, along which it is set. */
  within?: 'cell' | 'item';
  /** How wide a line to write on may be, in twentieths of a point. The page's width where it isn't said. */
  width?: number;
  /** Aligned to the end of the line. */
  atEnd?: boolean;
  isCentred?: boolean;
  outlineLevel?: number;
  /** Stays on the page of the paragraph below it. */
  keepsNext?: boolean;
  /** Of the text. */
  colour?: string;
  bold?: boolean;
  /** Its size in points, where that is not its style's. */
  type?: number;
}

/** `rtl` is the direction of its paragraph. */
function runsXml(span: InlineSpan, look: ParagraphLook, rtl: boolean, context: WordContext): string {
  const { text, code, href, italic, struck, underlined, script, highlight, formula } = span;
  if (formula) return formulaXml(formula);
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
    underlined && '<w:u w:val="single"/>',
    highlight && shading(highlightCss(highlight).slice(1)),
    script && `<w:vertAlign w:val="${script === 'raised' ? 'superscript' : 'subscript'}"/>`,
  ]
    .filter(Boolean)
    .join('');
  const pieces = code ? [text] : aroundOtherWay(text, rtl);
  const held = rtl
    ? heldRightToLeft(pieces)
    : pieces.map(
        (piece, at) => piece + (at % 2 === 1 && /[^\p{L}\p{N}]$/u.test(piece) ? RIGHT_TO_LEFT_MARK : ''),
      );
  const runs = pieces.map((piece, at) => {
    const isAmongArabic = context.draft.rtl && rtl && !code && !href && !/\p{L}/u.test(piece);
    const own = isAmongArabic
      ? properties + AMONG_ARABIC
      : properties + (hasRtlLetter(piece) ? '<w:rtl/>' : '');
    const whole = (held[at] ?? piece).replace(GROUPED_NUMBER, (number) =>
      number.replaceAll(' ', rtl ? NARROW : '\u00A0'),
    );
    const lines = whole.split('\n').map((line) => `<w:t xml:space="preserve">${escapeXml(line)}</w:t>`);
    return piece && `<w:r>${own && `<w:rPr>${own}</w:rPr>`}${lines.join('<w:br/>')}</w:r>`;
  });
  return runs.join('');
}

function spacingXml({ before, after, line }: NonNullable<ParagraphLook['spacing']>): string {
  const height = line === undefined ? '' : ` w:line="${line}" w:lineRule="auto"`;
  const below = after === undefined ? '' : ` w:after="${after}"`;
  return `<w:spacing w:before="${before}"${below}${height}/>`;
}

/** Between the margin and the words of a box, so that its edges stand in line with the text around. */
const IN_BOX = 220;

/** Lines in the colour of the ground hold its edges off the words. Paragraphs with the same ones share a single box. */
function boxXml({ bar, fill }: NonNullable<ParagraphLook['box']>, rtl: boolean): string {
  const sides = ['top', 'left', 'bottom', 'right'].map((side) =>
    side === (rtl ? 'right' : 'left')
      ? border(side, 'single', 24, 8, bar)
      : border(side, 'single', 4, side === 'top' || side === 'bottom' ? 5 : 8, fill),
  );
  return `<w:pBdr>${sides.join('')}</w:pBdr>${shading(fill)}`;
}

export function paragraph(spans: readonly InlineSpan[], asked: ParagraphLook, context: WordContext): string {
  const { links, indent, draft } = context;
  const type = (asked.type ?? typeOf(asked.style ?? 'Normal', draft)) * draft.zoom;
  const look = draft.zoom === 1 ? asked : { ...asked, type };
  const text = spans.map((span) => span.text).join('');
  const own = !look.leftToRight && runsRtl(text, context.rtl);
  // An item's mark stands where those of all its list do.
  const rtl = look.within === 'item' ? context.rtl : own;
  const { style, numbering, box, atEnd, outlineLevel } = look;
  const isAlone = !look.within && isFigure(spans, draft.pictures);
  const isCentred = look.isCentred || draft.isCentred || isAlone;
  const isItem = look.within === 'item';
  const room = writingRoom(text) && (look.within === 'cell' ? 'sign' : isItem ? 'write' : writingRoom(text));
  const above = room && { before: Math.round(aboveLine(room, draft) * TWIPS * (draft.isTight ? 0.6 : 1)) };
  const spacing = look.spacing ?? (isAlone ? AROUND_FIGURE : above || undefined);
  const inBox = box ? IN_BOX : 0;
  // Otherwise the list has its own.
  const hanging = numbering && box ? listIndent(draft.theme.base) * TWIPS : 0;
  const written = text.split('\n').filter((line) => ONLY_LINE.test(line));
  // An item has a tab of its own, and one in the middle or at the end of a line would end elsewhere.
  const isDrawn = written.length > 0 && !isItem && !isCentred && !atEnd;
  const end = indent + Math.max(0, ...written.map(lineWidth)) * type * TWIPS;
  const margin = (look.width ?? PAGE_WIDTH[draft.landscape ? 'landscape' : 'upright'] * TWIPS) - inBox;
  const properties = [
    style && `<w:pStyle w:val="${style}"/>`,
    look.keepsNext && '<w:keepNext/>',
    numbering &&
      `<w:numPr><w:ilvl w:val="${numbering.level}"/><w:numId w:val="${numbering.instance}"/></w:numPr>`,
    box && boxXml(box, rtl),
    isDrawn &&
      `<w:tabs><w:tab w:val="left" w:leader="underscore" w:pos="${Math.round(Math.min(end, margin))}"/></w:tabs>`,
    rtl ? '<w:bidi/>' : draft.rtl && '<w:bidi w:val="0"/>',
    spacing && spacingXml(spacing),
    (hanging > 0 || inBox > 0 || (indent > 0 && !numbering)) &&
      `<w:ind w:left="${inBox + indent + hanging}"${inBox ? ` w:right="${inBox}"` : ''}${hanging ? ` w:hanging="${hanging}"` : ''}/>`,
    // Items stand close together, and would lose the room.
    isItem && room && '<w:contextualSpacing w:val="0"/>',
    // Word mirrors the value itself in a paragraph that runs from right to left.
    isCentred
      ? '<w:jc w:val="center"/>'
      : (look.within === 'cell' && rtl !== context.rtl ? !atEnd : atEnd) && '<w:jc w:val="right"/>',
    outlineLevel !== undefined && `<w:outlineLvl w:val="${outlineLevel}"/>`,
    // The mark of a list has the size of its paragraph's.
    draft.zoom !== 1 && `<w:rPr>${sizeXml(type)}</w:rPr>`,
  ]
    .filter(Boolean)
    .join('');
  /** At both ends of what runs another way than what is around. */
  const edgeOf = (inside: boolean, around: boolean) =>
    inside === around ? '' : `<w:r><w:t>${inside ? RIGHT_TO_LEFT_MARK : LEFT_TO_RIGHT_MARK}</w:t></w:r>`;
  const edge = edgeOf(own, rtl);
  const spanXml = (span: InlineSpan, isRtl: boolean) => {
    const picture = span.picture === undefined ? undefined : draft.pictures[span.picture];
    if (picture) return pictureXml(picture, span, context);
    const run = runsXml(span, look, isRtl, context);
    if (!span.href) return run;
    const id = `rId${FIRST_LINK + links.length}`;
    links.push({ id, target: span.href });
    return `<w:hyperlink r:id="${id}">${run}</w:hyperlink>`;
  };
  const lines = linesOf(spans, own).map((line) => {
    if (isDrawn && ONLY_LINE.test(line.spans.map((span) => span.text).join(''))) return '<w:r><w:tab/></w:r>';
    const side = edgeOf(line.rtl, own);
    return side + line.spans.map((span) => spanXml(span, line.rtl)).join('') + side;
  });
  const content = lines.join(spanXml({ text: '\n' }, own));
  return `<w:p>${properties && `<w:pPr>${properties}</w:pPr>`}${edge}${content}${edge}</w:p>`;
}
