// How a finished run's answer is shown on the closed card. The open one has all of it.
import { inOneLine, markdownToPlain } from '../../../shared/markdown/plain-text.ts';
import { cutText } from '../../../shared/text/cut.ts';

/** What the closed card has room for. */
export const BRIEF_CHARS = 320;
const MOST_SENTENCES = 3;
const LONGEST_PROSE = 280;
/** After closing marks, or where a line ends. A dot inside "3.5" or "notes.txt" ends no sentence. */
const SENTENCE_END = /[.!?؟]["'”’»)\]]*(?=\s)|。|(?=\n)/g;

/** What is left of a list or a table in plain text. */
const ROW = /^(?:-|\d+\.) |\t/;

/** A line that ends without one is a heading, an address or a message: it would run into the next. */
const ENDS_SENTENCE = /[.!?؟:：…。؛;,،]["'”’»)\]]*$/;

/** The paragraphs one after the other, and each item of a list and row of a table on a line of its own. */
function inFewLines(answer: string): string {
  const lines = markdownToPlain(answer)
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const rows: string[][] = [];
  for (const [at, line] of lines.entries()) {
    const before = lines[at - 1] ?? '';
    const goesOn = ENDS_SENTENCE.test(before) && ![line, before].some((each) => ROW.test(each));
    if (goesOn) rows.at(-1)?.push(line);
    else rows.push([line]);
  }
  return rows.map((row) => inOneLine(row.join('\n'))).join('\n');
}

/**
 * The first sentences, or what fits of them, with "…" where there is more. A list is shown as one. Empty when it would say
 * no more than the status line.
 */
export function briefAnswer(answer: string, statusLine: string): string {
  const text = inFewLines(answer);
  if (text.length <= statusLine.length) return '';
  if (!text.includes('\n')) {
    const end = [...text.matchAll(SENTENCE_END)][MOST_SENTENCES - 1];
    const start = end ? text.slice(0, end.index + end[0].length) : text;
    if (start.length > LONGEST_PROSE) return `${cutText(start, LONGEST_PROSE - 3).trimEnd()}…`;
    return start.length < text.length ? `${start} …` : start;
  }
  if (text.length <= BRIEF_CHARS) return text;
  const start = cutText(text, BRIEF_CHARS - 1);
  const end = [...start.matchAll(SENTENCE_END)].at(-1);
  return `${(end ? start.slice(0, end.index + end[0].length) : start).trimEnd()} …`;
}
