// A page can have thousands of controls. This puts first what the person is looking at.

/** `over` the page lie dialogs, banners and bars that stay when it scrolls. */
export type Sight = 'over' | 'inView' | 'away';

const ORDER: readonly Sight[] = ['over', 'inView', 'away'];

/** At most `limit` items, in their own order among those that are seen alike. */
export function seenFirst<T extends { sight: Sight }>(items: readonly T[], limit: number): T[] {
  return ORDER.flatMap((sight) => items.filter((item) => item.sight === sight)).slice(0, limit);
}
