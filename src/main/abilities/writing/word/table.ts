// Tables of a Word document.
import { runsRtl } from '../../../../shared/language/mixed-text.ts';
import type { InlineRun, MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import {
  isToSignIn,
  linesOf,
  photoIn,
  ROWS_AT_A_GLANCE,
  rowsOf,
  stripsIn,
  tableTexts,
  type PhotoPlace,
} from '../design/by-hand.ts';
import { columnsAtEnd } from '../design/directions.ts';
import {
  hasLoneBoxes,
  isBox,
  layOutTable,
  numbersAtRight,
  type TableLayout,
} from '../design/table-layout.ts';
import { textRoom } from '../design/paper.ts';
import { STRIP_HEIGHT, stripType } from '../design/strips.ts';
import { tableType } from '../design/themes.ts';
import { spansOf, textOf, type InlineSpan } from '../text/spans.ts';
import type { WordContext } from './docx.ts';
import { BETWEEN_BLOCKS, shading, TWIPS } from './package-parts.ts';
import { paragraph, type ParagraphLook } from './paragraph.ts';

const WHITE = 'FFFFFF';

/** Of a row to fill in by hand, in points, where its page has no room for more. */
const HEIGHT_TO_WRITE = { tight: 22, toSign: 34 };
/** Dark enough to be seen on a copy. */
const LINE_TO_WRITE = '8A8F98';

/** The line of a box to tick, in its size. It fills its row. */
const LINE_OF_BOX = 1.33;

interface TableLook extends Omit<TableLayout, 'type'> {
  /** "form" has a box around each cell, to write in, and "bare" no lines at all. */
  lines: 'usual' | 'form' | 'bare';
  isToSignIn: boolean;
}

function tableProperties(look: TableLook, context: WordContext, width: number): string {
  const { lines, padding } = look;
  const isForm = lines === 'form';
  const border = (side: string, isDrawn: boolean) =>
    isDrawn
      ? `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="${isForm ? LINE_TO_WRITE : context.draft.theme.rule}"/>`
      : `<w:${side} w:val="nil"/>`;
  const isRuled = lines !== 'bare';
  const borders = [
    border('top', isForm),
    border('left', isForm),
    border('bottom', isRuled),
    border('right', isForm),
    border('insideH', isRuled),
    border('insideV', isForm),
  ];
  const margin = (side: string, twips: number) => `<w:${side} w:w="${twips}" w:type="dxa"/>`;
  const above = context.draft.isTight ? 50 : 80;
  const side = isRuled ? Math.round(padding * 0.75 * TWIPS) : 0;
  return [
    `<w:tblPr>${context.rtl ? '<w:bidiVisual/>' : ''}`,
    `<w:tblW w:w="${width}" w:type="dxa"/>`,
    `<w:tblInd w:w="${context.indent}" w:type="dxa"/>`,
    `<w:tblBorders>${borders.join('')}</w:tblBorders>`,
    '<w:tblLayout w:type="fixed"/>',
    `<w:tblCellMar>${margin('top', above)}${margin('left', side)}${margin('bottom', above)}${margin('right', side)}</w:tblCellMar></w:tblPr>`,
  ].join('');
}

/** From a line to write on to that of the next cell, in twentieths of a point. */
const BETWEEN_LINES = 240;

interface Cell {
  spans: InlineSpan[];
  look?: ParagraphLook;
}

/** `header` is left out where there is none. */
function tableXml(
  { header, rows }: { header?: Cell[]; rows: Cell[][] },
  look: TableLook,
  context: WordContext,
): string {
  const { theme } = context.draft;
  const full = textWidth(context) - context.indent;
  const widths = look.shares.map((share) => Math.floor(share * full));

  function row(cells: readonly Cell[], fill: string, keepsNext: boolean, isHeader = false): string {
    const written = widths.map((width, column) => {
      const cell = cells[column] ?? { spans: [] };
      const properties = `<w:tcW w:w="${width}" w:type="dxa"/>${shading(fill)}<w:vAlign w:val="center"/>`;
      const inCell = { ...context, indent: 0 };
      const style: ParagraphLook = {
        style: 'DorvaneTableCell',
        within: 'cell',
        width: width - BETWEEN_LINES,
        keepsNext,
        ...cell.look,
      };
      return `<w:tc><w:tcPr>${properties}</w:tcPr>${paragraph(cell.spans, style, inCell)}</w:tc>`;
    });
    const { isTight, writingRow } = context.draft;
    const usual = isTight ? HEIGHT_TO_WRITE.tight : writingRow;
    const least = look.isToSignIn ? Math.max(HEIGHT_TO_WRITE.toSign, usual) : usual;
    const height =
      look.lines === 'form' && !isHeader ? `<w:trHeight w:val="${least * TWIPS}" w:hRule="atLeast"/>` : '';
    return `<w:tr><w:trPr><w:cantSplit/>${height}${isHeader ? '<w:tblHeader/>' : ''}</w:trPr>${written.join('')}</w:tr>`;
  }

  return [
    `<w:tbl>${tableProperties(look, context, full)}`,
    `<w:tblGrid>${widths.map((width) => `<w:gridCol w:w="${width}"/>`).join('')}</w:tblGrid>`,
    header ? row(header, look.lines === 'bare' ? WHITE : theme.accent, true, true) : '',
    ...rows.map((cells, index) =>
      row(
        cells,
        index % 2 === 0 || look.lines !== 'usual' ? WHITE : theme.zebra,
        rows.length <= ROWS_AT_A_GLANCE && index < rows.length - 1,
      ),
    ),
    `</w:tbl>${BETWEEN_BLOCKS}`,
  ].join('');
}

/** Between the margins, in twentieths of a point. */
const textWidth = ({ draft }: WordContext) => textRoom(draft).width * TWIPS;

/** Strips to tear off, at the foot of their page and read from the side. */
function stripsXml(strips: readonly InlineRun[][], context: WordContext): string {
  const { theme } = context.draft;
  const width = Math.floor(textWidth(context) / strips.length);
  const dashed = (side: string) =>
    `<w:${side} w:val="dashed" w:sz="4" w:space="0" w:color="${theme.muted}"/>`;
  const type = stripType(strips, context.draft);
  const look: ParagraphLook = { style: 'DorvaneTableCell', within: 'cell', isCentred: true, type };
  const cells = strips.map((runs) => {
    const text = paragraph(spansOf(runs), look, { ...context, indent: 0 });
    return `<w:tc><w:tcPr><w:tcW w:w="${width}" w:type="dxa"/><w:textDirection w:val="btLr"/><w:vAlign w:val="center"/></w:tcPr>${text}</w:tc>`;
  });
  return [
    '<w:tbl><w:tblPr><w:tblpPr w:horzAnchor="margin" w:vertAnchor="margin" w:tblpXSpec="center" w:tblpYSpec="bottom"/>',
    `<w:tblW w:w="${width * strips.length}" w:type="dxa"/><w:tblBorders>${['top', 'left', 'right', 'insideV'].map(dashed).join('')}</w:tblBorders>`,
    `<w:tblLayout w:type="fixed"/></w:tblPr><w:tblGrid>${`<w:gridCol w:w="${width}"/>`.repeat(strips.length)}</w:tblGrid>`,
    `<w:tr><w:trPr><w:cantSplit/><w:trHeight w:val="${Math.round(STRIP_HEIGHT * TWIPS)}" w:hRule="exact"/></w:trPr>${cells.join('')}</w:tr></w:tbl>${BETWEEN_BLOCKS}`,
  ].join('');
}

/** Empty, in the middle of the page or at the end of the line, beside what follows it. */
function photoXml(photo: PhotoPlace, { draft: { theme, kind }, rtl }: WordContext): string {
  const [width, height] = [photo.width * TWIPS, photo.height * TWIPS];
  const border = (side: string) =>
    `<w:${side} w:val="single" w:sz="4" w:space="0" w:color="${theme.muted}"/>`;
  // A CV has it beside the name, above the first line across the page.
  const place = kind === 'cv' ? 'w:vertAnchor="margin" w:tblpYSpec="top"' : 'w:vertAnchor="text" w:tblpY="1"';
  const beside = `<w:tblpPr w:leftFromText="240" w:rightFromText="240" w:bottomFromText="120" ${place} w:horzAnchor="margin" w:tblpXSpec="${rtl ? 'left' : 'right'}"/>`;
  return [
    `<w:tbl><w:tblPr>${photo.isBeside ? beside : ''}<w:tblW w:w="${width}" w:type="dxa"/>${photo.isBeside ? '' : '<w:jc w:val="center"/>'}`,
    `<w:tblBorders>${['top', 'left', 'bottom', 'right'].map(border).join('')}</w:tblBorders>`,
    `<w:tblLayout w:type="fixed"/></w:tblPr><w:tblGrid><w:gridCol w:w="${width}"/></w:tblGrid>`,
    `<w:tr><w:trPr><w:cantSplit/><w:trHeight w:val="${height}" w:hRule="exact"/></w:trPr><w:tc><w:tcPr><w:tcW w:w="${width}" w:type="dxa"/></w:tcPr><w:p/></w:tc></w:tr></w:tbl>${BETWEEN_BLOCKS}`,
  ].join('');
}

export function renderTable(table: Extract<MarkdownBlock, { type: 'table' }>, around: WordContext): string {
  const { draft } = around;
  const strips = stripsIn(table);
  if (strips) return stripsXml(strips, around);
  const photo = photoIn(table, draft);
  if (photo) return photoXml(photo, around);
  const texts = tableTexts(table);
  const context = {
    ...around,
    rtl: draft.directions.get(table) ?? runsRtl(texts.flat().join('\n'), around.rtl),
  };
  const atEnd = columnsAtEnd(table, context.rtl);
  const usual = tableType(draft.theme);
  const layout = layOutTable(
    texts,
    (textWidth(context) - context.indent) / TWIPS,
    usual,
    draft.columns.get(table),
  );
  const numeric = numbersAtRight(texts);
  const lines = linesOf(table);
  const type = lines === 'bare' ? draft.theme.base : layout.type < usual ? layout.type : undefined;
  const drawsBoxes = hasLoneBoxes(texts);
  const isDrawn = (runs: readonly InlineRun[]) => drawsBoxes && isBox(textOf(runs));
  const cellsOf = (row: readonly InlineRun[][], more?: ParagraphLook) =>
    row.map((runs, column): Cell => ({
      spans: isDrawn(runs) ? [{ text: '☐' }] : spansOf(runs),
      look: {
        // Units stand below units, in whichever direction the table runs.
        atEnd: numeric[column] ? !context.rtl : atEnd[column],
        ...(table.middle?.[column] && { isCentred: true }),
        type: isDrawn(runs) ? (draft.writingRow - 8) / LINE_OF_BOX : type,
        ...more,
      },
    }));
  const { head, rows } = rowsOf(table);
  const header = head && cellsOf(head, { bold: true, ...(lines !== 'bare' && { colour: WHITE }) });
  return tableXml(
    { header, rows: rows.map((row) => cellsOf(row)) },
    { ...layout, lines, isToSignIn: isToSignIn(rows) },
    context,
  );
}
