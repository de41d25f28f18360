// Writes a document as one page that needs nothing else: no scripts, nothing from elsewhere, its styles and pictures
// inside.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { calloutColors } from '../../../../shared/documents/callouts.ts';
import { aroundOtherWay, runsRtl } from '../../../../shared/language/mixed-text.ts';
import { highlightCss } from '../../../../shared/markdown/highlight.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { anyPhrase, WORD_END } from '../../../../shared/text/word-sets.ts';
import {
  BLANK_LINE,
  isCutUp,
  isToSignIn,
  linesOf,
  LINES_TO_DRAW,
  lineWidth,
  photoIn,
  rowsOf,
  shareOfLines,
  stripsIn,
  tableTexts,
  writingRoom,
} from '../design/by-hand.ts';
import { calloutIn } from '../design/callout.ts';
import { columnsAtEnd } from '../design/directions.ts';
import {
  draftsOfBlocks,
  headOf,
  isCounted,
  isSetBack,
  prepareDraft,
  type DocOptions,
  type Draft,
} from '../design/draft.ts';
import { anchorId, type Section } from '../design/layout.ts';
import { textRoom } from '../design/paper.ts';
import { stripType } from '../design/strips.ts';
import { hasLoneBoxes, isBox, layOutTable, numbersAtRight, USUAL_PADDING } from '../design/table-layout.ts';
import { tableType } from '../design/themes.ts';
import { PAGE_BREAK } from '../text/dialect.ts';
import { isFigure, pictureSize } from '../text/pictures.ts';
import {
  allTextIn,
  firstLineOf,
  GROUPED_NUMBER,
  linesOf as spanLines,
  readTask,
  spansOf,
  textOf,
  type InlineSpan,
} from '../text/spans.ts';
import { chartIn, chartSvg } from './chart-svg.ts';
import { formulaHtml } from './formula-html.ts';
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

/** A page would draw a row of blanks as one. */
const withBlanks = (text: string) => escapeXml(text).replace(/ (?= )/g, '\u00A0');

const NEW_PAGE = '<div class="new-page"></div>';

const element = (name: string, content: string, attributes = '') =>
  `<${name}${attributes && ` ${attributes}`}>${content}</${name}>`;
const block = (className: string, content: string) => element('div', content, `class="${className}"`);

function pictureHtml(span: InlineSpan, draft: Draft): string | null {
  const picture = draft.pictures[span.picture ?? ''];
  if (!picture) return null;
  const data = Buffer.from(picture.bytes).toString('base64');
  const { width } = pictureSize(picture, span, draft);
  return `<img src="data:image/${picture.type};base64,${data}" alt="${escapeXml(span.text)}" style="width: ${width}pt">`;
}

/** `rtl` is the direction of the text around, and `share` the part of their width that lines to write on have. */
function spanHtml(span: InlineSpan, draft: Draft, rtl: boolean, share: number): string {
  const { text, code, bold, italic, struck, underlined, script, href, highlight, formula } = span;
  const picture = pictureHtml(span, draft);
  if (picture) return picture;
  const pieces = code ? [text] : aroundOtherWay(text, rtl);
  let html = formula
    ? formulaHtml(formula)
    : pieces
        .map((piece, at) => (at % 2 === 0 ? withBlanks(piece) : isolated(withBlanks(piece), !rtl)))
        .join('')
        .replace(GROUPED_NUMBER, '<span class="number">$&</span>')
        .replace(LINES_TO_DRAW, (line) => {
          const width = roundTo(lineWidth(line) * share, 1);
          return `<span class="line" style="width: ${width}em"></span>`;
        })
        .replace(/[☐□☑]/g, '<span class="box">$&</span>')
        .replaceAll('\n', '<br>');
  if (code) html = element('code', html, 'dir="ltr"');
  if (script) html = element(script === 'raised' ? 'sup' : 'sub', html);
  if (underlined) html = element('u', html);
  if (bold) html = element('strong', html);
  // Arabic has no italics.
  if (italic && !rtl) html = element('em', html);
  if (struck) html = element('del', html);
  if (href) html = element('a', html, `href="${escapeXml(href)}"`);
  return highlight
    ? element('mark', html, `style="background: ${highlightCss(highlight)}; color: inherit"`)
    : html;
}

const directionOf = (rtl: boolean) => `dir="${rtl ? 'rtl' : 'ltr'}"`;
const isolated = (html: string, rtl: boolean) => element('bdi', html, directionOf(rtl));

/** `room` is the width of its line in points, where that is known: no line to write on then takes what comes behind it into the next. */
function inline(runs: readonly InlineRun[], draft: Draft, rtl: boolean, room = Infinity): string {
  const task = readTask(runs);
  const lines = spanLines(spansOf(task?.runs ?? runs), rtl).map((line) => {
    const text = line.spans.map((span) => span.text).join('');
    const share = shareOfLines(text, draft.theme.base, room) || 1;
    const html = line.spans.map((span) => spanHtml(span, draft, line.rtl, share)).join('');
    return line.rtl === rtl ? html : isolated(html, line.rtl);
  });
  return (task ? `${element('span', task.box, 'class="box"')} ` : '') + lines.join('<br>');
}

/** A paragraph runs as its own words do. The attribute is left out where that is the direction of what is around. */
function ownDirection(text: string, draft: Draft): { rtl: boolean; attribute: string } {
  const rtl = runsRtl(text, draft.rtl);
  return { rtl, attribute: rtl === draft.rtl ? '' : directionOf(rtl) };
}

/** An item or a cell stands where all of its list or table does. Only its words run as they do. */
function inlineWithin(runs: readonly InlineRun[], draft: Draft, around: boolean, room?: number): string {
  const rtl = runsRtl(textOf(runs), around);
  const html = inline(runs, draft, rtl, room);
  return rtl === around ? html : isolated(html, rtl);
}

const isTask = ([first]: readonly MarkdownBlock[]) => first?.type === 'p' && readTask(first.c) !== null;

function renderList(list: Extract<MarkdownBlock, { type: 'list' }>, context: PageContext): string {
  const { ordered, start, items } = list;
  const { draft } = context;
  const rtl = draft.directions.get(list) ?? runsRtl(allTextIn([list]), draft.rtl);
  // Beside the text, a printed page would cut off what has no room.
  const moreDigits = ordered ? String(start + items.length - 1).length - 1 : 0;
  const style = [
    ordered && rtl && draft.hasArabicDigits && 'list-style-type: arabic-indic',
    moreDigits > 0 && `padding-inline-start: ${roundTo(1.35 + 0.7 * moreDigits, 2)}em`,
  ].filter(Boolean);
  const attributes = [
    items.every(isTask) && 'class="tasks"',
    start !== 1 && `start="${start}"`,
    style.length > 0 && `style="${style.join('; ')}"`,
    rtl !== draft.rtl && directionOf(rtl),
  ].filter(Boolean);
  // Only what has more than one paragraph needs room between them.
  const lines = items.map(([first, ...rest]) => {
    const opening =
      first?.type === 'p' ? inlineWithin(first.c, draft, rtl) : first && renderBlock(first, context);
    const isToWriteOn = first?.type === 'p' && BLANK_LINE.test(textOf(first.c));
    const text = [opening ?? '', ...rest.map((each) => renderBlock(each, context))].join('\n');
    return element('li', text, isToWriteOn ? 'class="write"' : '');
  });
  return element(ordered ? 'ol' : 'ul', lines.join('\n'), attributes.join(' '));
}

function renderTable(table: Extract<MarkdownBlock, { type: 'table' }>, { draft }: PageContext): string {
  const strips = stripsIn(table);
  if (strips) {
    const strip = ([first]: typeof strips) => element('span', inlineWithin(first ?? [], draft, draft.rtl));
    const look = `class="strips" style="font-size: ${stripType(strips, draft)}pt"`;
    return element('div', strips.map((cell) => element('div', strip([cell]))).join(''), look);
  }
  const photo = photoIn(table, draft);
  if (photo) {
    const size = `style="width: ${photo.width}pt; height: ${photo.height}pt"`;
    return element('div', '', `class="photo${photo.isBeside ? ' beside' : ''}" ${size}`);
  }
  const texts = tableTexts(table);
  const { width } = textRoom(draft);
  const { type, padding, shares } = layOutTable(
    texts,
    width,
    tableType(draft.theme),
    draft.columns.get(table),
  );
  const rtl = draft.directions.get(table) ?? runsRtl(texts.flat().join('\n'), draft.rtl);
  const atEnd = columnsAtEnd(table, rtl);
  const numeric = numbersAtRight(texts);
  const sideOf = (column: number) => {
    if (table.middle?.[column]) return 'class="middle"';
    return numeric[column] ? 'class="num"' : atEnd[column] ? 'class="end"' : '';
  };
  const drawsBoxes = hasLoneBoxes(texts);
  const cellOf = (runs: readonly InlineRun[], share: number) =>
    drawsBoxes && isBox(textOf(runs))
      ? '<span class="tick"></span>'
      : inlineWithin(runs, draft, rtl, width * share - 2 * padding);
  const rowOf = (name: 'th' | 'td', cells: readonly InlineRun[][], className = '') =>
    element(
      'tr',
      shares
        .map((share, column) => element(name, cellOf(cells[column] ?? [], share), sideOf(column)))
        .join(''),
      className,
    );
  const { head: names, rows } = rowsOf(table);
  const sign = isToSignIn(rows) ? 'class="sign"' : '';
  const classOf = (cells: readonly InlineRun[][]) =>
    cells.some((cell) => BLANK_LINE.test(textOf(cell))) ? 'class="write"' : '';
  const head = names ? element('thead', rowOf('th', names)) : '';
  const body = element('tbody', rows.map((cells) => rowOf('td', cells, sign || classOf(cells))).join('\n'));
  const columns = shares.map((share) => `<col style="width: ${(share * 100).toFixed(1)}%">`).join('');
  const isUsual = type === tableType(draft.theme) && padding === USUAL_PADDING;
  const look = [
    linesOf(table) !== 'usual' && `class="${linesOf(table)}"`,
    !isUsual && `style="font-size: ${type}pt; --cell: ${roundTo(padding, 1)}pt"`,
    rtl !== draft.rtl && directionOf(rtl),
  ].filter(Boolean);
  return element('table', element('colgroup', columns) + head + body, look.join(' '));
}

function renderQuote(quoted: readonly MarkdownBlock[], context: PageContext): string {
  const callout = calloutIn(quoted, context.draft);
  const { rtl, attribute } = ownDirection(allTextIn(callout?.blocks ?? quoted), context.draft);
  const within = { ...context, draft: { ...context.draft, rtl } };
  const inside = (blocks: readonly MarkdownBlock[]) =>
    blocks.map((each) => renderBlock(each, within)).join('\n');
  if (!callout) return element('blockquote', inside(quoted), attribute);
  const { color, soft } = calloutColors(callout.kind);
  const label = element('div', escapeXml(callout.label), `class="label" style="color: #${color}"`);
  const look = `class="callout ${callout.kind}" style="border-color: #${color}; background: #${soft}"`;
  return element('aside', label + inside(callout.blocks), [look, attribute].join(' ').trim());
}

function renderBlock(written: MarkdownBlock, context: PageContext): string {
  const { draft, anchors } = context;
  switch (written.type) {
    case 'h': {
      if (draft.titles.has(written)) return renderHead(headOf(draft, written));
      const text = textOf(written.c);
      const id = anchorId(text, anchors.length);
      anchors.push({ id, level: written.level, text });
      const { rtl, attribute } = ownDirection(textOf(written.c), draft);
      return element(
        `h${written.level}`,
        inline(written.c, draft, rtl),
        [`id="${id}"`, attribute].join(' ').trim(),
      );
    }
    case 'p': {
      if (textOf(written.c).trim() === PAGE_BREAK) return NEW_PAGE;
      const { rtl, attribute } = ownDirection(textOf(written.c), draft);
      const room = writingRoom(textOf(written.c));
      const className = isFigure(spansOf(written.c), draft.pictures) ? 'figure' : room;
      const look = [className && `class="${className}"`, attribute].filter(Boolean);
      return element('p', inline(written.c, draft, rtl, textRoom(draft).width), look.join(' '));
    }
    case 'quote':
      return renderQuote(written.blocks, context);
    case 'hr':
      return isCutUp(draft.body) ? '<hr class="cut">' : '<hr>';
    case 'code': {
      const chart = chartIn(written, draft);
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
  const { body, titleAfter } = context.draft;
  const drafts = draftsOfBlocks(context.draft);
  for (const written of body.slice(titleAfter)) {
    if (written.type === 'h' && written.level <= 2) {
      endSummary();
      isInSummary = SUMMARY.test(textOf(written.c));
      if (isInSummary) pieces.push('<section class="summary">');
    }
    pieces.push(renderBlock(written, { ...context, draft: drafts.get(written) ?? context.draft }));
  }
  endSummary();
  return pieces.join('\n');
}

/** It stands on the side of its title. `above` is what stands before that. */
function renderHead(around: Draft, above = ''): string {
  const { title, subtitle, kind, layout, date } = around;
  const own = ownDirection(firstLineOf(title), around);
  const draft = { ...around, rtl: own.rtl };
  const look = (className: string) => [`class="${className}"`, own.attribute].join(' ').trim();
  const aboutLook = `class="subtitle"${isSetBack(draft) ? '' : ' style="color: inherit"'}`;
  const lineOf = (name: string, runs: readonly InlineRun[], className = '') => {
    const { rtl, attribute } = ownDirection(firstLineOf(runs), draft);
    return element(name, inline(runs, draft, rtl), [className, attribute].filter(Boolean).join(' '));
  };
  const heading = title.length > 0 ? lineOf('h1', title) : '';
  const when = date && lineOf('div', [{ t: 'text', v: date }], 'class="meta"');
  if (!heading && !when) return above;
  if (layout.cover && heading)
    return element(
      'div',
      above + heading + (subtitle.length > 0 ? lineOf('div', subtitle, aboutLook) : '') + when,
      look('cover'),
    );
  const about = subtitle.length > 0 ? lineOf('p', subtitle, aboutLook) : '';
  if (kind === 'letter') return above + element('header', when + heading, look('titleblock'));
  // It stands along the title, as in the middle of a notice.
  const content = above + heading + about + when + (kind === 'cv' ? '' : block('bar', ''));
  return element('header', content, look('titleblock'));
}

function renderContents(anchors: readonly Anchor[], title: string): string {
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
  return element('nav', element('h2', escapeXml(title)) + list, 'class="contents"');
}

export function markdownToHtml(markdown: string, options: DocOptions = {}): string {
  return pageOf(prepareDraft(markdown, options));
}

/** Whether each page is laid out as a whole: in its middle, within a frame, or with strips at its foot. */
const hasSheets = ({ isCentred, frame, body, pages }: Draft) =>
  isCentred ||
  frame ||
  pages.length > 0 ||
  body.some((written) => written.type === 'table' && stripsIn(written) !== null);

const sheetHtml = (content: string, { isCentred }: Pick<Draft, 'isCentred'>) =>
  element('section', content, `class="sheet${isCentred ? ' centred' : ''}"`);

export function pageOf(draft: Draft): string {
  const { rtl, locale, kind, theme, name, layout, titleAfter } = draft;
  const anchors: Anchor[] = [];
  const above = draft.body
    .slice(0, titleAfter)
    .map((written) => `${renderBlock(written, { draft, anchors })}\n`)
    .join('');
  const head = renderHead(draft, above);
  const text = renderBody({ draft, anchors });
  const isInText = titleAfter > 0 && !layout.cover;
  const contents = layout.contents ? [renderContents(anchors, draft.contentsTitle)] : [];
  const sheets = hasSheets(draft) ? [head, ...contents, text].join('\n').split(NEW_PAGE) : [];
  const body =
    sheets.length > 0
      ? sheets.map((sheet, at) => sheetHtml(sheet, draft.pages[at] ?? draft)).join('\n')
      : isInText
        ? `${head}\n${text}`
        : text;
  return [
    '<!DOCTYPE html>',
    `<html lang="${locale.slice(0, 2)}" ${directionOf(rtl)}>`,
    `<head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${escapeXml(name)}</title><style>${stylesheet(theme, rtl, { ...draft, hasFoot: isCounted(draft) })}</style></head>`,
    `<body class="${kind} theme-${theme.id}${draft.frame ? ' framed' : ''}">`,
    ...(sheets.length > 0 ? [] : [isInText ? '' : head, ...contents]),
    element('main', body),
    '</body></html>',
  ].join('\n');
}
