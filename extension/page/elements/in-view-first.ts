// A page can have thousands of controls. This chooses the ones worth listing.

/** At most `limit` items in their own order, those in view before any other. */
export function preferInView<T>(items: readonly T[], limit: number, inView: (item: T) => boolean): T[] {
  const { seen = [], unseen = [] } = Object.groupBy(items, (item) => (inView(item) ? 'seen' : 'unseen'));
  const kept = new Set([...seen, ...unseen].slice(0, limit));
  return items.filter((item) => kept.has(item));
}
