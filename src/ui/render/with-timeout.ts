// A time limit for what the browser may never answer.

/** Settles like `work`, or fails with `message` when `ms` have passed first. */
export async function withTimeout<T>(work: Promise<T>, ms: number, message: string): Promise<T> {
  const { promise: late, reject } = Promise.withResolvers<never>();
  const timer = setTimeout(() => reject(new Error(message)), ms);
  try {
    return await Promise.race([work, late]);
  } finally {
    clearTimeout(timer);
  }
}
