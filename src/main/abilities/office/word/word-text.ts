// Word's texts as plain ones, and which of the paragraphs asked for a document does not hold.
import { isDeepStrictEqual } from 'node:util';
import { asRecord, toText } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, escapeRegExp } from '../../../../shared/text/strings.ts';
import type { PictureInText } from '../../documents/formats/word-remove.ts';
import type { CellValue } from '../../documents/workbook/cells.ts';
import { gridToMarkdown } from '../../documents/workbook/grid-table.ts';
import type { Grid } from '../../documents/workbook/read.ts';

const BESIDE_CHARS = 60;
const LONGER_WORDS_SHOWN = 8;

/** A paragraph's or a cell's text, without the marks that end it. */
export function wordText(raw: string): string {
  return raw
    .replace(/[\r\u0007]+$/, '')
    .replaceAll('\v', '\n')
    .replace(/[\r\u0007\u00A0]/g, ' ')
    .trim();
}

/** A cell's text with its line breaks, also before the first word, since what stands beside it may begin as low. */
export const cellText = (raw: string): string =>
  raw
    .replace(/[\r\u0007]+$/, '')
    .replace(/[\r\v]/g, '\n')
    .replace(/[\u0007\u00A0]/g, ' ')
    .replace(/^ +| +$/g, '');

export const tableToMarkdown = (table: Grid, rows: number): string =>
  gridToMarkdown(
    table.map((row) => row.map((cell) => String(cell ?? '').replaceAll('\n', '<br>'))),
    rows,
  );

/** The tables of a document as the model sees them, with the numbers by which it names them. */
export const tablesToMarkdown = (tables: readonly Grid[], rows: number): string =>
  tables.map((table, index) => `Table ${index + 1}:\n${tableToMarkdown(table, rows)}`).join('\n\n');

/** They have no words of their own by which they could be named. */
export function picturesList(pictures: readonly PictureInText[]): string {
  const lines = pictures.map(({ name, words, isAround }, index) => {
    const beside = collapseSpaces(wordText(words));
    // Word writes a mark where a picture stands.
    const hasWords = /[\p{L}\d]/u.test(beside);
    const place = [isAround && 'on every page', hasWords && `beside "${cutText(beside, BESIDE_CHARS)}"`];
    return [`${index + 1}. ${name || 'without a name'}`, ...place.filter(Boolean)].join(', ');
  });
  return lines.length > 0 ? `Pictures and shapes:\n${lines.join('\n')}` : '';
}

/** Without the cells that are empty, or that a joined one covers. */
const saidIn = (row: readonly CellValue[]) =>
  row.map((text) => collapseSpaces(wordText(String(text ?? '')))).filter(Boolean);

export const holdsRows = (table: Grid = [], rows: readonly string[][]): boolean =>
  rows.every((row, down) => isDeepStrictEqual(saidIn(table[down] ?? []), saidIn(row)));

/** Whether they stand in the table one below the other. */
export const holdsNewRows = (table: Grid = [], rows: readonly string[][]): boolean =>
  table.some((_, at) => holdsRows(table.slice(at), rows));

/** What the model writes for a line break, as it sees it in a table. */
export const withBreaks = (text: string): string => text.replace(/<br ?\/?>/gi, '\v');

/** Why nothing came of a "replace" or a "format". */
export const notFound = (find: string, action: 'replace' | 'format'): string =>
  action === 'replace'
    ? `"${find}" was not in the document, so nothing was replaced.`
    : `"${find}" was not found, so nothing was formatted.`;

/** Empty where it stands nowhere else. */
export const inOtherLetters = (find: string, count: number): string =>
  count > 0
    ? ` "${find}" also stands there ${count} time(s) in other letters, in capitals or small ones, and was left so.`
    : '';

/** "Saraa", where "Sara" has taken the place of "Ann" in "Anna". */
export function inLongerWords(replacement: string, text: string): string {
  const around = String.raw`[\p{L}\p{M}]*`;
  const words = text.match(new RegExp(around + escapeRegExp(replacement) + around, 'gu')) ?? [];
  const longer = [...new Set(words)].filter((word) => word !== replacement).slice(0, LONGER_WORDS_SHOWN);
  return replacement && longer.length > 0
    ? ` It is part of longer words there, so mend those that read wrong: ${longer.map((word) => `"${word}"`).join(', ')}.`
    : '';
}

const compared = (text: string) => collapseSpaces(wordText(text)).toLowerCase();

/** `found` holds texts, or records with a `text`. A text may also be a part of a longer paragraph. */
export function missingParagraphs(wanted: readonly string[], found: readonly unknown[]): string[] {
  const texts = found.map((each) => (typeof each === 'string' ? each : toText(asRecord(each).text)));
  const all = texts.map(compared).join('\n');
  return wanted.filter((text) => !all.includes(compared(text)));
}
