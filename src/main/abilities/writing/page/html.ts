// Writes a document as one page that needs nothing else: no scripts, no pictures from elsewhere, its styles inside.
import { readCallout, calloutColors } from '../../../../shared/documents/callouts.ts';
import { readChart } from '../../../../shared/documents/chart.ts';
import { hasRtlLetter } from '../../../../shared/language/direction.ts';
import { aroundNumbers } from '../../../../shared/language/number-order.ts';
import { highlightCss } from '../../../../shared/markdown/highlight.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { anyPhrase, WORD_END } from '../../../../shared/text/word-sets.ts';
import { CONTENTS_TITLE, prepareDraft, readTask, type DocOptions, type Draft } from '../design/draft.ts';
import { anchorId, numericColumns, type Section } from '../design/layout.ts';
import type { ListBlock, MdBlock } from '../markdown/blocks.ts';
import { parseInline, plainText, type InlineSpan } from '../markdown/inline.ts';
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

function spanHtml({ text, code, bold, italic, href, highlight }: InlineSpan): string {
  const pieces = code ? [text] : aroundNumbers(text);
  let html = pieces
    .map((piece, index) => (index % 2 === 0 ? escapeXml(piece) : element('bdi', piece, 'dir="ltr"')))
    .join('')
    .replaceAll('\n', '<br>');
  if (code) html = element('code', html, 'dir="ltr"');
  else {
    if (bold) html = element('strong', html);
    if (italic) html = element('em', html);
    if (href) html = element('a', html, `href="${escapeXml(href)}"`);
  }
  return highlight
    ? element('mark', html, `style="background: ${highlightCss(highlight)}; color: inherit"`)
    : html;
}

function inline(text: string): string {
  const task = readTask(text);
  const spans = parseInline(task?.text ?? text).map(spanHtml);
  return (task ? `${element('span', task.box, 'class="box"')} ` : '') + spans.join('');
}

function renderList({ ordered, start, items }: ListBlock): string {
  const name = ordered ? 'ol' : 'ul';
  const attributes = [
    items.every(({ text }) => readTask(text)) && 'class="tasks"',
    start !== 1 && `start="${start}"`,
  ].filter(Boolean);
  let depth = 0;
  const lines = items.map((item) => {
    const change = item.depth - depth;
    depth = item.depth;
    const nesting = change > 0 ? `<${name}>`.repeat(change) : `</${name}>`.repeat(-change);
    return `${nesting}<li>${inline(item.text)}</li>`;
  });
  return element(name, lines.join('\n') + `</${name}>`.repeat(depth), attributes.join(' '));
}

function renderTable({ header, rows }: Extract<MdBlock, { kind: 'table' }>): string {
  const numeric = numericColumns(rows, header.length);
  const rowOf = (name: 'th' | 'td', cells: readonly string[]) =>
    element(
      'tr',
      header
        .map((_, column) => element(name, inline(cells[column] ?? ''), numeric[column] ? 'class="num"' : ''))
        .join(''),
    );
  const body = rows.map((cells) => rowOf('td', cells)).join('\n');
  return element('table', element('thead', rowOf('th', header)) + element('tbody', body));
}

function renderQuote(text: string, rtl: boolean): string {
  const callout = readCallout(text, rtl);
  if (!callout) return element('blockquote', inline(text));
  const { color, soft } = calloutColors(callout.kind);
  const label = element('div', escapeXml(callout.label), `class="label" style="color: #${color}"`);
  const look = `class="callout ${callout.kind}" style="border-color: #${color}; background: #${soft}"`;
  return element('aside', label + element('p', inline(callout.text)), look);
}

function renderBlock(written: MdBlock, { draft, anchors }: PageContext): string {
  switch (written.kind) {
    case 'heading': {
      const text = plainText(written.text);
      const id = anchorId(text, anchors.length);
      anchors.push({ id, level: written.level, text });
      return element(`h${written.level}`, inline(written.text), `id="${id}"`);
    }
    case 'paragraph':
      return element('p', inline(written.text), draft.rtl && !hasRtlLetter(written.text) ? 'dir="ltr"' : '');
    case 'quote':
      return renderQuote(written.text, draft.rtl);
    case 'rule':
      return '<hr>';
    case 'code': {
      const chart = written.language.toLowerCase() === 'chart' ? readChart(written.text) : null;
      if (chart) return chartSvg(chart, draft.theme, draft.rtl);
      return element('pre', element('code', escapeXml(written.text)), 'dir="ltr"');
    }
    case 'list':
      return renderList(written);
    case 'table':
      return renderTable(written);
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
    if (written.kind === 'heading' && written.level <= 2) {
      endSummary();
      isInSummary = SUMMARY.test(plainText(written.text));
      if (isInSummary) pieces.push('<section class="summary">');
    }
    pieces.push(renderBlock(written, context));
  }
  endSummary();
  return pieces.join('\n');
}

function renderHead({ title, subtitle, kind, label: kindName, layout, date }: Draft): string {
  const heading = element('h1', inline(title));
  const label = kindName && block('kind', escapeXml(kindName));
  const when = block('meta', escapeXml(date));
  if (layout.cover)
    return block('cover', label + heading + (subtitle && block('subtitle', inline(subtitle))) + when);
  const about = subtitle && element('p', inline(subtitle), 'class="subtitle"');
  const above = { letter: when, cv: '', report: label, plan: label, notes: label }[kind];
  const below = kind === 'letter' || kind === 'cv' ? '' : when + block('bar', '');
  return element('header', above + heading + about + below, 'class="titleblock"');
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
  const draft = prepareDraft(markdown, options);
  const { rtl, kind, theme, title, layout } = draft;
  const anchors: Anchor[] = [];
  const body = renderBody({ draft, anchors });
  const styles = stylesheet(theme, rtl, options.landscape === true);
  return [
    '<!DOCTYPE html>',
    `<html lang="${rtl ? 'ar' : 'en'}" dir="${rtl ? 'rtl' : 'ltr'}">`,
    `<head><meta charset="utf-8"><title>${escapeXml(plainText(title))}</title><style>${styles}</style></head>`,
    `<body class="${kind} theme-${theme.id}">`,
    renderHead(draft),
    ...(layout.contents ? [renderContents(anchors, rtl)] : []),
    element('main', body),
    '</body></html>',
  ].join('\n');
}
