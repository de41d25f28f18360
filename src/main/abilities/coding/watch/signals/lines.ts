// The lines of a terminal's output that mean something.
import { MARKER } from '../../launch/script-facts.ts';

/** What coding agents draw around their text. */
const EDGES = /[\s│┃|╭╰╮╯─━]/;

/** By hand, since a pattern for the end would look at a long run of spaces once from each of them. */
function withoutFrame(line: string): string {
  let [start, end] = [0, line.length];
  while (start < end && EDGES.test(line.charAt(start))) start++;
  while (end > start && EDGES.test(line.charAt(end - 1))) end--;
  return line.slice(start, end);
}

export function lastLines(text: string, count: number): string[] {
  const lines: string[] = [];
  for (const written of text.split(/\r\n?|\n/).toReversed()) {
    if (lines.length === count) break;
    const line = withoutFrame(written);
    if (line && !line.startsWith(MARKER)) lines.push(line);
  }
  return lines.reverse();
}
