// Waiting inside a tool, where being stopped is an answer and not an exception.
import { sleep } from '../../../shared/basics/time.ts';

/** Resolves after `ms`, or at once when the signal fires. */
export function pause(ms: number, signal?: AbortSignal): Promise<void> {
  return sleep(ms, signal).catch(() => {});
}
