// Pairs the words that were said with the words of the answer, by their longest common subsequence.

/** An index into the first list and the index of its equal in the second. */
export type Pair = readonly [said: number, answer: number];

/** Comparing numbers keeps the quadratic table cheap. */
function numbered(items: Iterable<string>, ids: Map<string, number>): Int32Array {
  return Int32Array.from(items, (item) => {
    if (!ids.has(item)) ids.set(item, ids.size);
    return ids.get(item) ?? 0;
  });
}

/** Each cell holds the length of the longest common subsequence of the suffixes that start there. */
function suffixTable(said: Int32Array, answer: Int32Array): Uint16Array {
  const width = answer.length + 1;
  const table = new Uint16Array((said.length + 1) * width);
  for (let row = said.length - 1; row >= 0; row--) {
    const word = said[row];
    const below = (row + 1) * width;
    let right = 0;
    for (let column = answer.length - 1; column >= 0; column--) {
      right =
        word === answer[column]
          ? (table[below + column + 1] ?? 0) + 1
          : Math.max(table[below + column] ?? 0, right);
      table[below - width + column] = right;
    }
  }
  return table;
}

export function align(saidItems: Iterable<string>, answerItems: Iterable<string>): Pair[] {
  const ids = new Map<string, number>();
  const said = numbered(saidItems, ids);
  const answer = numbered(answerItems, ids);
  const table = suffixTable(said, answer);
  const remaining = (row: number, column: number) => table[row * (answer.length + 1) + column] ?? 0;

  const pairs: Pair[] = [];
  let row = 0;
  let column = 0;
  while (row < said.length && column < answer.length) {
    if (said[row] === answer[column]) pairs.push([row++, column++]);
    else if (remaining(row + 1, column) >= remaining(row, column + 1)) row++;
    else column++;
  }
  return pairs;
}
