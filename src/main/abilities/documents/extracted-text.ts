// What every document reader gives: plain text with light Markdown marks.
import { said, type Said } from '../../../shared/language/said.ts';

export interface ExtractedText {
  text: string;
  /** The format: "pdf", "docx" and so on. */
  kind: string;
  /** How many pages, sheets, slides or chapters. */
  parts?: number;
  /** The text of each page or chapter. A PDF's page without text is an empty entry, so entry n − 1 is page n. */
  pages?: string[];
  /** Why the file gives no text. */
  empty?: Said;
}

/** Each page under its number, so that whoever reads the text can tell where a letter or a chapter begins. */
export const underNumbers = (pages: readonly { page: number; text: string }[]) =>
  pages.map(({ page, text }) => `[page ${page}]\n${text.trim()}`).join('\n\n');

/** Callers turn to the pages as pictures for these two. */
export const NO_TEXT_LAYER = said(
  'this PDF contains no text layer — it is almost certainly a scan or a photograph of a document, so there are no words in it to read, only pictures of words',
);
export const CUSTOM_ENCODING = said(
  "this PDF's fonts use a custom encoding that cannot be decoded without the font itself, so the text comes out as nonsense. Open it and read it from a screenshot instead.",
);

export function noText(kind: string, empty: Said, parts?: number): ExtractedText {
  return { text: '', kind, empty, ...(parts !== undefined && { parts }) };
}

/** Marks of direction and of places to break a word. Whoever looks for words does not type them. */
const UNSEEN = /[\u00AD\u061C\u200E\u200F\u202A-\u202E\u2060\u2066-\u2069]/g;

/** A single control character would make a text look like binary data. */
export function withoutControls(text: string): string {
  return text.replace(/[^\P{Cc}\t\n\r]/gu, '').replace(UNSEEN, '');
}

const tidied = (text: string, blanks: RegExp): string =>
  withoutControls(text)
    .replace(/\r\n?/g, '\n')
    .replace(blanks, ' ')
    .replace(/ ?\n ?/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();

export const tidy = (text: string): string => tidied(text, /[ \t]+/g);

/** For whoever goes on to write such a line: a tab puts what follows it in its place. */
export const tidyButForTabs = (text: string): string => tidied(text, / +/g);

export function heading(level: number, text: string): string {
  return `${'#'.repeat(Math.min(6, level))} ${text}`;
}

/** The first row is the header. Cells are given with their bars already escaped. */
export function markdownTable(rows: readonly (readonly string[])[], width: number): string {
  const line = (cells: readonly string[]) =>
    `| ${Array.from({ length: width }, (_, column) => cells[column] ?? '').join(' | ')} |`;
  const [header = [], ...body] = rows;
  return [line(header), `|${' --- |'.repeat(width)}`, ...body.map(line)].join('\n');
}

export function escapeCell(text: string): string {
  return text.replaceAll('|', String.raw`\|`).replaceAll('\n', ' ');
}

const RAISED = '⁰¹²³⁴⁵⁶⁷⁸⁹';

/** Of "10⁶", "m²" and the number of a note, which are no part of the number before them. */
export function raised(text: string): string {
  return text.replace(/[-−]/g, '⁻').replace(/\d/g, (digit) => RAISED.charAt(Number(digit)));
}
