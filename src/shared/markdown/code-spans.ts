// Finds code spans, which end at the next run of as many backticks.
import { forwardSearch } from './closers.ts';

/** For the end of each run of backticks, the length of the longest run after it. */
function longestRunsAfter(text: string): Map<number, number> {
  const longestAfter = new Map<number, number>();
  let longest = 0;
  for (const run of [...text.matchAll(/`+/g)].reverse()) {
    longestAfter.set(run.index + run[0].length, longest);
    longest = Math.max(longest, run[0].length);
  }
  return longestAfter;
}

/** Gives the code whose first backtick stands at a position. Positions must be asked for in rising order. */
export function codeReader(text: string): (position: number) => { code: string; end: number } | null {
  const runEnd = forwardSearch(text, /[^`]|$/g);
  const longestAfter = longestRunsAfter(text);
  return (position) => {
    const from = runEnd(position);
    const length = from - position;
    if (length > (longestAfter.get(from) ?? 0)) return null;
    const close = text.indexOf('`'.repeat(length), from);
    return { code: text.slice(from, close), end: close + length };
  };
}
