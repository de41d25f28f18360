// Names the handlers that keep the one main thread from the keyboard hook, the timers and the other pages.
import { logger } from '../log/logger.ts';

const log = logger('slow-ipc');

const SLOW_MS = 120;

/** Measures up to the handler's return, which for an asynchronous one is its first wait. */
export function timeHandler<T>(channel: string, run: () => T): T {
  const startedAt = performance.now();
  try {
    return run();
  } finally {
    const heldMs = performance.now() - startedAt;
    if (heldMs >= SLOW_MS) log.warn(`${channel} held the main thread for ${Math.round(heldMs)}ms`);
  }
}
