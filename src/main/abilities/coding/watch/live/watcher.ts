// The one watcher of the running program.
import type { JobWatcher } from '../job-watcher.ts';

let current: JobWatcher | undefined;

/** Undefined while no jobs are watched. */
export function watcher(): JobWatcher | undefined {
  return current;
}

export function setWatcher(next: JobWatcher | undefined): void {
  current = next;
}
