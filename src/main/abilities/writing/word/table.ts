// Tables of a Word document. Charts are tables too, with a bar of characters in their last column.
import { numericColumns } from '../design/layout.ts';
import { parseInline } from '../markdown/inline.ts';
import type { WordContext } from './docx.ts';
import { paragraph, shading } from './paragraph.ts';

/** In fiftieths of a percent. */
const FULL_WIDTH = 5000;
/** Between the margins, in twentieths of a point. */
const TEXT_WIDTH = 9170;
const WHITE = 'FFFFFF';
const BAR_COLUMN = 2;

function tableProperties(rule: string, rtl: boolean): string {
  const none = ['top', 'left'].map((side) => `<w:${side} w:val="nil"/>`).join('');
  const line = (side: string) => `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="${rule}"/>`;
  return [
    `<w:tblPr><w:tblStyle w:val="DorvaneTable"/>${rtl ? '<w:bidiVisual/>' : ''}`,
    `<w:tblW w:w="${FULL_WIDTH}" w:type="pct"/>`,
    `<w:tblBorders>${none}${line('bottom')}<w:right w:val="nil"/>${line('insideH')}<w:insideV w:val="nil"/></w:tblBorders>`,
    '<w:tblCellMar><w:top w:w="80" w:type="dxa"/><w:left w:w="120" w:type="dxa"/><w:bottom w:w="80" w:type="dxa"/><w:right w:w="120" w:type="dxa"/></w:tblCellMar></w:tblPr>',
  ].join('');
}

/** The first row is the header, but in a chart there is none. */
export function renderTable(
  header: readonly string[],
  rows: readonly (readonly string[])[],
  context: WordContext,
  isChart = false,
): string {
  const { theme, rtl } = context.draft;
  const columns = Math.max(1, header.length);
  const width = Math.floor(FULL_WIDTH / columns);
  const numeric = numericColumns(rows, columns);

  function cell(text: string, column: number, fill: string, colour?: string): string {
    const isHeader = colour === WHITE;
    const spans = parseInline(text).map((span) => (isHeader ? { ...span, bold: true as const } : span));
    const look = { style: 'DorvaneTableCell', atEnd: numeric[column], colour };
    const properties = `<w:tcW w:w="${width}" w:type="pct"/>${shading(fill)}<w:vAlign w:val="center"/>`;
    return `<w:tc><w:tcPr>${properties}</w:tcPr>${paragraph(spans, look, context)}</w:tc>`;
  }

  function row(cells: readonly string[], fill: string, isHeader = false): string {
    const written = Array.from({ length: columns }, (_, column) => {
      const accent = isChart && column === BAR_COLUMN ? theme.accent : undefined;
      return cell(cells[column] ?? '', column, fill, isHeader ? WHITE : accent);
    });
    return `<w:tr><w:trPr><w:cantSplit/>${isHeader ? '<w:tblHeader/>' : ''}</w:trPr>${written.join('')}</w:tr>`;
  }

  const grid = `<w:gridCol w:w="${Math.floor(TEXT_WIDTH / columns)}"/>`.repeat(columns);
  return [
    `<w:tbl>${tableProperties(theme.rule, rtl)}<w:tblGrid>${grid}</w:tblGrid>`,
    isChart ? '' : row(header, theme.accent, true),
    ...rows.map((cells, index) => row(cells, index % 2 === 0 ? WHITE : theme.zebra)),
    '</w:tbl><w:p><w:pPr><w:spacing w:before="0" w:after="120"/></w:pPr></w:p>',
  ].join('');
}
