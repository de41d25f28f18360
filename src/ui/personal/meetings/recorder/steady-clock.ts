// Tells the time on a meeting's clock, which goes on when the date is set back. It is read many times a second.

export function steadyClock(startsAt: number): () => number {
  let passed = startsAt;
  let readAt = Date.now();
  return () => {
    const now = Date.now();
    passed += Math.max(0, now - readAt);
    readAt = now;
    return Math.round(passed);
  };
}
