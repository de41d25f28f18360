// Gives each row a column of its own at the least total cost, by the method of Kuhn and Munkres.

/** A forbidden pair costs more than anything that is allowed. */
function fillerCost(costs: readonly (readonly number[])[]): number {
  const finite = costs.flat().filter(Number.isFinite).map(Math.abs);
  return 4 * finite.reduce((highest, cost) => Math.max(highest, cost), 0) + 1;
}

/** For each row its column, or -1. Rows may differ in length, and a cost that is missing or not finite is forbidden. */
export function hungarian(costs: readonly (readonly number[])[]): number[] {
  const size = costs.reduce((longest, row) => Math.max(longest, row.length), costs.length);
  const filler = fillerCost(costs);
  const isAllowed = (row: number, column: number) => Number.isFinite(costs[row]?.[column]);
  const costOf = (row: number, column: number) =>
    isAllowed(row, column) ? (costs[row]?.[column] ?? filler) : filler;

  // Rows and columns count from 1: column 0 holds the row that is being placed.
  const rowPotentials = new Float64Array(size + 1);
  const columnPotentials = new Float64Array(size + 1);
  const rowIn = new Int32Array(size + 1);
  for (let placed = 1; placed <= size; placed++) {
    rowIn[0] = placed;
    const slacks = new Float64Array(size + 1).fill(Infinity);
    const cameFrom = new Int32Array(size + 1);
    const isVisited = new Uint8Array(size + 1);
    let column = 0;
    do {
      isVisited[column] = 1;
      const row = rowIn[column] ?? 0;
      let [nearest, least] = [0, Infinity];
      for (let next = 1; next <= size; next++) {
        if (isVisited[next]) continue;
        const slack = costOf(row - 1, next - 1) - (rowPotentials[row] ?? 0) - (columnPotentials[next] ?? 0);
        if (slack < (slacks[next] ?? Infinity)) {
          slacks[next] = slack;
          cameFrom[next] = column;
        }
        if ((slacks[next] ?? Infinity) < least) [nearest, least] = [next, slacks[next] ?? Infinity];
      }
      for (let each = 0; each <= size; each++) {
        if (isVisited[each]) {
          const own = rowIn[each] ?? 0;
          rowPotentials[own] = (rowPotentials[own] ?? 0) + least;
          columnPotentials[each] = (columnPotentials[each] ?? 0) - least;
        } else slacks[each] = (slacks[each] ?? Infinity) - least;
      }
      column = nearest;
    } while (rowIn[column] !== 0);
    while (column !== 0) {
      const before = cameFrom[column] ?? 0;
      rowIn[column] = rowIn[before] ?? 0;
      column = before;
    }
  }
  const columns = costs.map(() => -1);
  for (let column = 1; column <= size; column++) {
    const row = (rowIn[column] ?? 0) - 1;
    if (isAllowed(row, column - 1)) columns[row] = column - 1;
  }
  return columns;
}
