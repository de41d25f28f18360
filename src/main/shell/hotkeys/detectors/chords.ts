// Shortcuts of modifiers alone. With Ctrl held, a tap of Shift is "toggle" and a second one "handsfree"; two taps
// of Ctrl are "toggle" too.
import type { Modifier } from '../../../../shared/hotkeys/chord.ts';
import { anyModifier, type KeyEvent } from '../events.ts';
import type { Detector } from './detector.ts';

const DOUBLE_TAP_MS = 450;
const LONGEST_TAP_MS = 900;

interface ChordState {
  /** Another key took part, so the modifiers belong to that key's shortcut. */
  dirty?: boolean;
  ctrlAlone?: boolean;
  ctrlDownAt?: number;
  shiftDownAt?: number;
  lastChordAt?: number;
  lastCtrlTapAt?: number;
}

export function createChordDetector(
  emit: (chord: 'toggle' | 'handsfree') => void,
  keys: Record<Modifier, readonly number[]>,
): Detector {
  let state: ChordState = {};
  const within = (ms: number, since: number | undefined) => since !== undefined && Date.now() - since <= ms;

  function shiftUp(event: KeyEvent): void {
    const wasTap = within(LONGEST_TAP_MS, state.shiftDownAt);
    state.shiftDownAt = undefined;
    if (!wasTap || state.dirty || state.ctrlDownAt === undefined || event.altKey || event.metaKey) return;
    const isSecond = within(DOUBLE_TAP_MS, state.lastChordAt);
    state.lastChordAt = isSecond ? undefined : Date.now();
    emit(isSecond ? 'handsfree' : 'toggle');
  }

  function ctrlUp(event: KeyEvent): void {
    const wasAlone = state.ctrlAlone && !state.dirty && !event.altKey && !event.metaKey && !event.shiftKey;
    const wasTap = wasAlone && within(LONGEST_TAP_MS, state.ctrlDownAt);
    const isSecond = wasTap && within(DOUBLE_TAP_MS, state.lastCtrlTapAt);
    state = { shiftDownAt: state.shiftDownAt, lastCtrlTapAt: wasTap && !isSecond ? Date.now() : undefined };
    if (isSecond) emit('toggle');
  }

  return {
    keydown({ keycode }) {
      if (keys.ctrl.includes(keycode)) {
        if (state.ctrlDownAt !== undefined) return;
        state.ctrlDownAt = Date.now();
        state.ctrlAlone = true;
      } else if (keys.shift.includes(keycode)) {
        if (state.shiftDownAt !== undefined) return;
        state.shiftDownAt = Date.now();
        state.ctrlAlone = false;
      } else {
        state.dirty = true;
        state.ctrlAlone = false;
      }
    },
    keyup(event) {
      if (keys.shift.includes(event.keycode)) return shiftUp(event);
      if (keys.ctrl.includes(event.keycode)) return ctrlUp(event);
      if (anyModifier(event)) return;
      state.dirty = false;
      state.ctrlDownAt = state.shiftDownAt = undefined;
    },
    reset: () => void (state = {}),
  };
}
