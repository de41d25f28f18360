// Word's texts as plain ones, and which of the paragraphs asked for a document does not hold.
import { asRecord, toText } from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

/** A paragraph's or a cell's text, without the marks that end it. */
export function wordText(raw: string): string {
  return raw
    .replace(/[\r\u0007]+$/, '')
    .replaceAll('\v', '\n')
    .replace(/[\r\u0007\u00A0]/g, ' ')
    .trim();
}

const compared = (text: string) => collapseSpaces(wordText(text)).toLowerCase();

/** `found` holds texts, or records with a `text`. A text may also be a part of a longer paragraph. */
export function missingParagraphs(wanted: readonly string[], found: readonly unknown[]): string[] {
  const texts = found.map((each) => (typeof each === 'string' ? each : toText(asRecord(each).text)));
  const all = texts.map(compared).join('\n');
  return wanted.filter((text) => !all.includes(compared(text)));
}
