// The formatting that reading a Google Doc back shows.
import type { FormattingOutline } from '../../../shared/gdocs/outcome.ts';
import { asList, asNumber, asRecord, asString, isRecord } from '../../../shared/basics/records.ts';

/** Asked for after a save. */
export const DOC_CHECK_FIELDS =
  'title,documentId,body.content(startIndex,endIndex,paragraph(bullet(listId),paragraphStyle(namedStyleType),elements(textRun(content,textStyle(bold,backgroundColor)))),table.tableRows.tableCells.content.paragraph.elements.textRun.content)';

/** Counts what stands at or after an index. Text in tables is left out. */
export function docOutline(document: unknown, fromIndex = 1): FormattingOutline {
  const outline = { headings: 0, listItems: 0, bold: 0, tables: 0, highlights: 0 };
  const elements = asList(asRecord(asRecord(document).body).content).map(asRecord);
  for (const { startIndex, table, paragraph } of elements) {
    if (asNumber(startIndex) < fromIndex) continue;
    if (isRecord(table)) outline.tables++;
    const { bullet, paragraphStyle, elements: runs } = asRecord(paragraph);
    const style = asString(asRecord(paragraphStyle).namedStyleType);
    if (style === 'TITLE' || style.startsWith('HEADING_')) outline.headings++;
    if (bullet) outline.listItems++;
    for (const run of asList(runs)) {
      const { content, textStyle } = asRecord(asRecord(run).textRun);
      if (!asString(content).trim()) continue;
      const { bold, backgroundColor } = asRecord(textStyle);
      if (bold === true) outline.bold++;
      if (backgroundColor) outline.highlights++;
    }
  }
  return outline;
}
