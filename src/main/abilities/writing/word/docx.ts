// Writes a document as a Word file, without any office program. Every text lies in plain runs, in its order.
import { writeArchive } from '../../../core/archive/zip.ts';
import { calloutColors, readCallout } from '../../../../shared/documents/callouts.ts';
import { chartRows, readChart } from '../../../../shared/documents/chart.ts';
import { CONTENTS_TITLE, prepareDraft, readTask, type DocOptions, type Draft } from '../design/draft.ts';
import type { ListBlock, MdBlock } from '../markdown/blocks.ts';
import { parseInline, plainText, type InlineSpan } from '../markdown/inline.ts';
import {
  APP_PROPERTIES,
  borders,
  BULLET_LIST,
  CONTENT_TYPES,
  coreProperties,
  DECLARATION,
  documentRels,
  FOOTER_ID,
  footerXml,
  NAMESPACES,
  numberingXml,
  NUMBERED_LIST,
  PACKAGE_RELS,
  stylesFor,
  type DocLink,
  type OwnCount,
} from './package-parts.ts';
import { paragraph, type ParagraphLook } from './paragraph.ts';
import { renderTable } from './table.ts';

/** What is collected while the text is written. */
export interface WordContext {
  draft: Draft;
  links: DocLink[];
  counts: OwnCount[];
  /** The instance that the last numbered list counts in. */
  counting: number;
}

const PAGE_BREAK = '<w:p><w:r><w:br w:type="page"/></w:r></w:p>';
const PAGE = [
  `<w:footerReference w:type="default" r:id="${FOOTER_ID}"/>`,
  '<w:pgSz w:w="11906" w:h="16838"/>',
  '<w:pgMar w:top="1296" w:right="1368" w:bottom="1440" w:left="1368" w:header="708" w:footer="500" w:gutter="0"/>',
].join('');

function taskSpans(text: string): InlineSpan[] {
  const task = readTask(text);
  return task ? [{ text: `${task.box}  ` }, ...parseInline(task.text)] : parseInline(text);
}

/** A list from 1 that is the first counts as every document's lists do. Any later one counts by itself. */
function countFor({ start, continues, items }: ListBlock, context: WordContext): number {
  if (continues && context.counting) return context.counting;
  const level = items[0]?.depth ?? 0;
  const isPlain = start === 1 && context.counting === 0;
  context.counting = isPlain ? NUMBERED_LIST : NUMBERED_LIST + context.counts.length + 1;
  if (!isPlain) context.counts.push({ instance: context.counting, level, start });
  return context.counting;
}

function renderList(list: ListBlock, context: WordContext): string[] {
  const instance = list.ordered ? countFor(list, context) : BULLET_LIST;
  const style = list.ordered ? 'ListNumber' : 'ListBullet';
  return list.items.map(({ text, depth }) => {
    const numbering = readTask(text) ? undefined : { level: depth, instance };
    return paragraph(taskSpans(text), { style, numbering }, context);
  });
}

function renderQuote(text: string, context: WordContext): string[] {
  const callout = readCallout(text, context.draft.rtl);
  if (!callout) return [paragraph(parseInline(text), { style: 'Quote' }, context)];
  const { color, soft } = calloutColors(callout.kind);
  const look: ParagraphLook = { style: 'Callout', barColour: color, fill: soft };
  const label: InlineSpan = { text: callout.label, bold: true };
  return [
    paragraph([label], { ...look, colour: color, spacing: { before: 200, after: 0 } }, context),
    paragraph(parseInline(callout.text), { ...look, spacing: { before: 0, after: 200 } }, context),
  ];
}

function renderCode({ language, text }: Extract<MdBlock, { kind: 'code' }>, context: WordContext): string[] {
  const chart = language.toLowerCase() === 'chart' ? readChart(text) : null;
  if (chart) {
    const caption: InlineSpan = { text: chart.title, bold: true };
    const title = chart.title ? [paragraph([caption], { style: 'ChartCaption' }, context)] : [];
    return [...title, renderTable(['', '', ''], chartRows(chart), context, true)];
  }
  const lines = text.split('\n');
  return lines.map((line, index) => {
    const before = index === 0 ? 120 : 0;
    const after = index === lines.length - 1 ? 120 : 0;
    const look = { style: 'QuilletBlock', leftToRight: true, spacing: { before, after, line: 240 } };
    return paragraph([{ text: line || ' ', code: true }], look, context);
  });
}

function renderBlock(block: MdBlock, context: WordContext): string[] {
  switch (block.kind) {
    case 'heading':
      return [paragraph(parseInline(block.text), { style: `Heading${block.level}` }, context)];
    case 'paragraph':
      return [paragraph(taskSpans(block.text), {}, context)];
    case 'quote':
      return renderQuote(block.text, context);
    case 'rule': {
      const line = borders('bottom', 'single', 6, 1, context.draft.theme.rule);
      return [`<w:p><w:pPr>${line}<w:spacing w:before="160" w:after="160"/></w:pPr></w:p>`];
    }
    case 'code':
      return renderCode(block, context);
    case 'list':
      return renderList(block, context);
    case 'table':
      return [renderTable(block.header, block.rows, context)];
  }
}

function titleBlock(context: WordContext): string[] {
  const { title, subtitle, kind, label, date, layout } = context.draft;
  const line = (style: string, spans: InlineSpan[], more?: ParagraphLook) =>
    paragraph(spans, { style, ...more }, context);
  const isPersonal = kind === 'letter' || kind === 'cv';
  return [
    ...(kind === 'letter' ? [line('DocMeta', [{ text: date }], { atEnd: true })] : []),
    ...(isPersonal || !label ? [] : [line('DocKind', [{ text: label }])]),
    line('Title', parseInline(title)),
    ...(subtitle ? [line('Subtitle', parseInline(subtitle))] : []),
    ...(isPersonal ? [] : [line('DocMeta', [{ text: date }])]),
    ...(layout.cover ? [PAGE_BREAK] : []),
  ];
}

function contents(context: WordContext): string[] {
  const { sections, rtl } = context.draft;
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
  return [paragraph([{ text: CONTENTS_TITLE(rtl) }], look, context), ...entries, PAGE_BREAK];
}

export function markdownToDocx(markdown: string, options: DocOptions = {}): Buffer {
  const draft = prepareDraft(markdown, options);
  const { theme, rtl, layout } = draft;
  const context: WordContext = { draft, links: [], counts: [], counting: 0 };
  const body = [
    ...(draft.hasOwnTitle || options.titlePage ? titleBlock(context) : []),
    ...(layout.contents ? contents(context) : []),
    ...draft.body.flatMap((block) => renderBlock(block, context)),
  ];
  const text = body.join('') || '<w:p><w:r/></w:p>';
  const page = `<w:sectPr>${PAGE}${rtl ? '<w:bidi/>' : ''}</w:sectPr>`;
  const title = plainText(draft.title);
  const parts: [name: string, xml: string][] = [
    ['[Content_Types].xml', CONTENT_TYPES],
    ['_rels/.rels', PACKAGE_RELS],
    ['docProps/core.xml', coreProperties(title, options.author)],
    ['docProps/app.xml', APP_PROPERTIES],
    ['word/styles.xml', stylesFor(theme, rtl)],
    ['word/numbering.xml', numberingXml(context.counts)],
    ['word/footer1.xml', footerXml(title, theme, rtl)],
    ['word/_rels/document.xml.rels', documentRels(context.links)],
    [
      'word/document.xml',
      `${DECLARATION}<w:document ${NAMESPACES}><w:body>${text}${page}</w:body></w:document>`,
    ],
  ];
  return writeArchive(parts.map(([name, xml]) => ({ name, data: Buffer.from(xml) })));
}
