/** How much two pictures differ: the mean over their grey levels, as far as both go. */
export function frameDifference(one: ArrayLike<number>, other: ArrayLike<number>): number {
  const length = Math.min(one.length, other.length);
  let sum = 0;
  for (let at = 0; at < length; at++) sum += Math.abs((one[at] ?? 0) - (other[at] ?? 0));
  return length > 0 ? sum / length : 0;
}
