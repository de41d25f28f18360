// Telling a page that is short from one that has not been built yet.

const SETTLE_MIN_MS = 4000;
const SETTLE_STABLE_MS = 3000;

export interface ReadSample {
  /** Since the reading began. */
  at: number;
  chars: number;
}

/** The samples are in order of time. An empty page never settles. */
export function settledShort(samples: readonly ReadSample[]): boolean {
  const last = samples.at(-1);
  if (!last || last.chars === 0 || last.at < SETTLE_MIN_MS) return false;
  const stableSince = samples[samples.findLastIndex(({ chars }) => chars !== last.chars) + 1] ?? last;
  return last.at - stableSince.at >= SETTLE_STABLE_MS;
}
