// A modifier held on its own.
import { createAlarm, STUCK_AFTER_MS, type Detector } from './detector.ts';

const DEFAULT_MODIFIER_HOLD_MS = 350;
/** A key this soon after the hold means that the user was only slow to finish a shortcut. */
const CHORD_GRACE_MS = 600;

export interface ModifierHoldOptions {
  keycodes: readonly number[];
  holdMs?: number;
  isBusy(): boolean;
  onHold(): void;
  /** `ms` counts from the hold. */
  onRelease(ms: number): void;
  /** The hold turned out to be the start of a shortcut. */
  onChord(): void;
  onStuck?(ms: number): void;
}

export interface ModifierHold extends Detector {
  /** A mouse press or a turn of the wheel. */
  interrupt(): void;
}

export function createModifierHold(options: ModifierHoldOptions): ModifierHold {
  const { keycodes, holdMs = DEFAULT_MODIFIER_HOLD_MS } = options;
  const alarm = createAlarm();
  let phase: 'up' | 'waiting' | 'holding' | 'spoiled' = 'up';
  let heldAt = 0;

  function enter(next: 'up' | 'spoiled'): void {
    phase = next;
    alarm.clear();
  }

  function press(): void {
    if (options.isBusy()) return enter('spoiled');
    phase = 'waiting';
    alarm.set(holdMs, hold);
  }

  function hold(): void {
    if (options.isBusy()) return enter('spoiled');
    phase = 'holding';
    heldAt = Date.now();
    alarm.set(STUCK_AFTER_MS, () => {
      enter('up');
      options.onStuck?.(Date.now() - heldAt);
    });
    options.onHold();
  }

  function interrupt(): void {
    if (phase === 'waiting') enter('spoiled');
  }

  return {
    keydown({ keycode }) {
      if (keycodes.includes(keycode)) {
        if (phase === 'up') press();
      } else if (phase === 'holding' && Date.now() - heldAt <= CHORD_GRACE_MS) {
        enter('spoiled');
        options.onChord();
      } else {
        interrupt();
      }
    },
    keyup({ keycode }) {
      if (!keycodes.includes(keycode)) return;
      const wasHolding = phase === 'holding';
      enter('up');
      if (wasHolding) options.onRelease(Date.now() - heldAt);
    },
    interrupt,
    isHolding: () => phase === 'holding',
    reset: () => enter('up'),
  };
}
