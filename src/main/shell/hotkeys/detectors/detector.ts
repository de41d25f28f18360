// What the press detectors share: their shape, and the timer of a key that is held.
import type { Timer } from '../../../../shared/basics/time.ts';
import type { KeyEvent } from '../events.ts';

/** A key that seems held for this long has lost its key-up. */
export const STUCK_AFTER_MS = 120_000;

export interface Detector {
  keydown(event: KeyEvent): void;
  keyup(event: KeyEvent): void;
  /** Forgets the press under way, without a report. */
  reset(): void;
  /** The key is down, and this detector has taken it for a hold. */
  isHolding?(): boolean;
  /** The key types while it is held. */
  letter?: number;
}

/** One timer at a time: setting it again replaces the one before. */
export function createAlarm() {
  let timer: Timer | undefined;
  return {
    set(ms: number, ring: () => void): void {
      clearTimeout(timer);
      timer = setTimeout(ring, ms);
    },
    clear: () => clearTimeout(timer),
  };
}
