// How a finished run's answer is shown on the closed card, and when it needs the open one.
import type { AgentRun } from '../../../shared/agent/run.ts';
import { inOneLine, markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { cutText } from '../../../shared/text/cut.ts';

/** What the closed card has room for. */
export const BRIEF_CHARS = 320;
const MOST_SENTENCES = 3;
const LONGEST_PROSE = 280;
/** After closing marks. A dot inside "3.5" or "notes.txt" ends no sentence. */
const SENTENCE_END = /[.!?؟]["'”’»)\]]*(?=\s)|。/g;
/** Rows that mean nothing on one line. */
const TABLE_ROW = /^\s*\|.*\|\s*$/m;

/** What is left of a list in plain text. */
const LIST_ITEM = /^(?:-|\d+\.) /;
/** The closed card shows one more. */
const MAX_LINES = 8;

/** A line that ends without one is a heading, an address or a message: it would run into the next. */
const ENDS_SENTENCE = /[.!?؟:：…。؛;,،]["'”’»)\]]*$/;

/** The paragraphs one after the other, and each item of a list on a line of its own. */
function inFewLines(answer: string): string {
  const lines = markdownToPlain(answer)
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const rows: string[][] = [];
  for (const [at, line] of lines.entries()) {
    const before = lines[at - 1] ?? '';
    const goesOn = ENDS_SENTENCE.test(before) && ![line, before].some((each) => LIST_ITEM.test(each));
    if (goesOn) rows.at(-1)?.push(line);
    else rows.push([line]);
  }
  return rows.map((row) => inOneLine(row.join('\n'))).join('\n');
}

/** An answer that says too much, or in too many columns, to be told in a few lines. */
export function needsOpenCard({ result, error }: AgentRun): boolean {
  const answer = result || error || '';
  const text = inFewLines(answer);
  return TABLE_ROW.test(answer) || text.length > BRIEF_CHARS || text.split('\n').length > MAX_LINES;
}

/** The first sentences, or what fits of them. A list is shown as one. Empty when it would say no more than the status line. */
export function briefAnswer(answer: string, statusLine: string): string {
  const text = inFewLines(answer);
  if (text.length <= statusLine.length) return '';
  if (!text.includes('\n')) {
    const end = [...text.matchAll(SENTENCE_END)][MOST_SENTENCES - 1];
    const start = end ? text.slice(0, end.index + end[0].length) : text;
    return start.length > LONGEST_PROSE ? `${cutText(start, LONGEST_PROSE - 3).trimEnd()}…` : start;
  }
  if (text.length <= BRIEF_CHARS) return text;
  const start = cutText(text, BRIEF_CHARS - 1);
  const end = [...start.matchAll(SENTENCE_END)].at(-1);
  return `${(end ? start.slice(0, end.index + end[0].length) : start).trimEnd()} …`;
}
