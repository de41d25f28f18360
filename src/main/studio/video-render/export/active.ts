// The exports that run now, and stopping them.

const aborts = new Map<string, () => void>();

/** Those that still have something to clean up. */
const unfinished = new Set<Promise<unknown>>();

/** Returns how the export leaves the list, which comes before its clean-up. */
export function enterActive(id: string, abort: () => void, ended: Promise<unknown>): () => void {
  aborts.set(id, abort);
  unfinished.add(ended);
  void ended.finally(() => unfinished.delete(ended));
  return () => {
    if (aborts.get(id) === abort) aborts.delete(id);
  };
}

/** For the quit: nothing of an export may stay behind. */
export async function stopVideoRender(): Promise<void> {
  for (const abort of Array.from(aborts.values())) abort();
  await Promise.all(unfinished);
}
