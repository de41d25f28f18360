// In a line from right to left, browsers draw the groups of "0100 555 0172" one by one, from the right, unless the page holds them
// together. pdf.js makes one run of them, as they lie, which nobody dials. What the page draws in one piece stays whole.
import type { PdfTextItem } from './lines.ts';

const IN_GROUPS = /^[^\p{L}]*\p{N}[^\p{L}]* [^\p{L}]*\p{N}[^\p{L}]*$/u;

/** Each such group as a run of its own, so that it is read as its line is. `drawn` are the pieces that the page draws. */
export function withGroupsApart(runs: readonly PdfTextItem[], drawn: readonly string[]): PdfTextItem[] {
  const pieces = new Set(drawn.map((piece) => piece.trim()));
  return runs.flatMap((run) => {
    const groups = run.str.split(/( +)/);
    const areApart =
      IN_GROUPS.test(run.str) && groups.every((group, at) => at % 2 === 1 || pieces.has(group));
    if (!areApart) return run;
    const letter = run.w / run.str.length;
    let { x } = run;
    return groups.flatMap((str, at) => {
      const group = { ...run, str, x, w: str.length * letter };
      x += group.w;
      return at % 2 === 0 && str ? group : [];
    });
  });
}
