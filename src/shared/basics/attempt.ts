// Work whose failure is of no consequence. Neither function waits: a promise that rejects is not caught here.

/** What `work` gives, or `fallback` when it throws. */
export function orElse<T, F>(work: () => T, fallback: F): T | F {
  try {
    return work();
  } catch {
    return fallback;
  }
}

/** Runs `work`, and carries on in silence when it throws. */
export function bestEffort(work: () => void): void {
  orElse(work, undefined);
}
