// Writes a document as one page that needs nothing else: no scripts, nothing from elsewhere, its styles and pictures
// inside.
import { calloutColors, readCallout } from '../../../../shared/documents/callouts.ts';
import { readChart } from '../../../../shared/documents/chart.ts';
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import { aroundNumbers } from '../../../../shared/language/number-order.ts';
import { highlightCss } from '../../../../shared/markdown/highlight.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { anyPhrase, WORD_END } from '../../../../shared/text/word-sets.ts';
import { CONTENTS_TITLE, prepareDraft, tableTexts, type DocOptions, type Draft } from '../design/draft.ts';
import { anchorId, type Section } from '../design/layout.ts';
import { layOutTable, numericColumns, PAGE_WIDTH } from '../design/table-layout.ts';
import { tableType } from '../design/themes.ts';
import type { Picture } from '../text/pictures.ts';
import { readTask, spansOf, textOf, type InlineSpan } from '../text/spans.ts';
import { chartSvg } from './chart-svg.ts';
import { stylesheet } from './stylesheet.ts';

type Anchor = Section & { id: string };

interface PageContext {
  draft: Draft;
  anchors: Anchor[];
}

const SUMMARY_PHRASES = [
  'executive summary',
  'summary',
  'at a glance',
  'key points',
  'key findings',
  'key takeaways',
  'tl;dr',
  'tldr',
  'bottom line',
  'الملخص',
  'ملخص تنفيذي',
  'الخلاصة',
  'أهم النقاط',
];
const SUMMARY = new RegExp(`^${anyPhrase(SUMMARY_PHRASES)}${WORD_END}`, 'iu');

const element = (name: string, content: string, attributes = '') =>
  `<${name}${attributes && ` ${attributes}`}>${content}</${name}>`;
const block = (className: string, content: string) => element('div', content, `class="${className}"`);

function pictureHtml({ bytes, type, width }: Picture, words: string): string {
  const data = Buffer.from(bytes).toString('base64');
  return `<img src="data:image/${type};base64,${data}" alt="${escapeXml(words)}" width="${width}">`;
}

function spanHtml(span: InlineSpan, { pictures }: Draft): string {
  const { text, code, bold, italic, struck, href, highlight } = span;
  const picture = span.picture === undefined ? undefined : pictures[span.picture];
  if (picture) return pictureHtml(picture, text);
  const pieces = code ? [text] : aroundNumbers(text);
  let html = pieces
    .map((piece, index) => (index % 2 === 0 ? escapeXml(piece) : element('bdi', piece, 'dir="ltr"')))
    .join('')
    .replaceAll('\n', '<br>');
  if (code) html = element('code', html, 'dir="ltr"');
  if (bold) html = element('strong', html);
  if (italic) html = element('em', html);
  if (struck) html = element('del', html);
  if (href) html = element('a', html, `href="${escapeXml(href)}"`);
  return highlight
    ? element('mark', html, `style="background: ${highlightCss(highlight)}; color: inherit"`)
    : html;
}

function inline(runs: readonly InlineRun[], draft: Draft): string {
  const task = readTask(runs);
  const spans = spansOf(task?.runs ?? runs).map((span) => spanHtml(span, draft));
  return (task ? `${element('span', task.box, 'class="box"')} ` : '') + spans.join('');
}

const isTask = ([first]: readonly MarkdownBlock[]) => first?.type === 'p' && readTask(first.c) !== null;

function renderList(
  { ordered, start, items }: Extract<MarkdownBlock, { type: 'list' }>,
  context: PageContext,
): string {
  const attributes = [items.every(isTask) && 'class="tasks"', start !== 1 && `start="${start}"`].filter(
    Boolean,
  );
  // Only what has more than one paragraph needs room between them.
  const lines = items.map(([first, ...rest]) => {
    const opening =
      first?.type === 'p' ? inline(first.c, context.draft) : first && renderBlock(first, context);
    return element('li', [opening ?? '', ...rest.map((each) => renderBlock(each, context))].join('\n'));
  });
  return element(ordered ? 'ol' : 'ul', lines.join('\n'), attributes.join(' '));
}

function renderTable(table: Extract<MarkdownBlock, { type: 'table' }>, { draft }: PageContext): string {
  const texts = tableTexts(table);
  const { type, padding, shares } = layOutTable(
    texts,
    draft.landscape ? PAGE_WIDTH.landscape : PAGE_WIDTH.upright,
    tableType(draft.theme),
  );
  const numeric = numericColumns(texts.slice(1), shares.length);
  const sideOf = (column: number) =>
    numeric[column] ? 'class="num"' : table.right?.[column] ? 'class="end"' : '';
  const rowOf = (name: 'th' | 'td', cells: readonly InlineRun[][]) =>
    element(
      'tr',
      shares.map((_, column) => element(name, inline(cells[column] ?? [], draft), sideOf(column))).join(''),
    );
  const head = table.head.every((cell) => !textOf(cell).trim())
    ? ''
    : element('thead', rowOf('th', table.head));
  const body = element('tbody', table.rows.map((cells) => rowOf('td', cells)).join('\n'));
  const columns = shares.map((share) => `<col style="width: ${(share * 100).toFixed(1)}%">`).join('');
  const isTight = type < tableType(draft.theme);
  const look = isTight ? `style="font-size: ${type}pt; --cell: ${padding}pt"` : '';
  return element('table', element('colgroup', columns) + head + body, look);
}

function renderQuote(quoted: readonly MarkdownBlock[], context: PageContext): string {
  const callout = readCallout(quoted, context.draft.rtl);
  const inside = (blocks: readonly MarkdownBlock[]) =>
    blocks.map((each) => renderBlock(each, context)).join('\n');
  if (!callout) return element('blockquote', inside(quoted));
  const { color, soft } = calloutColors(callout.kind);
  const label = element('div', escapeXml(callout.label), `class="label" style="color: #${color}"`);
  const look = `class="callout ${callout.kind}" style="border-color: #${color}; background: #${soft}"`;
  return element('aside', label + inside(callout.blocks), look);
}

function renderBlock(written: MarkdownBlock, context: PageContext): string {
  const { draft, anchors } = context;
  switch (written.type) {
    case 'h': {
      const text = textOf(written.c);
      const id = anchorId(text, anchors.length);
      anchors.push({ id, level: written.level, text });
      return element(`h${written.level}`, inline(written.c, draft), `id="${id}"`);
    }
    case 'p':
      return element(
        'p',
        inline(written.c, draft),
        draft.rtl && !hasRtlLetter(textOf(written.c)) ? 'dir="ltr"' : '',
      );
    case 'quote':
      return renderQuote(written.blocks, context);
    case 'hr':
      return '<hr>';
    case 'code': {
      const chart = written.lang.toLowerCase() === 'chart' ? readChart(written.text) : null;
      if (chart) return chartSvg(chart, draft.theme, draft.rtl);
      return element('pre', element('code', escapeXml(written.text)), 'dir="ltr"');
    }
    case 'list':
      return renderList(written, context);
    case 'table':
      return renderTable(written, context);
  }
}

/** A summary is set off, with everything up to the next chapter. */
function renderBody(context: PageContext): string {
  const pieces: string[] = [];
  let isInSummary = false;
  const endSummary = () => {
    if (isInSummary) pieces.push('</section>');
    isInSummary = false;
  };
  for (const written of context.draft.body) {
    if (written.type === 'h' && written.level <= 2) {
      endSummary();
      isInSummary = SUMMARY.test(textOf(written.c));
      if (isInSummary) pieces.push('<section class="summary">');
    }
    pieces.push(renderBlock(written, context));
  }
  endSummary();
  return pieces.join('\n');
}

function renderHead(draft: Draft): string {
  const { title, subtitle, kind, layout, date } = draft;
  const heading = title.length > 0 ? element('h1', inline(title, draft)) : '';
  const when = date && block('meta', escapeXml(date));
  if (!heading && !when) return '';
  if (layout.cover && heading)
    return block(
      'cover',
      heading + (subtitle.length > 0 ? block('subtitle', inline(subtitle, draft)) : '') + when,
    );
  const about = subtitle.length > 0 ? element('p', inline(subtitle, draft), 'class="subtitle"') : '';
  const isPersonal = kind === 'letter' || kind === 'cv';
  const content =
    kind === 'letter' ? when + heading : heading + about + when + (isPersonal ? '' : block('bar', ''));
  return element('header', content, 'class="titleblock"');
}

function renderContents(anchors: readonly Anchor[], rtl: boolean): string {
  let number = 0;
  const entries = anchors
    .filter(({ level }) => level <= 3)
    .map(({ id, level, text }) => {
      const link = element('a', escapeXml(text), `href="#${id}"`);
      return level === 3
        ? element('li', link, 'class="sub"')
        : element('li', element('span', String(++number), 'class="n"') + link);
    });
  const list = element('ol', entries.join('\n'));
  return element('nav', element('h2', CONTENTS_TITLE(rtl)) + list, 'class="contents"');
}

export function markdownToHtml(markdown: string, options: DocOptions = {}): string {
  return pageOf(prepareDraft(markdown, options));
}

export function pageOf(draft: Draft): string {
  const { rtl, kind, theme, name, layout, landscape } = draft;
  const anchors: Anchor[] = [];
  const body = renderBody({ draft, anchors });
  return [
    '<!DOCTYPE html>',
    `<html lang="${rtl ? 'ar' : 'en'}" dir="${rtl ? 'rtl' : 'ltr'}">`,
    `<head><meta charset="utf-8"><title>${escapeXml(name)}</title><style>${stylesheet(theme, rtl, landscape)}</style></head>`,
    `<body class="${kind} theme-${theme.id}">`,
    renderHead(draft),
    ...(layout.contents ? [renderContents(anchors, rtl)] : []),
    element('main', body),
    '</body></html>',
  ].join('\n');
}
