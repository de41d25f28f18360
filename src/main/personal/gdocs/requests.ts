// Markdown as the `batchUpdate` requests that write it into a Google Doc, formatted. Pure: nothing is sent here.
//
// Each request sees the document as those before it left it. Bullets take away the tabs that give their depth, so the
// lists are made from the last to the first, and the tables after them, also from the last to the first.
import type { docs_v1 } from '@googleapis/docs';
import { sum } from '../../../shared/basics/numbers.ts';
import { calloutColors, type CalloutKind } from '../../../shared/documents/callouts.ts';
import { highlightRgb } from '../../../shared/markdown/highlight.ts';
import { type DocsCell, docParagraphs, type DocsParagraph, type StyleSpan } from './paragraphs.ts';

const MAX_DOC_CHARS = 150_000;
const MAX_INLINE_STYLES = 4000;
const REQUESTS_PER_BATCH = 400;
const HEADER_FILL = { color: { rgbColor: { red: 0.937, green: 0.937, blue: 0.937 } } };
/** What new text would take over from its neighbour. */
const INHERITED = 'bold,italic,strikethrough,link,weightedFontFamily,backgroundColor';

export type DocsRequest = docs_v1.Schema$Request;

export interface DocsConversion {
  /** In the order in which they must be applied. */
  requests: DocsRequest[];
  /** What reading the document back must show. */
  plain: string;
  /** Where the first paragraph begins. */
  start: number;
  /** Some of the text was over a limit and is not written, so the save cannot be confirmed. */
  wasCut: boolean;
}

/** The inline styles that a conversion may still ask for. */
interface Budget {
  left: number;
}

interface Placed {
  para: DocsParagraph;
  /** Where its line begins, tabs included, and where its text does. */
  at: number;
  textAt: number;
  end: number;
}

const TEXT_FIELDS = {
  bold: { textStyle: { bold: true }, fields: 'bold' },
  italic: { textStyle: { italic: true }, fields: 'italic' },
  strike: { textStyle: { strikethrough: true }, fields: 'strikethrough' },
  code: {
    textStyle: { weightedFontFamily: { fontFamily: 'Roboto Mono' } },
    fields: 'weightedFontFamily',
  },
};

const points = (magnitude: number) => ({ magnitude, unit: 'PT' });
const rangeOf = (startIndex: number, endIndex: number) => ({ startIndex, endIndex });

function colorOf(hex: string) {
  const channel = (at: number) => Number.parseInt(hex.slice(at, at + 2), 16) / 255;
  return { color: { rgbColor: { red: channel(0), green: channel(2), blue: channel(4) } } };
}

function spanStyle(
  span: StyleSpan,
): Pick<docs_v1.Schema$UpdateTextStyleRequest, 'textStyle' | 'fields'> | null {
  if (span.mark === 'link')
    return span.href ? { textStyle: { link: { url: span.href } }, fields: 'link' } : null;
  if (span.mark === 'highlight')
    return { textStyle: { backgroundColor: highlightRgb(span.color) }, fields: 'backgroundColor' };
  return TEXT_FIELDS[span.mark];
}

function spanRequests(spans: readonly StyleSpan[], base: number, budget: Budget): DocsRequest[] {
  const requests: DocsRequest[] = [];
  for (const span of spans) {
    if (budget.left === 0) break;
    const style = span.from < span.to ? spanStyle(span) : null;
    if (!style) continue;
    budget.left--;
    requests.push({ updateTextStyle: { range: rangeOf(base + span.from, base + span.to), ...style } });
  }
  return requests;
}

/** Turns the placeholder at an index into a table. */
function tableRequests(rows: readonly DocsCell[][], placeholderIndex: number, budget: Budget): DocsRequest[] {
  const columns = rows[0]?.length ?? 0;
  if (columns === 0) return [];
  const index = placeholderIndex;
  // Google Docs puts a paragraph break in front of a table.
  const table = index + 1;
  const emptyCellAt = (row: number, column: number) => table + 3 + row * (1 + 2 * columns) + 2 * column;
  const cells = rows.flatMap((row, at) =>
    row.map((cell, column) => ({ cell, isHead: at === 0, at: emptyCellAt(at, column) })),
  );
  const filled = cells.filter(({ cell }) => cell.text);

  let inserted = 0;
  const styles = filled.flatMap(({ cell, isHead, at }) => {
    const from = at + inserted;
    inserted += cell.text.length;
    const range = rangeOf(from, from + cell.text.length);
    return [
      { updateTextStyle: { range, textStyle: { bold: isHead }, fields: INHERITED } },
      ...spanRequests(cell.spans, from, budget),
    ];
  });
  return [
    { deleteContentRange: { range: rangeOf(index, index + 1) } },
    { insertTable: { rows: rows.length, columns, location: { index } } },
    // From the last, so that each leaves the places before it where they are.
    ...filled
      .toReversed()
      .map(({ cell, at }) => ({ insertText: { location: { index: at }, text: cell.text } })),
    ...styles,
    {
      updateTableCellStyle: {
        tableRange: {
          tableCellLocation: { tableStartLocation: { index: table }, rowIndex: 0, columnIndex: 0 },
          rowSpan: 1,
          columnSpan: columns,
        },
        tableCellStyle: { backgroundColor: HEADER_FILL },
        fields: 'backgroundColor',
      },
    },
  ];
}

function calloutRequests({ para, at, textAt, end }: Placed, kind: CalloutKind): DocsRequest[] {
  const colors = calloutColors(kind);
  const strong = colorOf(colors.color);
  const paragraphStyle = {
    shading: { backgroundColor: colorOf(colors.soft) },
    borderLeft: { color: strong, width: points(3), padding: points(8), dashStyle: 'SOLID' },
    indentStart: points(12),
    indentFirstLine: points(12),
  };
  const fields = 'shading,borderLeft,indentStart,indentFirstLine';
  const [first] = para.spans;
  const isBold = first?.mark === 'bold' && first.from === 0 && first.to === para.text.length;
  return [
    { updateParagraphStyle: { range: rangeOf(at, end), paragraphStyle, fields } },
    ...(isBold
      ? [
          {
            updateTextStyle: {
              range: rangeOf(textAt, end),
              textStyle: { foregroundColor: strong },
              fields: 'foregroundColor',
            },
          },
        ]
      : []),
  ];
}

function paragraphRequests(placed: Placed, budget: Budget): DocsRequest[] {
  const { para, at, textAt, end } = placed;
  const requests: DocsRequest[] = [];
  const range = rangeOf(at, end);
  if (para.style !== 'NORMAL_TEXT')
    requests.push({
      updateParagraphStyle: {
        range,
        paragraphStyle: { namedStyleType: para.style },
        fields: 'namedStyleType',
      },
    });
  if (para.callout) requests.push(...calloutRequests(placed, para.callout));
  if (para.quote)
    requests.push({
      updateParagraphStyle: {
        range,
        paragraphStyle: { indentStart: points(36), indentFirstLine: points(36) },
        fields: 'indentStart,indentFirstLine',
      },
    });
  if (para.code) requests.push({ updateTextStyle: { range: rangeOf(textAt, end), ...TEXT_FIELDS.code } });
  return [...requests, ...spanRequests(para.spans, textAt, budget)];
}

function bulletRequests(placed: readonly Placed[]): DocsRequest[] {
  const lists = Map.groupBy(
    placed.filter(({ para }) => para.list),
    ({ para }) => para.list?.id,
  );
  return [...lists.values()].toReversed().map((items) => ({
    createParagraphBullets: {
      range: rangeOf(items[0]?.at ?? 0, items.at(-1)?.end ?? 0),
      bulletPreset: items[0]?.para.list?.ordered
        ? 'NUMBERED_DECIMAL_ALPHA_ROMAN'
        : 'BULLET_DISC_CIRCLE_SQUARE',
    },
  }));
}

const depthOf = ({ para }: Placed) => para.list?.depth ?? 0;

function allTableRequests(placed: readonly Placed[], budget: Budget): DocsRequest[] {
  // The tabs of all lists are gone by now.
  let tabsBefore = sum(placed.map(depthOf));
  return placed.toReversed().flatMap((entry) => {
    tabsBefore -= depthOf(entry);
    return entry.para.table ? tableRequests(entry.para.table, entry.at - tabsBefore, budget) : [];
  });
}

function tablePlain(rows: readonly DocsCell[][]): string {
  return rows
    .map((row) => row.map(({ text }) => text.trim()))
    .filter((row) => row.some(Boolean))
    .map((row) => row.join(' | '))
    .join('\n');
}

/** Lays the paragraphs out as text, as far as there is room. */
function place(paragraphs: readonly DocsParagraph[], start: number): { text: string; placed: Placed[] } {
  const placed: Placed[] = [];
  const lines: string[] = [];
  let at = start;
  for (const para of paragraphs) {
    const line = '\t'.repeat(para.list?.depth ?? 0) + para.text;
    const end = at + line.length;
    if (end - start > MAX_DOC_CHARS) break;
    placed.push({ para, at, textAt: end - para.text.length, end });
    lines.push(line);
    at = end + 1;
  }
  return { text: lines.join('\n'), placed };
}

/** `separate` puts a paragraph break first, for writing after text that is there already. */
export function markdownToDoc(
  markdown: string,
  index: number,
  { separate = false }: { separate?: boolean } = {},
): DocsConversion {
  const { paragraphs, wasCut } = docParagraphs(markdown);
  const [first] = paragraphs;
  if (index === 1 && !separate && first?.style === 'HEADING_1' && !first.list) first.style = 'TITLE';

  const prefix = separate ? '\n' : '';
  const start = index + prefix.length;
  const { text, placed } = place(paragraphs, start);
  const isShort = wasCut || placed.length < paragraphs.length;
  if (!text) return { requests: [], plain: '', start, wasCut: isShort };

  const range = rangeOf(start, start + text.length);
  const budget = { left: MAX_INLINE_STYLES };
  const normal = { paragraphStyle: { namedStyleType: 'NORMAL_TEXT' }, fields: 'namedStyleType' };
  const requests: DocsRequest[] = [
    { insertText: { location: { index }, text: prefix + text } },
    { updateParagraphStyle: { range, ...normal } },
    { updateTextStyle: { range, textStyle: {}, fields: INHERITED } },
    ...(separate ? [{ deleteParagraphBullets: { range } }] : []),
    ...placed.filter(({ para }) => !para.table).flatMap((entry) => paragraphRequests(entry, budget)),
    ...bulletRequests(placed),
    ...allTableRequests(placed, budget),
  ];
  const plain = placed
    .map(({ para }) => (para.table ? tablePlain(para.table) : para.text.replaceAll('\v', '\n')))
    .filter(Boolean)
    .join('\n');
  return { requests, plain, start, wasCut: isShort };
}

/** What fits into one call each. */
export function batches(requests: readonly DocsRequest[], size = REQUESTS_PER_BATCH): DocsRequest[][] {
  const count = Math.ceil(requests.length / size);
  return Array.from({ length: count }, (_, batch) => requests.slice(batch * size, (batch + 1) * size));
}
