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
import { asXml } from '../../documents/formats/word-edit.ts';
import { aboveLine, endsOfLines, LONG_LINE, writingRoom } from '../design/by-hand.ts';
import { textRoom } from '../design/paper.ts';
import { listIndent } from '../design/themes.ts';
import { GROUPED_NUMBER, linesOf, type InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { AMONG_ARABIC, border, shading, TWIPS, typeOf } from './package-parts.ts';
import { formulaXml } from './formula.ts';
import { pictureXml } from './picture.ts';
import { isFigure } from '../text/pictures.ts';

const FIRST_LINK = 100;
/** A space that does not break. In lines from right to left LibreOffice would break a number with wide ones inside its groups. */
const NARROW = '\u202F';
/** With what joins its digits, as in "1/2". */
const NUMBER = new RegExp(String.raw`(\p{N}(?:(?:${NARROW}|[^\s\p{L}()])*\p{N})?)`, 'u');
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
  /** Its text goes on in the paragraph below it, as if by a line break. */
  goesOn?: boolean;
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
  const runXml = (part: string, runsAlong: boolean) => {
    const hasLetters = /\p{L}/u.test(part);
    const isTurned = hasLetters ? hasRtlLetter(part) : runsAlong && !/\p{N}/u.test(part);
    const isAmongArabic = context.draft.rtl && rtl && !code && !href && !hasLetters;
    const own = properties + (isTurned ? '<w:rtl/>' : isAmongArabic ? AMONG_ARABIC : '');
    return part && `<w:r>${own && `<w:rPr>${own}</w:rPr>`}${asXml(part)}</w:r>`;
  };
  const runs = pieces.flatMap((piece, at) => {
    const whole = (held[at] ?? piece).replace(GROUPED_NUMBER, (number) =>
      number.replaceAll(' ', rtl ? NARROW : '\u00A0'),
    );
    // Word sets brackets and signs from the left where their run is not turned, and a number from the right where it is.
    const runsAlong = rtl && !code && at % 2 === 0;
    const parts = runsAlong && !/\p{L}/u.test(whole) ? whole.split(NUMBER) : [whole];
    return parts.map((part) => runXml(part, runsAlong));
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

export function paragraph(spans: readonly InlineSpan[], look: ParagraphLook, context: WordContext): string {
  const { links, indent, draft } = context;
  const type = look.type ?? typeOf(look.style ?? 'Normal', draft);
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
  const around = look.spacing ?? (isAlone ? AROUND_FIGURE : above || undefined);
  const spacing = look.goesOn ? { before: 0, ...around, after: 0 } : around;
  const inBox = box ? IN_BOX : 0;
  // Otherwise the list has its own.
  const hanging = numbering && box ? listIndent(draft.theme.base) * TWIPS : 0;
  const start = indent + inBox + (numbering ? listIndent(draft.theme.base) * TWIPS : 0);
  // A tab that ends beyond the margin would go on in the next line, and the page's width is rounded.
  const width = look.width ?? (textRoom(draft).width - 1) * TWIPS;
  // In the middle or at the end of a line, a tab would end elsewhere.
  const isDrawn = !isCentred && !atEnd && text.search(LONG_LINE) >= 0;
  const lines = linesOf(spans, own);
  // Each has tabs of its own.
  if (isDrawn && lines.length > 1)
    return lines
      .map((line, at) => {
        const goesOn = look.goesOn || at < lines.length - 1;
        const below = { ...look, numbering: undefined, goesOn };
        return paragraph(
          line.spans,
          at === 0 ? { ...look, goesOn } : below,
          at === 0 ? context : { ...context, indent: start - inBox },
        );
      })
      .join('');
  const ends = isDrawn ? endsOfLines(text, type, (width - start - inBox) / TWIPS) : [];
  const tabs = ends.map(
    (end) => `<w:tab w:val="left" w:leader="underscore" w:pos="${Math.round(start + end * TWIPS)}"/>`,
  );
  const properties = [
    style && `<w:pStyle w:val="${style}"/>`,
    look.keepsNext && '<w:keepNext/>',
    numbering &&
      `<w:numPr><w:ilvl w:val="${numbering.level}"/><w:numId w:val="${numbering.instance}"/></w:numPr>`,
    box && boxXml(box, rtl),
    tabs.length > 0 && `<w:tabs>${tabs.join('')}</w:tabs>`,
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
    const drawn = tabs.length > 0 ? { ...span, text: span.text.replace(LONG_LINE, '\t') } : span;
    const run = runsXml(drawn, look, isRtl, context);
    if (!span.href) return run;
    const id = `rId${FIRST_LINK + links.length}`;
    links.push({ id, target: span.href });
    return `<w:hyperlink r:id="${id}">${run}</w:hyperlink>`;
  };
  const written = lines.map((line) => {
    const side = edgeOf(line.rtl, own);
    return side + line.spans.map((span) => spanXml(span, line.rtl)).join('') + side;
  });
  const content = written.join(spanXml({ text: '\n' }, own));
  return `<w:p>${properties && `<w:pPr>${properties}</w:pPr>`}${edge}${content}${edge}</w:p>`;
}
