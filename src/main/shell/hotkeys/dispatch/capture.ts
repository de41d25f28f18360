// Recording a new shortcut: while the settings page waits for one, the next chord goes to it and nowhere else.
import type { Timer } from '../../../../shared/basics/time.ts';
import { anyModifier, type KeyEvent } from '../events.ts';
import { keycodeToName } from '../key-codes.ts';

const CAPTURE_TIMEOUT_MS = 15_000;

let hotkeyCapture: { resolve: (chord: string | null) => void; timer: Timer } | undefined;

export function endCapture(chord: string | null = null): void {
  clearTimeout(hotkeyCapture?.timer);
  hotkeyCapture?.resolve(chord);
  hotkeyCapture = undefined;
}

/** The next chord pressed anywhere; null after Escape, a newer capture, or too long a wait. */
export function captureHotkey(): Promise<string | null> {
  endCapture();
  return new Promise((resolve) => {
    hotkeyCapture = { resolve, timer: setTimeout(() => endCapture(), CAPTURE_TIMEOUT_MS) };
  });
}

/** True when a capture took the key. */
export function captureNextHotkeyKeydown(event: KeyEvent): boolean {
  if (!hotkeyCapture) return false;
  const name = keycodeToName(event.keycode);
  if (name === 'escape' && !anyModifier(event)) {
    endCapture();
  } else if (name) {
    const held = [
      event.ctrlKey && 'ctrl',
      event.altKey && 'alt',
      event.shiftKey && 'shift',
      event.metaKey && 'meta',
    ];
    endCapture([...held, name].filter(Boolean).join('+'));
  }
  return true;
}
