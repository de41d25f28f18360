// Writes a document as a Word file, without any office program. Every text lies in plain runs, in its order.
import { writeArchive } from '../../../core/archive/zip.ts';
import { calloutColors } from '../../../../shared/documents/callouts.ts';
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { DECLARATION } from '../../documents/formats/document-package.ts';
import { isCutUp, staysBelow, stripsIn } from '../design/by-hand.ts';
import { calloutIn } from '../design/callout.ts';
import {
  draftsOfBlocks,
  headOf,
  isCounted,
  isSetBack,
  type DocOptions,
  type Draft,
} from '../design/draft.ts';
import { likelyPages } from '../design/fill.ts';
import { fittingDraft } from '../design/fitting.ts';
import { paperShare, sheetSize } from '../design/paper.ts';
import { chartIn, type CodeBlock } from '../page/chart-svg.ts';
import { headingType, listIndent } from '../design/themes.ts';
import { PAGE_BREAK as PAGE_BREAK_MARK } from '../text/dialect.ts';
import {
  allTextIn,
  firstLineOf,
  GROUPED_NUMBER,
  readTask,
  spansOf,
  textOf,
  type InlineSpan,
} from '../text/spans.ts';
import {
  APP_PROPERTIES,
  BETWEEN_BLOCKS,
  borders,
  BULLET_LIST,
  CONTENT_TYPES,
  coreProperties,
  documentRels,
  FOOTER_ID,
  footerXml,
  NAMESPACES,
  numberingXml,
  NUMBERED_LIST,
  PACKAGE_RELS,
  SETTINGS,
  stylesFor,
  TWIPS,
  type DocLink,
  type OwnCount,
} from './package-parts.ts';
import { paragraph, type ParagraphLook } from './paragraph.ts';
import type { DocPicture } from './picture.ts';
import { renderTable } from './table.ts';

export interface WordContext {
  draft: Draft;
  /** Collected while the text is written. */
  links: DocLink[];
  counts: OwnCount[];
  media: DocPicture[];
  /** Of the list that is written, from 0. */
  level: number;
  /** The style of the list around, which those in it share: Word leaves out the room between items of one style. */
  listStyle?: string;
  /** The direction of what is around: the document, a list or a table. */
  rtl: boolean;
  /** How far in the text stands, in twentieths of a point. */
  indent: number;
  /** The look of what is around, as of a quote. */
  around: ParagraphLook;
}

const PAGE_BREAK = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>';
const TWIPS_OF_MILLIMETRE = 1440 / 25.4;
/** On A4, in twentieths of a point. */
const MARGINS = { usual: { top: 1296, bottom: 1440 }, tight: { top: 960, bottom: 1080 }, side: 1368 };
/** Between a page's edge and its frame, in points. Word takes no more. */
const FRAME = { onA4: 24, most: 31 };
const DEEPEST_LEVEL = 4;

function pageXml(draft: Draft): string {
  const { landscape, rtl, isTight, isCentred, frame, theme, body } = draft;
  const { width, height } = sheetSize(draft);
  const twips = (millimetres: number) => Math.round(millimetres * TWIPS_OF_MILLIMETRE);
  const size = `w:w="${twips(width)}" w:h="${twips(height)}"${landscape ? ' w:orient="landscape"' : ''}`;
  const { top, bottom } = MARGINS[isTight ? 'tight' : 'usual'];
  const margin = (twipsOnA4: number) => Math.round(twipsOnA4 * paperShare(draft.paper));
  const offEdge = Math.min(FRAME.most, Math.round(FRAME.onA4 * paperShare(draft.paper)));
  const side = (name: string) =>
    `<w:${name} w:val="double" w:sz="6" w:space="${offEdge}" w:color="${theme.accent}"/>`;
  const border = ['top', 'left', 'bottom', 'right'].map(side).join('');
  const hasStrips = body.some((block) => block.type === 'table' && stripsIn(block));
  return [
    `<w:sectPr>${isCounted(draft) ? `<w:footerReference w:type="default" r:id="${FOOTER_ID}"/>` : ''}<w:pgSz ${size}/>`,
    `<w:pgMar w:top="${margin(top)}" w:right="${margin(MARGINS.side)}" w:bottom="${margin(bottom)}" w:left="${margin(MARGINS.side)}" w:header="708" w:footer="500" w:gutter="0"/>`,
    frame ? `<w:pgBorders w:offsetFrom="page">${border}</w:pgBorders>` : '',
    isCentred && !hasStrips ? '<w:vAlign w:val="center"/>' : '',
    // The first page has its title, and a document of one page nothing to count.
    `<w:titlePg/>${rtl ? '<w:bidi/>' : ''}</w:sectPr>`,
  ].join('');
}

function taskSpans(runs: readonly InlineRun[]): InlineSpan[] {
  const task = readTask(runs);
  return task ? [{ text: `${task.box}  ` }, ...spansOf(task.runs)] : spansOf(runs);
}

/** What leads into a table, or into a line to write on, stays on its page. */
function keptWith(next: MarkdownBlock | undefined, context: WordContext): WordContext {
  return staysBelow(next) ? { ...context, around: { ...context.around, keepsNext: true } } : context;
}

type List = Extract<MarkdownBlock, { type: 'list' }>;

/** Every numbered list counts by itself. */
function countFrom(start: number, level: number, { counts }: WordContext): number {
  const instance = NUMBERED_LIST + counts.length;
  counts.push({ instance, level, start });
  return instance;
}

function renderList(list: List, around: WordContext): string[] {
  const { ordered, start, items } = list;
  const context = {
    ...around,
    rtl: around.draft.directions.get(list) ?? runsRtl(allTextIn([list]), around.rtl),
  };
  const level = Math.min(context.level, DEEPEST_LEVEL);
  // Word counts in digits of its user's choice.
  const instance = ordered ? countFrom(start, level, context) : BULLET_LIST;
  const style = around.listStyle ?? (ordered ? 'ListNumber' : 'ListBullet');
  const step = listIndent(context.draft.theme.base) * TWIPS;
  const inItem = { ...context, level: context.level + 1, listStyle: style, indent: step * (level + 1) };
  return items.flatMap(([first, ...rest]) => {
    const runs = first?.type === 'p' ? first.c : [];
    const numbering = readTask(runs) ? undefined : { level, instance };
    const { around: kept } = keptWith(rest[0], context);
    const look = { ...kept, style, numbering, within: 'item' as const };
    const opening = paragraph(taskSpans(runs), look, { ...context, indent: step * level });
    const others = first && first.type !== 'p' ? [first, ...rest] : rest;
    return [
      opening,
      ...others.flatMap((block, place) => renderBlock(block, keptWith(others[place + 1], inItem))),
    ];
  });
}

function renderQuote(quoted: readonly MarkdownBlock[], context: WordContext): string[] {
  const callout = calloutIn(quoted, context.draft);
  if (!callout) {
    const inQuote = { ...context, around: { style: 'Quote' } };
    return quoted.flatMap((block) => renderBlock(block, inQuote));
  }
  const { color, soft } = calloutColors(callout.kind);
  const look: ParagraphLook = { style: 'Callout', box: { bar: color, fill: soft } };
  const label: InlineSpan = { text: callout.label, bold: true };
  const last = callout.blocks.length - 1;
  return [
    paragraph(
      [label],
      { ...look, colour: color, spacing: { before: 200, after: last < 0 ? 200 : 0 } },
      context,
    ),
    ...callout.blocks.flatMap((block, index) => {
      const around = { ...look, spacing: { before: 0, after: index === last ? 200 : 0 } };
      return renderBlock(block, { ...context, around });
    }),
  ];
}

function renderCode(block: CodeBlock, context: WordContext): string[] {
  const { text } = block;
  const chart = chartIn(block, context.draft);
  if (chart) {
    const caption: InlineSpan = { text: chart.title, bold: true };
    const values = chart.points.map(({ label, shown }) => `${label}: ${shown}`).join('; ');
    return [
      ...(chart.title ? [paragraph([caption], { style: 'ChartCaption' }, context)] : []),
      paragraph([{ text: values, picture: text, width: '100%' }], {}, context),
      ...chart.notes.map((note) => paragraph([{ text: note }], {}, context)),
    ];
  }
  const lines = text.split('\n');
  return lines.map((line, index) => {
    const before = index === 0 ? 120 : 0;
    const after = index === lines.length - 1 ? 120 : 0;
    const look = { style: 'QuilletBlock', leftToRight: true, spacing: { before, after, line: 240 } };
    return paragraph([{ text: line || ' ', code: true }], look, context);
  });
}

function renderBlock(block: MarkdownBlock, context: WordContext): string[] {
  switch (block.type) {
    case 'h':
      return context.draft.titles.has(block)
        ? titleBlock({ ...context, draft: headOf(context.draft, block) })
        : [paragraph(spansOf(block.c), { style: `Heading${block.level}` }, context)];
    case 'p':
      if (textOf(block.c).trim() === PAGE_BREAK_MARK) return [PAGE_BREAK];
      return [paragraph(taskSpans(block.c), context.around, context)];
    case 'quote':
      return renderQuote(block.blocks, context);
    case 'hr': {
      const { body, theme } = context.draft;
      const line = isCutUp(body)
        ? borders('bottom', 'dashed', 8, 1, theme.muted)
        : borders('bottom', 'single', 6, 1, theme.rule);
      return [`<w:p><w:pPr>${line}<w:spacing w:before="160" w:after="160"/></w:pPr></w:p>`];
    }
    case 'code':
      return renderCode(block, context);
    case 'list':
      return renderList(block, context);
    case 'table':
      return [renderTable(block, context)];
  }
}

/** In letters, with room for them in the largest type. */
const LAST_LINE = { wanted: 14, most: 16 };
/** In the place of a blank. */
const HELD = '\u2060';
/** A title of so many letters never breaks. */
const ONE_LINE = 24;

/** Word fills each line of a title, and would leave a single short word on the last one. */
function withLastWordsTogether(spans: InlineSpan[]): InlineSpan[] {
  const last = spans.at(-1);
  const length = spans.reduce((sum, span) => sum + span.text.length, 0);
  if (!last || last.formula || length <= ONE_LINE) return spans;
  // A number in groups is a single word here.
  let text = last.text.replace(GROUPED_NUMBER, (number) => number.replaceAll(' ', HELD));
  const wanted = Math.min(LAST_LINE.wanted, Math.floor(text.length / 2));
  for (let at = text.lastIndexOf(' '); at > 0 && text.length - at - 1 < wanted; at = text.lastIndexOf(' ')) {
    if (text.length - text.lastIndexOf(' ', at - 1) - 1 > LAST_LINE.most) break;
    text = `${text.slice(0, at)}\u00A0${text.slice(at + 1)}`;
  }
  return [...spans.slice(0, -1), { ...last, text: text.replaceAll(HELD, ' ') }];
}

function titleBlock(context: WordContext): string[] {
  const { title, subtitle, kind, date, layout, theme } = context.draft;
  const line = (style: string, spans: InlineSpan[], more?: ParagraphLook) =>
    spans.length > 0 ? [paragraph(spans, { style, ...more }, context)] : [];
  const when: InlineSpan[] = date ? [{ text: date }] : [];
  if (kind === 'letter')
    return [
      ...line('Normal', when, { atEnd: true }),
      ...line('Heading3', withLastWordsTogether(spansOf(title)), {
        type: headingType(kind, theme.base).title,
        spacing: { before: 280, after: 160 },
      }),
    ];
  const isAlone = subtitle.length === 0 && !date;
  const isCentred = kind === 'notice';
  const alone = isAlone ? { spacing: { before: 0, after: 240, line: 240 } } : {};
  return [
    ...line('Title', withLastWordsTogether(spansOf(title)), {
      ...alone,
      isCentred,
      leftToRight: !runsRtl(firstLineOf(title), context.rtl),
    }),
    ...line('Subtitle', withLastWordsTogether(spansOf(subtitle)), {
      isCentred,
      ...(!isSetBack(context.draft) && { colour: theme.ink }),
      ...(!date && { spacing: { before: 0, after: 240 } }),
    }),
    ...line('DocMeta', when, { isCentred }),
    ...(layout.cover && title.length > 0 ? [PAGE_BREAK] : []),
  ];
}

function contents(context: WordContext): string[] {
  const { sections, contentsTitle } = context.draft;
  let number = 0;
  const entries = sections
    .filter(({ level }) => level <= 3)
    .map(({ level, text }) =>
      level === 3
        ? paragraph([{ text }], { style: 'DocContentsSub' }, context)
        : paragraph([{ text: `${++number}   ${text}` }], { style: 'DocContents' }, context),
    );
  // At this level it stays out of the document's outline.
  const look = { style: 'Heading1', outlineLevel: 9 };
  return [paragraph([{ text: contentsTitle }], look, context), ...entries, PAGE_BREAK];
}

export function markdownToDocx(markdown: string, options: DocOptions = {}): Buffer {
  return docxOf(fittingDraft(markdown, options), options.author);
}

export function docxOf(draft: Draft, author?: string): Buffer {
  const { rtl, layout, name, titleAfter } = draft;
  const context: WordContext = {
    draft,
    links: [],
    counts: [],
    media: [],
    level: 0,
    rtl,
    indent: 0,
    around: {},
  };
  const drafts = draftsOfBlocks(draft);
  const isCallout = (block?: MarkdownBlock) => block?.type === 'quote' && calloutIn(block.blocks, draft);
  const render = (block: MarkdownBlock, at: number, blocks: readonly MarkdownBlock[]) => [
    // Word would draw two of them as one.
    ...(isCallout(block) && isCallout(blocks[at - 1]) ? [BETWEEN_BLOCKS] : []),
    ...renderBlock(
      block,
      keptWith(block.type === 'p' ? blocks[at + 1] : undefined, {
        ...context,
        draft: drafts.get(block) ?? draft,
      }),
    ),
  ];
  // In the middle of a notice, as its title.
  const aboveTitle = { ...context, around: { isCentred: draft.kind === 'notice' } };
  const body = [
    ...draft.body
      .slice(0, titleAfter)
      .flatMap((block) => renderBlock(block, { ...aboveTitle, draft: drafts.get(block) ?? draft })),
    ...titleBlock({ ...context, draft: { ...draft, ...draft.pages[0] } }),
    ...(layout.contents ? contents(context) : []),
    ...draft.body.slice(titleAfter).flatMap(render),
  ];
  const text = body.join('') || '<w:p><w:r/></w:p>';
  const parts: [name: string, xml: string][] = [
    ['[Content_Types].xml', CONTENT_TYPES],
    ['_rels/.rels', PACKAGE_RELS],
    ['docProps/core.xml', coreProperties(name, author)],
    ['docProps/app.xml', APP_PROPERTIES],
    ['word/styles.xml', stylesFor(draft)],
    ['word/numbering.xml', numberingXml(context.counts, listIndent(draft.theme.base))],
    ['word/settings.xml', SETTINGS],
    ['word/footer1.xml', footerXml(name, draft, likelyPages(draft)[1])],
    ['word/_rels/document.xml.rels', documentRels(context.links, context.media)],
    [
      'word/document.xml',
      `${DECLARATION}<w:document ${NAMESPACES}><w:body>${text}${pageXml(draft)}</w:body></w:document>`,
    ],
  ];
  return writeArchive([
    ...parts.map(([part, xml]) => ({ name: part, data: Buffer.from(xml) })),
    ...context.media.map(({ file, bytes }) => ({ name: `word/${file}`, data: Buffer.from(bytes) })),
  ]);
}
