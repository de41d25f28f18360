// Small arithmetic that many features share.

export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, value));
}

export function sum(values: Iterable<number>): number {
  let total = 0;
  for (const value of values) total += value;
  return total;
}

export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}

/** The upper of the two middle values of an even count; 0 for none. */
export function upperMedian(values: readonly number[]): number {
  return values.toSorted((first, second) => first - second)[Math.floor(values.length / 2)] ?? 0;
}

/** The greatest number that divides both. */
export function greatestDivisor(one: number, other: number): number {
  return other === 0 ? one : greatestDivisor(other, one % other);
}

/** The length of the longest row; 0 without any. There can be more rows than `Math.max` takes. */
export function widthOfRows(rows: readonly { length: number }[]): number {
  return rows.reduce((widest, { length }) => Math.max(widest, length), 0);
}

/** Where `value` belongs in an ascending list: before the first that is not less. */
export function placeIn(ascending: readonly number[], value: number): number {
  let [low, high] = [0, ascending.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if ((ascending[middle] ?? 0) < value) low = middle + 1;
    else high = middle;
  }
  return low;
}
