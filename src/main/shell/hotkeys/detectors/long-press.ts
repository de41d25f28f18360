// A letter key held down. The hold is seen on an auto-repeat, so the letters typed so far can be counted.
import { createAlarm, STUCK_AFTER_MS, type Detector } from './detector.ts';

const DEFAULT_HOLD_MS = 600;

export interface LongPressOptions {
  keycode: number;
  holdMs?: number;
  /** `count` is how many letters the key has typed into the focused program. */
  onHold(count: number): void;
  /** `ms` counts from the hold, and `count` from the first letter. */
  onRelease?(ms: number, count: number): void;
  onStuck?(ms: number, count: number): void;
}

interface Press {
  downAt: number;
  count: number;
  /** Another key joined in, so this is typing or a shortcut. */
  spoiled: boolean;
  heldAt?: number;
}

export function createLongPressDetector(options: LongPressOptions): Detector {
  const { keycode, holdMs = DEFAULT_HOLD_MS } = options;
  const stuckAlarm = createAlarm();
  let press: Press | undefined;

  function reset(): void {
    press = undefined;
    stuckAlarm.clear();
  }

  function repeat(held: Press): void {
    held.count++;
    if (held.heldAt !== undefined || held.spoiled || Date.now() - held.downAt < holdMs) return;
    held.heldAt = Date.now();
    stuckAlarm.set(STUCK_AFTER_MS, () => {
      reset();
      options.onStuck?.(Date.now() - held.downAt, held.count);
    });
    options.onHold(held.count);
  }

  return {
    keydown(event) {
      if (event.keycode !== keycode || event.ctrlKey || event.altKey || event.metaKey) {
        if (press) press.spoiled = true;
      } else if (press) {
        repeat(press);
      } else {
        press = { downAt: Date.now(), count: 1, spoiled: false };
      }
    },
    keyup(event) {
      if (event.keycode !== keycode) return;
      const { heldAt, count = 0 } = press ?? {};
      reset();
      if (heldAt !== undefined) options.onRelease?.(Date.now() - heldAt, count);
    },
    isHolding: () => press?.heldAt !== undefined,
    letter: keycode,
    reset,
  };
}
