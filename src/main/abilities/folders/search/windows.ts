// Cuts from a found stretch of an item's file the lines that answer a question best.
import { sum } from '../../../../shared/basics/numbers.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { frontMatterEnd, markedLabel } from '../store/item-file.ts';
import type { FolderPart } from '../store/manifest.ts';
import { partAtLine } from '../store/read-part.ts';

const SNIPPET_CHARS = 700;
const LINES_AROUND = 2;
const TERM_SCORE = 4;

interface Segment {
  part: number;
  text: string;
}

/** The parts that a chunk runs through. What stands before the first part is left out. */
export function segmentsOf(text: string, firstLine: number, parts: readonly FolderPart[]): Segment[] {
  const firstPart = parts[0]?.line ?? 1;
  const segments: { part: number; lines: string[] }[] = [];
  for (const [index, line] of text.split('\n').entries()) {
    const number = firstLine + index;
    if (number < firstPart) continue;
    const part = partAtLine(parts, number);
    const open = segments.at(-1);
    if (open?.part === part) open.lines.push(line);
    else segments.push({ part, lines: [line] });
  }
  return segments.map(({ part, lines }) => ({ part, text: lines.join('\n') }));
}

/** The line with the most of the terms in and around it, or -1. */
function bestLine(lines: readonly string[], terms: readonly string[]): { line: number; score: number } {
  const found = lines.map((line) => {
    const folded = searchForm(line);
    return terms.filter((term) => folded.includes(term));
  });
  const best = { line: -1, score: 0 };
  for (const [line, own] of found.entries()) {
    if (own.length === 0) continue;
    const around = found.slice(Math.max(0, line - LINES_AROUND), line + LINES_AROUND + 1);
    const score = TERM_SCORE * new Set(around.flat()).size + sum(around.map(({ length }) => length));
    if (score > best.score) Object.assign(best, { line, score });
  }
  return best;
}

export function bestWindow(text: string, terms: readonly string[]): { text: string; score: number } {
  const lines = text.split('\n');
  const { line, score } = bestLine(lines, terms);
  if (text.length <= SNIPPET_CHARS) return { text: text.trim(), score };

  const best = Math.max(0, line);
  let start = Math.max(0, best - LINES_AROUND);
  while (start < best && lines.slice(start, best + 1).join('\n').length > SNIPPET_CHARS / 2) start++;
  const taken: string[] = [];
  let size = 0;
  for (const next of lines.slice(start)) {
    if (size + next.length > SNIPPET_CHARS) break;
    taken.push(next);
    size += next.length + 1;
  }
  if (taken.length === 0) return { text: cutText(lines[best] ?? '', SNIPPET_CHARS), score };
  return { text: taken.join('\n').trim(), score };
}

/** Without what only the store needs: the front matter and the markers. */
export function clean(text: string): string {
  const lines = text.slice(frontMatterEnd(text)).split('\n');
  return lines
    .filter((line) => markedLabel(line) === undefined)
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
