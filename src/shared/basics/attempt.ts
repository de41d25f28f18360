// Work whose failure is of no consequence. None of these waits: a promise that rejects is not caught here.

/** What `work` gives, or `fallback` when it throws. */
export function orElse<T, F>(work: () => T, fallback: F): T | F {
  try {
    return work();
  } catch {
    return fallback;
  }
}

/** As `orElse`, and also `fallback` when `work` has no answer, as with an empty slot. */
export function answerOr<T>(work: () => T | undefined, fallback: T): T {
  return orElse(work, fallback) ?? fallback;
}

/** Runs `work`, and carries on in silence when it throws. */
export function bestEffort(work: () => void): void {
  orElse(work, undefined);
}
