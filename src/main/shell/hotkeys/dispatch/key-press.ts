// Tells a new press of a key from the auto-repeats of one that is still held.
import { asNumber } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import type { KeyEvent } from '../events.ts';

/** A held key repeats far more often than this. */
export const REPEAT_GRACE_MS = 1500;

/** Both as `timeOf` tells them, so only their difference means something. */
export interface KeyPress {
  downAt: number;
  lastAt: number;
}

/** When the key moved. While the program is busy it hears of that late, and of many keys at once. */
export function timeOf({ time }: KeyEvent): number {
  return asNumber(time, Date.now());
}

export function heldMs({ downAt, lastAt }: KeyPress): number {
  return lastAt - downAt;
}

export function isRepeatOf(previous: KeyPress | undefined, event: KeyEvent): boolean {
  return previous !== undefined && timeOf(event) - previous.lastAt <= REPEAT_GRACE_MS;
}

/** Null for an auto-repeat of `previous`. */
export function beginKeyPress(
  previous: KeyPress | undefined,
  label: string,
  event: KeyEvent,
): KeyPress | null {
  const now = timeOf(event);
  if (previous && isRepeatOf(previous, event)) {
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
