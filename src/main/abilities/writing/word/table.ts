// Tables of a Word document. Charts are tables too, with a bar of characters in their last column.
import type { ChartSpec } from '../../../../shared/documents/chart.ts';
import { chartRows } from '../../../../shared/documents/chart.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { tableTexts } from '../design/draft.ts';
import { layOutTable, numericColumns, PAGE_WIDTH, type TableLayout } from '../design/table-layout.ts';
import { tableType } from '../design/themes.ts';
import { spansOf, type InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { shading, TWIPS } from './package-parts.ts';
import { paragraph, type ParagraphLook } from './paragraph.ts';

const WHITE = 'FFFFFF';
const CHART_SHARES = [0.3, 0.2, 0.5];

function tableProperties(rule: string, rtl: boolean, padding: number, indent: number, width: number): string {
  const none = ['top', 'left'].map((side) => `<w:${side} w:val="nil"/>`).join('');
  const line = (side: string) => `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="${rule}"/>`;
  const margin = (side: string, twips: number) => `<w:${side} w:w="${twips}" w:type="dxa"/>`;
  const side = Math.round(padding * 0.75 * TWIPS);
  return [
    `<w:tblPr><w:tblStyle w:val="DorvaneTable"/>${rtl ? '<w:bidiVisual/>' : ''}`,
    `<w:tblW w:w="${width}" w:type="dxa"/>`,
    // Word would hang the padding out into the margin.
    `<w:tblInd w:w="${indent + side}" w:type="dxa"/>`,
    `<w:tblBorders>${none}${line('bottom')}<w:right w:val="nil"/>${line('insideH')}<w:insideV w:val="nil"/></w:tblBorders>`,
    '<w:tblLayout w:type="fixed"/>',
    `<w:tblCellMar>${margin('top', 80)}${margin('left', side)}${margin('bottom', 80)}${margin('right', side)}</w:tblCellMar></w:tblPr>`,
  ].join('');
}

interface Cell {
  spans: InlineSpan[];
  look?: ParagraphLook;
}

/** `header` is left out where there is none. */
function tableXml(
  { header, rows }: { header?: Cell[]; rows: Cell[][] },
  { padding, shares }: Omit<TableLayout, 'type'>,
  context: WordContext,
): string {
  const { theme, rtl } = context.draft;
  const full = textWidth(context) - context.indent;
  const widths = shares.map((share) => Math.floor(share * full));

  function row(cells: readonly Cell[], fill: string, isHeader = false): string {
    const written = widths.map((width, column) => {
      const { spans, look } = cells[column] ?? { spans: [] };
      const properties = `<w:tcW w:w="${width}" w:type="dxa"/>${shading(fill)}<w:vAlign w:val="center"/>`;
      const inCell = { ...context, indent: 0 };
      return `<w:tc><w:tcPr>${properties}</w:tcPr>${paragraph(spans, { style: 'DorvaneTableCell', ...look }, inCell)}</w:tc>`;
    });
    return `<w:tr><w:trPr><w:cantSplit/>${isHeader ? '<w:tblHeader/>' : ''}</w:trPr>${written.join('')}</w:tr>`;
  }

  return [
    `<w:tbl>${tableProperties(theme.rule, rtl, padding, context.indent, full)}`,
    `<w:tblGrid>${widths.map((width) => `<w:gridCol w:w="${width}"/>`).join('')}</w:tblGrid>`,
    header ? row(header, theme.accent, true) : '',
    ...rows.map((cells, index) => row(cells, index % 2 === 0 ? WHITE : theme.zebra)),
    '</w:tbl><w:p><w:pPr><w:spacing w:before="0" w:after="120"/></w:pPr></w:p>',
  ].join('');
}

/** Between the margins, in twentieths of a point. */
const textWidth = ({ draft }: WordContext) =>
  (draft.landscape ? PAGE_WIDTH.landscape : PAGE_WIDTH.upright) * TWIPS;

export function renderTable(table: Extract<MarkdownBlock, { type: 'table' }>, context: WordContext): string {
  const { draft } = context;
  const texts = tableTexts(table);
  const usual = tableType(draft.theme);
  const layout = layOutTable(texts, (textWidth(context) - context.indent) / TWIPS, usual);
  const numeric = numericColumns(texts.slice(1), layout.shares.length);
  const type = layout.type < usual ? layout.type : undefined;
  const cellsOf = (row: readonly InlineRun[][], more?: ParagraphLook) =>
    row.map((runs, column): Cell => ({
      spans: spansOf(runs),
      look: { atEnd: numeric[column] || table.right?.[column], type, ...more },
    }));
  const header = table.head.some((cell) => cell.length > 0)
    ? cellsOf(table.head, { colour: WHITE, bold: true })
    : undefined;
  return tableXml({ header, rows: table.rows.map((row) => cellsOf(row)) }, layout, context);
}

export function renderChart(chart: ChartSpec, context: WordContext): string {
  const { accent } = context.draft.theme;
  const rows = chartRows(chart).map(([label, value, bar]): Cell[] => [
    { spans: [{ text: label }] },
    { spans: [{ text: value }], look: { atEnd: true } },
    { spans: [{ text: bar || ' ' }], look: { colour: accent } },
  ]);
  return tableXml({ rows }, { padding: 8, shares: CHART_SHARES }, context);
}
