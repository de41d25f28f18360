// Joins lines that were wrapped in the middle of a sentence, as in text copied from an e-mail or a PDF.
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

const CLOSER = /["')\]”’]/;
/** A list item, a quotation, a heading or a table row. */
const STRUCTURAL = /^\s*(?:[-*+>#|•–—]|\d+[.)]|[A-Za-z][.)]\s)/;
const CONTINUATION = /^\s*[a-z("'“‘]/;
const BROKEN_WORD = /[a-z]-$/;
/** Lines of fewer are those of a list: "milk", "two eggs". */
const FEWEST_WORDS = 4;

function indentOf(line: string): number {
  return line.search(/[^ \t]/);
}

function continues(previous: string, line: string): boolean {
  return (
    splitWords(previous).length >= FEWEST_WORDS &&
    // "Things to buy today", "milk"
    (splitWords(line).length > 1 || /[.!?]$/.test(line)) &&
    CONTINUATION.test(line) &&
    !/[.!?:;]$/.test(trimEndOf(previous, CLOSER)) &&
    !STRUCTURAL.test(previous) &&
    !STRUCTURAL.test(line) &&
    indentOf(previous) === indentOf(line)
  );
}

export function unwrapLines(text: string): { text: string; joined: number } {
  const lines = text.split('\n').map((line) => line.trimEnd());
  const wrapped = lines.map((line, index) => continues(lines[index - 1] ?? '', line));
  const pieces = lines.map((line, index) => {
    const piece = wrapped[index] ? line.trimStart() : line;
    if (!wrapped[index + 1]) return `${piece}\n`;
    return BROKEN_WORD.test(piece) ? piece.slice(0, -1) : `${piece} `;
  });
  return { text: pieces.join('').slice(0, -1), joined: wrapped.filter(Boolean).length };
}
