// Tells a new press of a key from the auto-repeats of one that is still held.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';

/** A held key repeats far more often than this. */
const REPEAT_GRACE_MS = 1500;

export interface KeyPress {
  downAt: number;
  lastAt: number;
}

/** Null for an auto-repeat of `previous`. */
export function beginKeyPress(previous: KeyPress | undefined, label: string): KeyPress | null {
  const now = Date.now();
  if (previous && now - previous.lastAt <= REPEAT_GRACE_MS) {
    previous.lastAt = now;
    return null;
  }
  if (previous) {
    const seconds = Math.round((now - previous.lastAt) / SECOND_MS);
    logger('hotkey').warn(
      `clearing a stale ${label} key-down (last seen ${seconds}s ago) — the key-up was probably missed`,
    );
  }
  return { downAt: now, lastAt: now };
}
