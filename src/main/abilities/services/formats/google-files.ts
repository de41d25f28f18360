// The text of a Google document, and the cells of a spreadsheet.
import { asList, asRecord, toText } from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { type Cell, str } from '../../connections/services/arguments.ts';
import { refusal, type Refusal } from '../../connections/services/refusal.ts';

/** All that `docText` and `docEndIndex` read, so that nothing else is sent. */
export const DOC_READ_FIELDS =
  'title,documentId,body.content(startIndex,endIndex,paragraph.elements.textRun.content,table.tableRows.tableCells.content.paragraph.elements.textRun.content,tableOfContents.content.paragraph.elements.textRun.content)';

const MAX_DEPTH = 3;

function paragraphText(paragraph: unknown): string {
  const runs = asList(asRecord(paragraph).elements).map((element) =>
    str(asRecord(asRecord(element).textRun).content),
  );
  return runs.join('').replace(/\n$/, '');
}

function cellText(cell: unknown): string {
  const paragraphs = asList(asRecord(cell).content).map((part) =>
    paragraphText(asRecord(part).paragraph).trim(),
  );
  return paragraphs.filter(Boolean).join(' ');
}

function contentLines(content: unknown, depth: number): string[] {
  return asList(content).flatMap((part) => {
    const { paragraph, table, tableOfContents } = asRecord(part);
    if (paragraph) return [paragraphText(paragraph)].filter(Boolean);
    if (table && depth < MAX_DEPTH) {
      const rows = asList(asRecord(table).tableRows).map((row) =>
        asList(asRecord(row).tableCells).map(cellText),
      );
      return rows.filter((cells) => cells.some(Boolean)).map((cells) => cells.join(' | '));
    }
    return tableOfContents ? contentLines(asRecord(tableOfContents).content, depth + 1) : [];
  });
}

export function docText(document: unknown): string {
  return contentLines(asRecord(asRecord(document).body).content, 0).join('\n');
}

/** Where text is added at the end of a document. */
export function docEndIndex(document: unknown): number {
  const end = Number(asRecord(asList(asRecord(asRecord(document).body).content).at(-1)).endIndex);
  return Number.isFinite(end) && end > 1 ? end - 1 : 1;
}

/** A range for a request's path. */
export function encodeRange(range: string): string | Refusal {
  return /[/\\]/.test(range)
    ? refusal(`a sheet name with a slash cannot be used here: "${range}"`)
    : encodeURIComponent(range);
}

function cellsOf(values: unknown): string[][] {
  return asList(values).map((row) => asList(row).map(str));
}

export function describeValues(values: unknown, label: string, max = 200): string {
  const rows = cellsOf(values);
  if (rows.length === 0) return `${label}: empty.`;
  const more = rows.length - max;
  return [
    `${label} — ${counted(rows.length, 'row')}:`,
    ...rows.slice(0, max).map((cells, at) => `${at + 1}. ${cells.join(' | ')}`),
    ...(more > 0 ? [`… ${more} more rows`] : []),
  ].join('\n');
}

/** Whether every written cell reads back. Sheets leaves out the empty ones at the end of a row. */
export function sameCells(written: readonly (readonly Cell[])[], readBack: unknown): boolean {
  const found = asList(readBack).map((row) => asList(row).map((cell) => toText(cell).trim()));
  return written.every((row, y) => row.every((cell, x) => cell.trim() === (found[y]?.[x] ?? '')));
}
