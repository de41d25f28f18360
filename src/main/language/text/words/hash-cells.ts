// The order in which a hash's cells are searched, in the word tables that lie in typed arrays.

/** Where a search begins in a table whose length is a power of two. The high bits are the well-mixed ones. */
export function firstCell(hash: number, table: Int32Array): number {
  return (hash ^ (hash >>> 15)) & (table.length - 1);
}

export function nextCell(cell: number, table: Int32Array): number {
  return (cell + 1) & (table.length - 1);
}
