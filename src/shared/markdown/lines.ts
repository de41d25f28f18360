// What a single line of Markdown may begin, and how far it is set in.

const FENCE = String.raw` {0,3}(?:\`{3,}[^\`\n]*|~{3,}[^\n]*)(?:\n|$)`;
const HEADING = String.raw` {0,3}#{1,6}(?:[ \t\n]|$)`;
const RULE = String.raw` {0,3}(?:(?:-[ \t]*){3,}|(?:_[ \t]*){3,}|(?:\*[ \t]*){3,})(?:\n|$)`;
const QUOTE = String.raw` {0,3}>`;
/** At any depth. "2024. It was a good year." begins no list, which would count on from it. */
const MARKER = String.raw`[ \t]*(?:[-*+•]|(\d{1,3})[.)])[ \t]+`;

const DIVIDER_CELL = String.raw`[ \t]*:?-+:?[ \t]*`;
const DIVIDER = String.raw`(?:(?=[^\n]*\|)(?:[ \t]*\|)?${DIVIDER_CELL}(?:\|${DIVIDER_CELL})*(?:\|[ \t]*)?|[ \t]*:?-{2,}:?[ \t]*)`;
const ROW = String.raw`[^\n|]*\|[^\n]*`;

const LINE_BLOCKS = [FENCE, HEADING, RULE, QUOTE, MARKER].join('|');
const BEGINS_BLOCK = new RegExp(`^(?:${LINE_BLOCKS})`);
const LIST_MARKER = new RegExp(`^(?!${RULE})${MARKER}`);

/** Its head, its divider and its rows. */
export const TABLE = new RegExp(`^(${ROW})\\n(${DIVIDER})(?:\\n|$)((?:${ROW}(?:\\n|$))*)`);
/** The first line of a text, and those up to a blank one or one that begins something else. */
export const PARAGRAPH = new RegExp(
  `^[^\\n]+(?:\\n(?![ \\t]*(?:\\n|$)|${LINE_BLOCKS}|${ROW}\\n${DIVIDER}(?:\\n|$))[^\\n]+)*`,
);
export const QUOTED_LINES = new RegExp(`^(?:${QUOTE}[^\\n]*(?:\\n|$))+`);
export const QUOTE_MARKERS = new RegExp(`^${QUOTE}[ \\t]?`, 'gm');

/** Whether the line is none that goes on with the text above it. */
export const beginsBlock = (line: string) => BEGINS_BLOCK.test(line);

const TAB_COLUMNS = 4;

/** How many leading characters cover at most `limit` columns, and the columns they cover. */
function leadingSpace(line: string, limit = Infinity): { length: number; columns: number } {
  let length = 0;
  let columns = 0;
  while (columns < limit && (line[length] === ' ' || line[length] === '\t')) {
    columns += line[length++] === '\t' ? TAB_COLUMNS : 1;
  }
  return { length, columns };
}

export const indentOf = (line: string) => leadingSpace(line).columns;

/** Takes up to `columns` of indent away. What is left of a tab becomes spaces. */
export function outdent(line: string, columns: number): string {
  const taken = leadingSpace(line, columns);
  return ' '.repeat(Math.max(0, taken.columns - columns)) + line.slice(taken.length);
}

/** Takes away the indent that all lines after the first share. */
export function dedent([first = '', ...rest]: readonly string[]): string[] {
  const shared = rest.reduce(
    (least, line) => (line.trim() === '' ? least : Math.min(least, indentOf(line))),
    Infinity,
  );
  return [first, ...rest.map((line) => outdent(line, shared))];
}

export interface ListMarker {
  indent: number;
  ordered: boolean;
  start: number;
  text: string;
}

export function listMarker(line: string): ListMarker | null {
  const [marker, number] = LIST_MARKER.exec(line) ?? [];
  if (marker === undefined) return null;
  const text = line.slice(marker.length);
  return { indent: indentOf(line), ordered: number !== undefined, start: Number(number ?? 1), text };
}

/** The lines from the beginning of a text, one by one, since most readers want but a few. */
export function* linesOf(text: string): Generator<string> {
  for (let from = 0; from < text.length;) {
    const end = text.indexOf('\n', from);
    yield text.slice(from, end < 0 ? undefined : end);
    from = end < 0 ? text.length : end + 1;
  }
}
