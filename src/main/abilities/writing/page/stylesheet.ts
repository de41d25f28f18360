// The look of a document's page, on paper and on screen. "Start" and "end" follow the text's direction.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { aboveLine, LEAST_ROW, ROWS_AT_A_GLANCE } from '../design/by-hand.ts';
import { paperShare, sheetSize, SIDE_MARGIN, textRoom, type Sheet } from '../design/paper.ts';
import { STRIP_HEIGHT } from '../design/strips.ts';
import { SANS, tableType, typeScale, type DocTheme } from '../design/themes.ts';

/** Of the usual size and room, and a row to write in, in points: 8 mm. */
const TIGHT = { type: 0.95, room: 0.6, row: 23 };

/** From line to line in large letters, whose strokes above and below are easily told apart. */
const LARGE_ARABIC = 1.65;

/** Of a box to tick, in points: 8 mm, where its row has the room. */
const LARGEST_TICK = 23;

/** Between a page's frame and its text, in millimetres. The frame stands in the margin, so that the text keeps its room. */
const IN_FRAME = { usual: 12, tight: 8, side: 12 };

/** What the foot of a page takes of its margin, in millimetres. The frame ends above it. */
const FOOT = 11;
const LEAST_IN_FRAME = 2;

interface PageLook extends Partial<Sheet> {
  frame?: boolean;
  hasFoot?: boolean;
  isTight?: boolean;
  /** Of a row to write in, in points. */
  writingRow?: number;
}

function look(
  theme: DocTheme,
  rtl: boolean,
  {
    paper = 'A4',
    landscape = false,
    frame = false,
    hasFoot = false,
    isTight = false,
    writingRow = LEAST_ROW,
  }: PageLook,
) {
  const size = typeScale(theme.base * (isTight ? TIGHT.type : 1));
  const room = (points: number) => `${roundTo(points * (isTight ? TIGHT.room : 1), 1)}pt`;
  const lineHeight = (rtl ? (theme.hasLargeTables ? LARGE_ARABIC : 1.85) : 1.55) - (isTight ? 0.15 : 0);
  const small = roundTo(size.small + 0.5, 1);
  const [ink, muted, accent, soft, rule, zebra] = [
    theme.ink,
    theme.muted,
    theme.accent,
    theme.accentSoft,
    theme.rule,
    theme.zebra,
  ].map((colour) => `#${colour}`);
  const heading = `font-family: ${theme.headingFont}`;
  // Arabic has no capitals, and its letters join, so they are never spaced.
  const label = rtl ? '' : 'text-transform: uppercase; letter-spacing: 0.08em;';
  const italic = rtl ? '' : 'font-style: italic;';

  const onPaper = (millimetres: number) => roundTo(millimetres * paperShare(paper), 1);
  const [top, bottom] = isTight ? [16, 16] : [22, 24];
  const above = frame ? onPaper(IN_FRAME[isTight ? 'tight' : 'usual']) : 0;
  const foot = Math.max(onPaper(bottom) - above, frame && hasFoot ? FOOT : 0);
  const inFrame = {
    above,
    below: frame ? Math.max(LEAST_IN_FRAME, onPaper(bottom) - foot) : 0,
    side: frame ? onPaper(IN_FRAME.side) : 0,
  };
  const margins = [onPaper(top) - inFrame.above, onPaper(SIDE_MARGIN) - inFrame.side, roundTo(foot, 1)];
  const page = sheetSize({ paper, landscape });
  const rowToWrite = isTight ? TIGHT.row : writingRow;
  const colours = { ink, muted, accent, soft, rule, zebra, line: `1px solid ${rule}` };
  return {
    theme,
    rtl,
    page,
    /** Of its text, in points. */
    pageHeight: textRoom({ paper, landscape }).height,
    isTight,
    inFrame,
    margin: margins.map((side) => `${side}mm`).join(' '),
    size,
    room,
    lineHeight,
    small,
    heading,
    label,
    italic,
    rowToWrite,
    aboveLine: (line: 'write' | 'sign') => room(3 + aboveLine(line, { writingRow })),
    tick: Math.min(LARGEST_TICK, rowToWrite - (isTight ? 8 : 12)),
    ...colours,
  };
}

type Look = ReturnType<typeof look>;

function textStyles({
  theme,
  rtl,
  page,
  pageHeight,
  margin,
  size,
  room,
  lineHeight,
  ink,
  muted,
  accent,
  soft,
  zebra,
  heading,
  label,
  italic,
  line,
  rowToWrite,
  aboveLine: above,
}: Look): string {
  return `
@page { size: ${page.width}mm ${page.height}mm; margin: ${margin}; }
* { box-sizing: border-box; }
html { direction: ${rtl ? 'rtl' : 'ltr'}; }
body { margin: 0; font-family: ${rtl ? SANS : theme.bodyFont}; font-size: ${size.body}pt; line-height: ${lineHeight}; color: ${ink};
  font-kerning: normal; text-rendering: optimizeLegibility; hyphens: ${rtl ? 'manual' : 'auto'}; orphans: 3; widows: 3;
  -webkit-print-color-adjust: exact; print-color-adjust: exact; }

h1, h2, h3, h4, h5, h6 { ${heading}; text-wrap: balance; font-weight: 600; color: ${ink}; line-height: 1.25; break-after: avoid; }
h1 { font-size: ${size.h1}pt; margin: 0 0 12pt; }
* + h1 { margin-top: ${room(20)}; }
h2 { font-size: ${size.h2}pt; margin: ${room(22)} 0 ${room(8)}; padding-bottom: 4pt; border-bottom: ${line}; }
h3 { font-size: ${size.h3}pt; margin: ${room(16)} 0 ${room(6)}; color: ${accent}; }
h4, h5, h6 { font-size: ${size.h4}pt; margin: 12pt 0 4pt; color: ${muted}; }
p { margin: 0 0 ${room(8)}; }

ul, ol { margin: 0 0 ${room(10)}; padding: 0; padding-inline-start: 1.35em; }
li { margin: ${room(3)} 0; padding-inline-start: 0.15em; }
li::marker { color: ${accent}; font-weight: 600; }
li > ul, li > ol { margin: 3pt 0; }
li > ul.tasks { padding-inline-start: 1.35em; }
li > p, li > pre, li > table { margin: 4pt 0 6pt; }
ul.tasks, ol.tasks { list-style: none; padding-inline-start: 0.2em; }
/* It is ticked by hand, and no line gets higher for it. */
.box { color: ${accent}; font-size: 1.5em; line-height: 0; vertical-align: -0.1em; }

strong { font-weight: 600; color: ${ink}; }
mark { padding: 0 0.12em; border-radius: 2px; }
a { color: ${accent}; text-decoration: none; border-bottom: ${line}; }
hr { border: 0; border-top: ${line}; margin: 18pt 0; }
hr.cut { border-top: 1pt dashed ${muted}; }
blockquote { margin: 12pt 0; padding: 2pt 0; padding-inline-start: 12pt; border-inline-start: 3px solid ${accent}; color: ${muted}; ${italic} }
.callout { margin: 12pt 0; padding: 9pt 12pt; border-inline-start: 4px solid; border-radius: 6px; break-inside: avoid; }
.callout .label { ${heading}; font-weight: 700; font-size: ${size.small}pt; ${label} margin-bottom: 2pt; }
.callout > :last-child { margin-bottom: 0; }

code { font-family: Consolas, "Cascadia Mono", monospace; font-size: 0.88em; background: ${soft}; padding: 0.1em 0.32em; border-radius: 3px; }
pre { background: #F6F8FA; border: 1px solid #E3E7EC; border-radius: 6px; padding: 8pt 10pt; margin: 0 0 10pt; white-space: pre-wrap;
  overflow-wrap: anywhere; break-inside: avoid; direction: ltr; text-align: left; }
pre code { background: none; padding: 0; font-size: 0.85em; }

table { table-layout: fixed; overflow-wrap: break-word; hyphens: manual; border-collapse: separate; border-spacing: 0; width: 100%; margin: 4pt 0 ${room(14)}; font-size: ${tableType(theme)}pt; line-height: 1.4; }
th { background: ${accent}; color: #FFFFFF; ${heading}; font-weight: 600; text-align: start; padding: ${room(6)} var(--cell, 8pt); border: 0; vertical-align: bottom; & strong, & a { color: inherit; } }
th:first-child { border-start-start-radius: 5px; }
th:last-child { border-start-end-radius: 5px; }
td { padding: ${room(6)} var(--cell, 8pt); border-bottom: ${line}; vertical-align: top; text-align: start; }
tbody tr:nth-child(even) td { background: ${zebra}; }
th.end, td.end { text-align: end; }
th.middle, td.middle { text-align: center; }
/* Units stand below units, in whichever direction the table runs. */
th.num, td.num { text-align: right; font-variant-numeric: tabular-nums; }
td.num { white-space: nowrap; }
tr { break-inside: avoid; }
thead { display: table-header-group; }
/* A short one is read at a glance, with what leads into it. */
table:not(:has(tbody tr:nth-child(${ROWS_AT_A_GLANCE + 1}))) { break-inside: avoid; }
p:has(+ table) { break-after: avoid; }
/* Else its last line would lie outside of the printed page. */
table.form { border-collapse: collapse; width: calc(100% - 1px); }
table.form td { height: ${rowToWrite}pt; border: 1px solid #8A8F98; vertical-align: middle; }
table.form tr.sign td { height: 34pt; }
table.form tbody tr:nth-child(even) td, table.bare tbody tr:nth-child(even) td { background: none; }
table.bare { font-size: inherit; }
table.bare th { background: none; color: ${ink}; padding: 2pt 0; }
table.bare td { border: 0; padding: 2pt 0; padding-inline-end: 12pt; }
table tr.write td { padding-top: ${above('sign')}; vertical-align: bottom; }

.chart { margin: 8pt 0 16pt; break-inside: avoid; }
.chart svg { max-height: ${pageHeight - 80}pt; }
.chart p { font-size: ${size.small}pt; color: ${muted}; margin: 4pt 0 0; }
.chart figcaption { ${heading}; font-weight: 600; font-size: ${size.body}pt; margin-bottom: 6pt; }
img { max-width: 100%; break-inside: avoid; vertical-align: middle; }
p.figure { text-align: center; margin: ${room(14)} 0; break-inside: avoid; }
`;
}

/** Formulas, and lines to write on. */
function lineStyles({ aboveLine: above }: Look): string {
  return `
math { font-family: "Cambria Math", "STIX Two Math", math; font-size: 1.1em; }
/* Else the browser takes a letter such as "h" from another font than its neighbours. */
mi { font-family: Cambria, "STIX Two Text", serif; font-style: italic; text-transform: none; }
li:has(> math), p:has(> math) { line-height: 2.4; }
/* Empty, it stands on the line of the text around. */
.line { display: inline-block; max-width: 100%; border-bottom: 0.75pt solid; }
p.write, li.write:not(:has(> math)) { padding-top: ${above('write')}; }
/* It stays with what it is the answer to. */
p.sign { padding-top: ${above('sign')}; break-before: avoid; }
:not(td) > .number { white-space: nowrap; }
sup, sub { line-height: 0; }
`;
}

/** The parts of a document, and what is special to a kind of it. */
function partStyles({
  rtl,
  page,
  pageHeight,
  inFrame,
  size,
  room,
  small,
  ink,
  muted,
  accent,
  soft,
  rule,
  label,
  line,
  tick,
}: Look): string {
  return `
.titleblock { margin-bottom: ${room(18)}; padding-bottom: ${room(12)}; border-bottom: ${line}; }
.titleblock h1 { font-size: ${size.title}pt; line-height: 1.12; margin: 4pt 0 6pt; letter-spacing: ${rtl ? '0' : '-0.01em'}; }
.titleblock .subtitle { font-size: ${size.h4}pt; color: ${muted}; margin-bottom: 6pt; }
.titleblock .meta { font-size: ${size.small}pt; color: ${muted}; }
.titleblock .bar { width: 44pt; height: 3pt; background: ${accent}; margin-top: 10pt; border-radius: 2pt; }

.cover { height: ${pageHeight - 10}pt; display: flex; flex-direction: column; justify-content: flex-end; padding-bottom: 30mm;
  border-inline-start: 6pt solid ${accent}; padding-inline-start: 16pt; break-after: page; }
.cover h1 { font-size: ${Math.round(size.title * 1.25)}pt; line-height: 1.08; margin: 6pt 0 10pt; }
.cover .subtitle { font-size: ${size.h3}pt; color: ${muted}; max-width: 130mm; }
.cover .meta { font-size: ${small}pt; color: ${muted}; ${label} margin-top: 18pt; }

.contents { break-after: page; }
.contents ol { list-style: none; padding: 0; margin: 0; }
.contents li { display: flex; gap: 8pt; padding: 5pt 0; margin: 0; border-bottom: 1px dotted ${rule}; }
.contents li.sub { padding-inline-start: 16pt; color: ${muted}; font-size: ${small}pt; }
.contents .n { color: ${accent}; font-weight: 700; min-width: 18pt; }
.contents a { border: 0; color: inherit; }

.tick { display: inline-block; vertical-align: middle; width: ${tick}pt; height: ${tick}pt; border: 1pt solid ${ink}; border-radius: 2pt; }
td:has(> .tick) { line-height: 0; }

.new-page { break-after: page; }
/* Else the room below a full page's last line would take a page of its own. */
body main :has(+ .new-page) { margin-bottom: 0; }

.summary { background: ${soft}; border-radius: 8px; padding: 2pt 14pt 8pt; margin: 6pt 0 14pt; break-inside: avoid; }
.summary h2 { border: 0; margin-top: 10pt; color: ${accent}; }

.letter .titleblock { border: 0; text-align: start; margin: 0; padding: 0; }
.letter h2 { font-size: ${size.h4}pt; margin: ${room(14)} 0 ${room(6)}; padding: 0; border: 0; }
.letter h3, .letter h4, .letter h5, .letter h6 { font-size: ${size.body}pt; margin: ${room(10)} 0 ${room(4)}; color: ${ink}; }
.letter .titleblock h1 { font-size: ${size.h3}pt; margin: ${room(18)} 0 ${room(10)}; }
.letter .titleblock .meta { text-align: end; font-size: inherit; color: inherit; margin-bottom: ${room(10)}; }
.letter p { margin-bottom: ${room(10)}; }

.notice .titleblock { text-align: center; border: 0; padding: 0; }
/* A printed page would cut off what stands out. */
.notice { overflow-wrap: break-word; }
.notice p { text-wrap: pretty; }
.notice :is(h1, h2, h3), .centred p { text-wrap: balance; }
.centred { text-align: center; & h2 { border: 0; } & table.bare :is(th, td) { text-align: center; padding-inline: 6pt; } }
.sheet { display: flex; flex-direction: column; min-height: calc(${pageHeight}pt + ${inFrame.above + inFrame.below}mm); & + .sheet { break-before: page; } }
.sheet.centred { justify-content: center; }
.framed .sheet { padding: ${inFrame.above}mm ${inFrame.side}mm ${inFrame.below}mm; box-decoration-break: clone; }
/* What is fixed stands on each page. */
@media print { .framed::before { content: ''; position: fixed; inset: 0; border: 3px double ${accent}; } }
.photo { flex: none; margin: 0 auto 12pt; border: 1px solid ${muted}; }
.photo.beside { float: inline-end; margin: 0; margin-block-end: 12pt; margin-inline-start: 16pt; & ~ h2 { clear: both; } }
.strips { display: flex; align-self: stretch; margin-top: auto; border-top: 1px dashed ${muted}; }
.strips div { flex: 1; min-width: 0; height: ${STRIP_HEIGHT}pt; border-inline-start: 1px dashed ${muted}; display: flex; align-items: center; justify-content: center; }
.strips div:last-child { border-inline-end: 1px dashed ${muted}; }
/* Upright writing would have a page from right to left printed smaller. */
.strips span { flex: none; width: ${STRIP_HEIGHT - 8}pt; transform: rotate(-90deg); line-height: 1.3; text-align: center; }
.notice .titleblock h1 { font-size: ${size.h1}pt; }
.notice .titleblock .bar { margin-inline: auto; }

.cv .titleblock h1 { font-size: ${size.title}pt; }
.cv h2 { font-size: ${roundTo(size.body + 1, 1)}pt; ${label} color: ${accent}; border-bottom: ${line}; margin-top: 16pt; }
.cv h3 { color: ${ink}; font-size: ${roundTo(size.body + 0.5, 1)}pt; margin-top: 10pt; }

/* On a phone, a wide table is pushed aside rather than its words broken. */
@media screen and (max-width: 600px) { table { display: block; overflow: auto; overflow-wrap: normal; } }
@media screen { .framed .sheet { border: 3px double ${accent}; } html { background: #F4F5F7; } body { max-width: ${page.width}mm; margin: 0 auto; padding: 18mm min(24mm, 6vw); background: #FFFFFF; min-height: 100vh; } }
`;
}

export function stylesheet(theme: DocTheme, rtl: boolean, page: PageLook = {}): string {
  const shared = look(theme, rtl, page);
  return textStyles(shared) + lineStyles(shared) + partStyles(shared);
}
