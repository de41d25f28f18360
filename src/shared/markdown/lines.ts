// What a single line of Markdown is: its indent, and the block it could begin.

const TAB_COLUMNS = 4;

const FENCE = /^\s{0,3}(```|~~~)\s*([\w+-]*)$/;
const HEADING = /^\s{0,3}(#{1,6})\s/;
const RULE = /^\s{0,3}([-*_])(?:\s*\1){2,}$/;
const QUOTE = /^\s{0,3}>\s?/;
const LIST_MARKER = /^\s*(?:[-*+•]|(\d{1,3})[.)])\s+/;
const SEPARATOR_CELL = /^:?-{2,}:?$/;

export function isBlank(line: string): boolean {
  return line.trim() === '';
}

/** How many leading characters cover at most `limit` columns, and the columns they cover. */
function leadingSpace(line: string, limit = Infinity): { length: number; columns: number } {
  let length = 0;
  let columns = 0;
  while (columns < limit && (line[length] === ' ' || line[length] === '\t')) {
    columns += line[length++] === '\t' ? TAB_COLUMNS : 1;
  }
  return { length, columns };
}

export function indentOf(line: string): number {
  return leadingSpace(line).columns;
}

/** Takes up to `columns` of indent away. What is left of a tab becomes spaces. */
export function outdent(line: string, columns: number): string {
  const taken = leadingSpace(line, columns);
  return ' '.repeat(Math.max(0, taken.columns - columns)) + line.slice(taken.length);
}

export function fenceOf(line: string): { marker: string; lang: string } | null {
  const [, marker, lang = ''] = FENCE.exec(line.trimEnd()) ?? [];
  return marker ? { marker, lang } : null;
}

export function headingOf(line: string): { level: number; text: string } | null {
  const [opening, hashes] = HEADING.exec(line) ?? [];
  if (!opening || !hashes) return null;
  const text = line.slice(opening.length).trim();
  let end = text.length;
  while (text[end - 1] === '#') end--;
  return { level: hashes.length, text: text.slice(0, end).trimEnd() };
}

export function isRule(line: string): boolean {
  return RULE.test(line.trimEnd());
}

/** The rest of a quote line, or null for any other line. */
export function quotedText(line: string): string | null {
  const opening = QUOTE.exec(line);
  return opening && line.slice(opening[0].length);
}

export interface ListMarker {
  indent: number;
  ordered: boolean;
  start: number;
  text: string;
}

export function listMarker(line: string): ListMarker | null {
  const [marker, number] = LIST_MARKER.exec(line) ?? [];
  if (!marker) return null;
  const text = line.slice(marker.length);
  return { indent: indentOf(line), ordered: number !== undefined, start: Number(number ?? 1), text };
}

export function splitRow(line: string): string[] {
  const cells = line.trim().replace(/^\|/, '').replace(/\|$/, '').split('|');
  return cells.map((cell) => cell.trim());
}

export function isTableSeparator(line: string): boolean {
  return splitRow(line).every((cell) => SEPARATOR_CELL.test(cell));
}
