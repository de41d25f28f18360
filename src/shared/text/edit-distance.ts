// Levenshtein distance, over characters or over any other list.

export function editDistance<T>(from: ArrayLike<T>, to: ArrayLike<T>): number {
  const row = Uint32Array.from({ length: to.length + 1 }, (_, column) => column);
  for (let line = 1; line <= from.length; line++) {
    let diagonal = line - 1;
    let left = line;
    for (let column = 1; column <= to.length; column++) {
      const above = row[column] ?? 0;
      const substitution = diagonal + (from[line - 1] === to[column - 1] ? 0 : 1);
      left = Math.min(substitution, above + 1, left + 1);
      row[column] = left;
      diagonal = above;
    }
    row[0] = line;
  }
  return row[to.length] ?? 0;
}
