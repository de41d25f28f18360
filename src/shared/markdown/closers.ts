// Finds where an inline marker closes. Every search remembers its answer, so that a text full of markers that
// never close is still read once, not once for each of them.

type Search = (from: number) => number;

/** The next match of `pattern` at or after a position, or -1. Positions must be asked for in rising order. */
export function forwardSearch(text: string, pattern: RegExp): Search {
  let found: number | undefined;
  return (from) => {
    if (found === undefined || (found !== -1 && found < from)) {
      pattern.lastIndex = from;
      found = pattern.exec(text)?.index ?? -1;
    }
    return found;
  };
}

/** A closer follows something other than white space, and a single one has no twin on either side. */
const CLOSERS = {
  '**': /(?<=\S)\*\*/g,
  __: /(?<=\S)__/g,
  '~~': /(?<=\S)~~/g,
  '==': /(?<=\S)==/g,
  '*': /(?<=[^\s*])\*(?!\*)/g,
  _: /(?<=[^\s_])_(?!_)/g,
};

export type Marker = keyof typeof CLOSERS;

/** Gives the position at which `marker` closes the text that begins at `start`, or -1. No span crosses a blank line. */
export function closerSearch(text: string): (marker: Marker, start: number) => number {
  const searches: Partial<Record<Marker, { closer: Search; blankLine: Search }>> = {};
  return function findClose(marker, start) {
    const search = (searches[marker] ??= {
      closer: forwardSearch(text, CLOSERS[marker]),
      blankLine: forwardSearch(text, /\n\n/g),
    });
    const close = search.closer(start + 1);
    const blankLine = search.blankLine(start);
    return blankLine !== -1 && blankLine < close ? -1 : close;
  };
}
