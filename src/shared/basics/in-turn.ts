// Jobs that must not overlap.

export type InTurn = <T>(job: () => T | Promise<T>) => Promise<T>;

/** A queue that runs its jobs in the order they came. A failure reaches its own caller, and holds up no later job. */
export function oneAtATime(): InTurn {
  let last: Promise<unknown> = Promise.resolve();
  return (job) => {
    const result = last.then(job);
    last = result.catch(() => {});
    return result;
  };
}
