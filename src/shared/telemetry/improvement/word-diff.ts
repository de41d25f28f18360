// Where two lists of words differ, letter case and punctuation aside.
import { lettersAndDigits } from '../../text/letters.ts';

/** Above this the table would cost more than the answer is worth. */
const MAX_WORD_PAIRS = 250_000;

export interface Hunk {
  from: string[];
  to: string[];
}

/** Gives the length of the longest common subsequence of the suffixes that begin at two positions. */
export function commonLengths(
  first: readonly string[],
  second: readonly string[],
): (inFirst: number, inSecond: number) => number {
  const width = second.length + 1;
  const table = new Uint16Array((first.length + 1) * width);
  const at = (row: number, column: number) => table[row * width + column] ?? 0;
  for (let row = first.length - 1; row >= 0; row--)
    for (let column = second.length - 1; column >= 0; column--)
      table[row * width + column] =
        first[row] === second[column]
          ? at(row + 1, column + 1) + 1
          : Math.max(at(row + 1, column), at(row, column + 1));
  return at;
}

export function wordDiff(before: readonly string[], after: readonly string[]): Hunk[] {
  if (before.length * after.length > MAX_WORD_PAIRS) return [{ from: [...before], to: [...after] }];
  const bareBefore = before.map(lettersAndDigits);
  const bareAfter = after.map(lettersAndDigits);
  const common = commonLengths(bareBefore, bareAfter);

  let open: Hunk = { from: [], to: [] };
  const hunks = [open];
  let row = 0;
  let column = 0;
  while (row < before.length || column < after.length) {
    if (bareBefore[row] === bareAfter[column]) {
      open = { from: [], to: [] };
      hunks.push(open);
      row++;
      column++;
    } else if (
      column < after.length &&
      (row === before.length || common(row, column + 1) >= common(row + 1, column))
    ) {
      open.to.push(after[column++] ?? '');
    } else {
      open.from.push(before[row++] ?? '');
    }
  }
  return hunks.filter(({ from, to }) => from.length + to.length > 0);
}
