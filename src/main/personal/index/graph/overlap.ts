// How much two sets of words have in common.

export function sharedWords(first: ReadonlySet<string>, second: ReadonlySet<string>): number {
  return first.intersection(second).size;
}

/** The share of all their words that both have; 0 for two empty sets. */
export function wordJaccard(first: ReadonlySet<string>, second: ReadonlySet<string>): number {
  const shared = sharedWords(first, second);
  return shared && shared / (first.size + second.size - shared);
}
